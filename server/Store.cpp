#include "server/Store.hpp"

#include "server/Secrets.hpp"

#include <sqlite3.h>

#include <stdexcept>
#include <string_view>

namespace server {

namespace {

// What is wrong with the database, and how to go on.
std::string reason(int code, sqlite3* file)
{
    constexpr int kind = 0xff; // the rest of a code goes into details
    switch (code & kind) {
    case SQLITE_BUSY:
        return "is in use, most likely by a game server that still runs: end that one first";
    case SQLITE_CORRUPT:
    case SQLITE_NOTADB:
        return "is damaged: put a copy of it in its place, or move it away and begin anew";
    case SQLITE_FULL: return "can't grow: the disk is full";
    case SQLITE_CANTOPEN:
    case SQLITE_READONLY:
    case SQLITE_IOERR: return "can't be written: is the disk full, or the folder another user's?";
    default: return std::string("fails: ") + sqlite3_errmsg(file);
    }
}

void check(int code, sqlite3* file)
{
    if (code == SQLITE_OK || code == SQLITE_DONE || code == SQLITE_ROW) return;
    const char* const name = sqlite3_db_filename(file, "main");
    throw std::runtime_error(std::string(name ? name : "the database") + ' ' + reason(code, file));
}

// Most damaged records could still be read, and would say something else. So each ends with its
// checksum, which looks like one more field of its message.
constexpr std::string_view sealBegins = "\xC2\x3E\x28";

std::string sealed(const std::string& record)
{
    return record + std::string(sealBegins) + sha1(record);
}

// Nothing for a damaged record. Those of older servers have no seal.
std::string unsealed(const std::string& saved)
{
    const std::size_t end = saved.size() - std::min(saved.size(), sealed("").size());
    if (saved.compare(end, sealBegins.size(), sealBegins) != 0) return saved;
    const std::string record = saved.substr(0, end);
    return saved == sealed(record) ? record : "";
}

struct Finalize
{
    void operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }
};

std::unique_ptr<sqlite3_stmt, Finalize> prepare(sqlite3* file, const std::string& sql)
{
    sqlite3_stmt* statement = nullptr;
    check(sqlite3_prepare_v2(file, sql.c_str(), -1, &statement, nullptr), file);
    return std::unique_ptr<sqlite3_stmt, Finalize>(statement);
}

} // namespace

void Database::Close::operator()(sqlite3* file) const
{
    sqlite3_close(file);
}

Database::Database(const std::filesystem::path& path)
{
    sqlite3* file = nullptr;
    const int code = sqlite3_open(path.empty() ? ":memory:" : path.c_str(), &file);
    file_.reset(file);
    if (code) throw std::runtime_error(path.string() + ' ' + reason(code, file));
    // Another server on the same file would overwrite what this one knows.
    run("pragma locking_mode = exclusive");
    run("pragma journal_mode = wal");
    // What was agreed is on the disk before the answer goes out.
    run("pragma synchronous = full");
}

void Database::run(const std::string& sql)
{
    check(sqlite3_exec(file_.get(), sql.c_str(), nullptr, nullptr, nullptr), file_.get());
}

void Database::together(const std::function<void()>& writing)
{
    run("begin");
    try {
        writing();
        run("commit");
    } catch (...) {
        // Some failures have rolled everything back by themselves, and then this one doesn't
        // matter.
        sqlite3_exec(file_.get(), "rollback", nullptr, nullptr, nullptr);
        throw;
    }
}

std::map<std::int64_t, std::string> Database::readAll(const std::string& table)
{
    std::map<std::int64_t, std::string> records;
    const auto rows = prepare(file_.get(), "select id, record from " + table);
    int code;
    while ((code = sqlite3_step(rows.get())) == SQLITE_ROW) {
        const auto* bytes = static_cast<const char*>(sqlite3_column_blob(rows.get(), 1));
        const int size = sqlite3_column_bytes(rows.get(), 1);
        records[sqlite3_column_int64(rows.get(), 0)] =
            bytes ? unsealed(std::string(bytes, size)) : "";
    }
    check(code, file_.get());
    return records;
}

void Database::write(const std::string& table, std::int64_t id, const std::string& record)
{
    const std::string saved = sealed(record);
    const auto row = prepare(file_.get(), "insert or replace into " + table + " values (?, ?)");
    check(sqlite3_bind_int64(row.get(), 1, id), file_.get());
    check(sqlite3_bind_blob(row.get(), 2, saved.data(), static_cast<int>(saved.size()),
                            SQLITE_STATIC),
          file_.get());
    check(sqlite3_step(row.get()), file_.get());
}

} // namespace server
