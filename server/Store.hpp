#pragma once

#include "server/Console.hpp"

#include <algorithm>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>

struct sqlite3;

namespace server {

// The file in which the server keeps its records, so that a restart loses nothing. A copy of the
// day lies beside it: what a damaged file can't give any more comes from there.
class Database
{
public:
    // An empty path keeps everything in memory only.
    explicit Database(const std::filesystem::path& file);
    ~Database();

    // Whatever is written meanwhile gets onto the disk together or, if anything fails, not at all.
    void together(const std::function<void()>& writing);

    void run(const std::string& sql);
    std::map<std::int64_t, std::string> readAll(const std::string& table);
    void write(const std::string& table, std::int64_t id, const std::string& record);

    // What was written lately lies in a log beside the file. Moves it in, so that the file alone
    // has everything, and little is left in which a wrong bit would hide all that follows it.
    void writeBack();

    // Makes the day's copy when it is due, so little at a time that nobody waits for it. True once
    // it is complete.
    bool copySome();
    // Puts the complete copy in the place of the last one. Others may use the database meanwhile.
    void keepCopy();

    struct Close
    {
        void operator()(sqlite3* file) const;
    };

private:
    void open();
    void replace(const std::string& table, std::int64_t id, const std::string& saved);
    struct Copying;

    std::filesystem::path path_;
    std::unique_ptr<sqlite3, Close> file_;
    std::unique_ptr<Copying> copying_;
    std::filesystem::file_time_type nextCopy_ = std::filesystem::file_time_type::min();
};

// All records of one kind, held in memory and written through to the database. Edits can be taken
// back until they are kept, which is how a refused request leaves no trace.
template <class Record>
class Table
{
public:
    // A damaged record stays in the database, where it may be mended, and is left out here.
    Table(Database& database, std::string name) : database_(database), name_(std::move(name))
    {
        database_.run("create table if not exists " + name_ +
                      " (id integer primary key, record blob)");
        for (const auto& [id, saved] : database_.readAll(name_)) {
            last_ = id;
            if (Record record; !saved.empty() && record.ParseFromString(saved))
                records_[id] = std::move(record);
            else
                tell("record " + std::to_string(id) + " of the " + name_ +
                     " is damaged and left out");
        }
    }

    const std::map<std::int64_t, Record>& all() const { return records_; }
    bool has(std::int64_t id) const { return records_.contains(id); }

    // To change a record, or to add one. The record stays where it is; what lies in it may not.
    Record& edit(std::int64_t id)
    {
        auto& record = records_[id];
        last_ = std::max(last_, id);
        if (!before_.contains(id)) before_[id] = record.SerializeAsString();
        return record;
    }

    std::int64_t nextId(std::int64_t first) const { return std::max(first, last_ + 1); }

    void write()
    {
        for (const auto& [id, before] : before_)
            if (auto now = records_[id].SerializeAsString(); now != before)
                database_.write(name_, id, now);
    }

    void keep() { before_.clear(); }

    void takeBack()
    {
        for (const auto& [id, before] : before_) {
            if (before.empty())
                records_.erase(id);
            else
                records_[id].ParseFromString(before);
        }
        before_.clear();
    }

private:
    Database& database_;
    std::string name_;
    std::map<std::int64_t, Record> records_;
    std::int64_t last_ = 0;                      // the highest id, of damaged records as well
    std::map<std::int64_t, std::string> before_; // what the edited ones were; empty for a new one
};

} // namespace server
