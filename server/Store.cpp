#include "server/Store.hpp"

#include "server/Console.hpp"
#include "server/Secrets.hpp"

#include <fmt/format.h>
#include <fmt/ranges.h>
#include <sqlite3.h>

#include <fcntl.h>
#include <fstream>
#include <optional>
#include <ranges>
#include <stdexcept>
#include <string_view>
#include <unistd.h>
#include <vector>

namespace fs = std::filesystem;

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

struct Damaged : std::runtime_error
{
    using runtime_error::runtime_error;
};

void check(int code, sqlite3* file)
{
    if (code == SQLITE_OK || code == SQLITE_DONE || code == SQLITE_ROW) return;
    const char* const name = sqlite3_db_filename(file, "main");
    const std::string what = std::string(name ? name : "the database") + ' ' + reason(code, file);
    if (const int kind = code & 0xff; kind == SQLITE_CORRUPT || kind == SQLITE_NOTADB)
        throw Damaged(what);
    throw std::runtime_error(what);
}

// Most damaged records could still be read, and would say something else, or be somebody else's. So
// each ends with its number and a checksum. Both look like one more field of its message, and older
// servers, which know of no number, keep it where it is.
constexpr std::string_view numberBegins = "\xCA\x3E\x14", sealBegins = "\xC2\x3E\x28";

std::string numbered(const std::string& record, std::int64_t id)
{
    return fmt::format("{}{}{:020}", record, numberBegins, id);
}

std::string sealed(const std::string& record)
{
    return record + std::string(sealBegins) + sha1(record);
}

// Where the last field of a record begins, if it is this one.
std::optional<std::size_t> lastField(const std::string& record, std::string_view begins)
{
    const std::size_t size = begins.size() + static_cast<std::size_t>(begins.back());
    if (record.size() < size || record.compare(record.size() - size, begins.size(), begins) != 0)
        return std::nullopt;
    return record.size() - size;
}

bool isSealed(const std::string& saved)
{
    return lastField(saved, sealBegins).has_value();
}

// Nothing for a damaged record. Those of older servers have no seal, or one without a number, which
// for a while was in the checksum alone.
std::string unsealed(const std::string& saved, std::int64_t id)
{
    const auto seal = lastField(saved, sealBegins);
    if (!seal) return saved;
    const std::string record = saved.substr(0, *seal);
    if (saved.ends_with(sha1(record + std::to_string(id)))) return record;
    if (saved != sealed(record)) return "";
    const auto number = lastField(record, numberBegins);
    if (!number) return record;
    const std::string alone = record.substr(0, *number);
    return record == numbered(alone, id) ? alone : "";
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

std::unique_ptr<sqlite3, Database::Close> openFile(const fs::path& path)
{
    sqlite3* file = nullptr;
    const int code = sqlite3_open(path.empty() ? ":memory:" : path.c_str(), &file);
    std::unique_ptr<sqlite3, Database::Close> opened(file);
    if (code) throw std::runtime_error(path.string() + ' ' + reason(code, file));
    return opened;
}

std::string textAt(sqlite3_stmt* row, int column)
{
    const auto* bytes = static_cast<const char*>(sqlite3_column_blob(row, column));
    return bytes ? std::string(bytes, static_cast<std::size_t>(sqlite3_column_bytes(row, column)))
                 : "";
}

constexpr const char* columns = " (id integer primary key, record blob)";

void insert(sqlite3* file, const std::string& table, std::int64_t id, const std::string& saved)
{
    const auto row = prepare(file, "insert or replace into " + table + " values (?, ?)");
    check(sqlite3_bind_int64(row.get(), 1, id), file);
    check(sqlite3_bind_blob(row.get(), 2, saved.data(), static_cast<int>(saved.size()),
                            SQLITE_STATIC),
          file);
    check(sqlite3_step(row.get()), file);
}

// --- The copy of the day, and what is left of a damaged file

fs::path copyOf(const fs::path& path)
{
    return path.string() + ".copy";
}
fs::path newCopyOf(const fs::path& path)
{
    return path.string() + ".copying";
}

// Whether its pages still make a database. What is in the records is another matter.
bool isWhole(sqlite3* file)
{
    const auto row = prepare(file, "pragma quick_check(1)");
    check(sqlite3_step(row.get()), file);
    return textAt(row.get(), 0) == "ok";
}

using Records = std::map<std::int64_t, std::string>; // as they are saved
using Tables = std::map<std::string, Records>;

std::vector<std::string> tablesIn(sqlite3* file)
{
    std::vector<std::string> names;
    const auto row = prepare(file, "select name from sqlite_master where type = 'table'");
    int code;
    while ((code = sqlite3_step(row.get())) == SQLITE_ROW) names.push_back(textAt(row.get(), 0));
    check(code, file);
    return names;
}

// Everything that can still be read. Behind a damaged page, each record is asked for by its number.
Records rescue(sqlite3* file, const std::string& table, std::int64_t last)
{
    Records records;
    const auto all = prepare(file, "select id, record from " + table);
    int code;
    while ((code = sqlite3_step(all.get())) == SQLITE_ROW)
        records[sqlite3_column_int64(all.get(), 0)] = textAt(all.get(), 1);
    if (code == SQLITE_DONE) return records;

    constexpr std::int64_t furthest = 10'000; // that new ones may be beyond what is known
    const auto one = prepare(file, "select record from " + table + " where id = ?");
    std::int64_t id = records.empty() ? 0 : records.rbegin()->first;
    for (last = std::max(last, id) + furthest; id <= last; ++id) {
        sqlite3_reset(one.get());
        sqlite3_bind_int64(one.get(), 1, id);
        if (sqlite3_step(one.get()) == SQLITE_ROW) records[id] = textAt(one.get(), 0);
    }
    return records;
}

// Nothing of a damaged one. One that is whole but can't be opened just now is no reason to go on
// without it.
Tables readCopy(const fs::path& path)
{
    Tables tables;
    if (!fs::exists(path)) return tables;
    try {
        const auto file = openFile(path);
        for (const auto& name : tablesIn(file.get())) tables[name] = rescue(file.get(), name, 0);
    } catch (const Damaged& damage) {
        tell(damage.what());
    }
    return tables;
}

std::string recordIn(const Tables& tables, const std::string& table, std::int64_t id)
{
    const auto records = tables.find(table);
    if (records == tables.end()) return {};
    const auto record = records->second.find(id);
    return record == records->second.end() ? "" : record->second;
}

// What the file has goes before what the copy has. Nobody knows what was in neither.
Tables rescueAll(const fs::path& path, Tables copy)
{
    const auto file = openFile(path);
    Tables found;
    for (const auto& name : tablesIn(file.get())) {
        const Records& old = copy[name];
        found[name] = rescue(file.get(), name, old.empty() ? 0 : old.rbegin()->first);
    }
    for (auto& [name, old] : copy) {
        std::erase_if(old, [&](const auto& one) { return found[name].contains(one.first); });
        if (!old.empty())
            tell(fmt::format("these of the {} are as the last copy has them: {}", name,
                             fmt::join(old | std::views::keys, ", ")));
        found[name].merge(old);
    }
    return found;
}

// The first page says where the others belong, which hardly ever changes.
void takeFirstPage(const fs::path& path, const fs::path& copy)
{
    constexpr std::size_t changes = 24; // as many as there were when the size was noted
    char page[4096];
    std::ifstream(copy, std::ios::binary).read(page, sizeof page);
    ++page[changes]; // it has another size by now
    std::fstream(path, std::ios::binary | std::ios::in | std::ios::out).write(page, sizeof page);
}

void syncFile(const fs::path& path)
{
    const int file = ::open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) return;
    ::fsync(file);
    ::close(file);
}

// The log of a database, which goes wherever it does.
fs::path logOf(const fs::path& path)
{
    return path.string() + "-wal";
}

// With all that a server which was killed may have left beside it.
void removeDatabase(const fs::path& path)
{
    fs::remove(path);
    fs::remove(logOf(path));
    fs::remove(path.string() + "-journal");
}

void writeAll(const fs::path& path, const Tables& tables)
{
    removeDatabase(path);
    {
        const auto file = openFile(path);
        const auto run = [&file](const std::string& sql) {
            check(sqlite3_exec(file.get(), sql.c_str(), nullptr, nullptr, nullptr), file.get());
        };
        run("begin");
        for (const auto& [name, records] : tables) {
            run("create table " + name + columns);
            for (const auto& [id, record] : records) insert(file.get(), name, id, record);
        }
        run("commit");
    }
    syncFile(path);
}

// A file that can't be read even with the copy's first page is as good as none.
Tables rescueWithCopy(const fs::path& copy, const fs::path& path, const Tables& old)
{
    try {
        return rescueAll(path, old);
    } catch (const Damaged&) {
        if (old.empty()) throw;
        takeFirstPage(path, copy);
    }
    try {
        return rescueAll(path, old);
    } catch (const Damaged&) {
        removeDatabase(path);
        return rescueAll(path, old);
    }
}

// Makes a database out of what a damaged one still gives and of its copy. It was all in vain if
// there is nothing in either.
void mend(const fs::path& path)
{
    const fs::path work = path.string() + ".mending", copy = copyOf(path);
    const Tables old = readCopy(copy);
    removeDatabase(work);
    fs::copy_file(path, work);
    if (fs::exists(logOf(path))) fs::copy_file(logOf(path), logOf(work));
    writeAll(work, rescueWithCopy(copy, work, old));

    int number = 1;
    const auto aside = [&] { return fmt::format("{}.broken-{}", path.string(), number); };
    while (fs::exists(aside())) ++number;
    fs::copy_file(path, aside()); // a database is there at every moment, and with its log
    if (fs::exists(logOf(path))) fs::rename(logOf(path), logOf(aside()));
    fs::rename(work, path);
    tell(fmt::format("{} was damaged and is mended; the damaged one is kept as {}", path.string(),
                     aside()));
}

} // namespace

void Database::Close::operator()(sqlite3* file) const
{
    sqlite3_close(file);
}

struct Database::Copying
{
    std::unique_ptr<sqlite3, Close> file;
    struct Finish
    {
        void operator()(sqlite3_backup* one) const { sqlite3_backup_finish(one); }
    };
    std::unique_ptr<sqlite3_backup, Finish> backup;
};

Database::Database(const fs::path& path) : path_(path)
{
    std::error_code none; // whose folder it is shows when it is opened
    const bool hasCopy = !path.empty() && fs::exists(copyOf(path), none);
    if (hasCopy) nextCopy_ = fs::last_write_time(copyOf(path)) + std::chrono::days(1);
    try {
        open();
        if (isWhole(file_.get()) && !(hasCopy && tablesIn(file_.get()).empty())) {
            writeBack();
            return;
        }
    } catch (const Damaged& damage) {
        tell(damage.what());
    }
    file_.reset();
    mend(path);
    open();
}

Database::~Database() = default;

void Database::open()
{
    file_ = openFile(path_);
    // Another server on the same file would overwrite what this one knows.
    run("pragma locking_mode = exclusive");
    run("pragma journal_mode = wal");
    // What was agreed is on the disk before the answer goes out.
    run("pragma synchronous = full");
}

void Database::writeBack()
{
    run("pragma wal_checkpoint(truncate)");
}

bool Database::copySome()
{
    constexpr int pages = 256; // a megabyte
    const auto now = fs::file_time_type::clock::now();
    if (path_.empty() || (!copying_ && now < nextCopy_)) return false;
    auto copy = std::move(copying_);
    const fs::path target = newCopyOf(path_);
    try {
        if (!copy) {
            nextCopy_ = now + std::chrono::days(1);
            fs::remove(target);
            copy = std::make_unique<Copying>();
            copy->file = openFile(target);
            // It is only a copy once it is whole, so nothing needs to be safe before.
            const char* const quick = "pragma journal_mode = off; pragma synchronous = off";
            check(sqlite3_exec(copy->file.get(), quick, nullptr, nullptr, nullptr),
                  copy->file.get());
            copy->backup.reset(sqlite3_backup_init(copy->file.get(), "main", file_.get(), "main"));
        }
        const int code = sqlite3_backup_step(copy->backup.get(), pages);
        check(code, copy->file.get());
        if (code == SQLITE_DONE) return true;
        copying_ = std::move(copy);
        return false;
    } catch (...) {
        std::error_code none;
        fs::remove(target, none); // the players need the room
        throw;
    }
}

void Database::keepCopy()
{
    const fs::path fresh = newCopyOf(path_);
    bool whole = isWhole(openFile(fresh).get());
    const auto isGood = [](const std::string& saved, std::int64_t id) {
        return isSealed(saved) && !unsealed(saved, id).empty();
    };
    const Tables last = readCopy(copyOf(path_));
    for (const auto& [name, records] : readCopy(fresh))
        for (const auto& [id, record] : records)
            whole = whole && (isGood(record, id) || !isGood(recordIn(last, name, id), id));
    if (!whole) throw Damaged(path_.string() + " is damaged; a new start will mend it");
    syncFile(fresh);
    fs::rename(fresh, copyOf(path_));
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
    Records records;
    std::vector<std::int64_t> doubtful; // damage may have taken the seal as well
    {
        const auto rows = prepare(file_.get(), "select id, record from " + table);
        int code;
        while ((code = sqlite3_step(rows.get())) == SQLITE_ROW) {
            const std::int64_t id = sqlite3_column_int64(rows.get(), 0);
            const std::string saved = textAt(rows.get(), 1);
            records[id] = unsealed(saved, id);
            if (records[id].empty() || !isSealed(saved)) doubtful.push_back(id);
        }
        check(code, file_.get());
    }
    if (doubtful.empty() || path_.empty()) return records;
    const Tables copy = readCopy(copyOf(path_));
    for (const std::int64_t id : doubtful) {
        const std::string saved = recordIn(copy, table, id), record = unsealed(saved, id);
        if (record.empty() || !isSealed(saved)) continue; // it is no better
        replace(table, id, saved);
        records[id] = record;
    }
    return records;
}

// The damaged record is kept: it may be newer.
void Database::replace(const std::string& table, std::int64_t id, const std::string& saved)
{
    together([&] {
        run(fmt::format("create table if not exists damaged_{}{}", table, columns));
        run(fmt::format("insert or replace into damaged_{0} select * from {0} where id = {1}",
                        table, id));
        insert(file_.get(), table, id, saved);
    });
    tell(fmt::format("record {} of the {} is damaged; it is as the last copy has it", id, table));
}

void Database::write(const std::string& table, std::int64_t id, const std::string& record)
{
    insert(file_.get(), table, id, sealed(numbered(record, id)));
}

} // namespace server
