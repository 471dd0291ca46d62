/*
 * Reads and writes comma-separated text in two dialects that share only the splitting into lines.
 * In the csv namespace a line is a whole row and quotes count only at the start of a field.
 * LoadCsv first gathers lines until their quotes are paired and then lets takeField cut the record
 * up. Files that can't be opened and quotes left open end in an Error.
 */
#include "game/tools/Csv.hpp"

#include "engine/Files.hpp"
#include "engine/Guard.hpp"

#include <algorithm>

using engine::Error;

static std::vector<std::string> linesOf(const std::filesystem::path& path)
{
    const auto text = engine::readFile(path);
    if (!text) throw Error(path.string() + " can't be opened");
    std::vector<std::string> lines;
    for (std::size_t from = 0; from < text->size();) {
        const std::size_t end = std::min(text->find('\n', from), text->size());
        std::string& line = lines.emplace_back(text->substr(from, end - from));
        // Only a line that a newline ended loses its '\r'. A newline at the very end of the file
        // starts no further line.
        if (end < text->size() && line.ends_with('\r')) line.pop_back();
        from = end + 1;
    }
    return lines;
}

static std::string replaced(std::string text, std::string_view what, std::string_view with)
{
    // Goes on behind what was put in; otherwise doubling a quote would find its own result again
    // and never end.
    for (std::size_t at = 0; (at = text.find(what, at)) != std::string::npos; at += with.size())
        text.replace(at, what.size(), with);
    return text;
}

CsvRow csv::decodeLine(std::string_view line)
{
    CsvRow row;
    // Running up to line.size() itself gives the empty field after a last comma: "a," has two
    // fields, and an empty line has one.
    for (std::size_t at = 0; at <= line.size();) {
        std::size_t end = at;
        if (line.substr(at).starts_with('"')) {
            end = line.find('"', at + 1);
            // Two quotes in a row stand for one and don't close the field: "a""b",c gives a"b and
            // c.
            while (end != line.npos && line.substr(end + 1).starts_with('"'))
                end = line.find('"', end + 2);
            if (end == line.npos) throw Error("unmatched \"");
            row.push_back(replaced(std::string(line.substr(at + 1, end - at - 1)), "\"\"", "\""));
            end = std::min(line.find(',', end), line.size());
        } else {
            end = std::min(line.find(',', at), line.size());
            row.emplace_back(line.substr(at, end - at));
        }
        at = end + 1;
    }
    return row;
}

std::vector<CsvRow> csv::decode(const std::filesystem::path& file)
{
    std::vector<CsvRow> rows;
    for (const std::string& line : linesOf(file)) rows.push_back(decodeLine(line));
    return rows;
}

std::string csv::encode(const CsvRow& row)
{
    std::string line;
    for (const std::string& value : row) {
        // Compares addresses, not texts, since a later value may equal the first.
        if (&value != &row.front()) line += ',';
        line += value.find(',') == value.npos ? value : '"' + replaced(value, "\"", "\"\"") + '"';
    }
    return line;
}

// Takes one field off the front of a record, in which every quote has its partner.
static std::string takeField(std::string_view& rest)
{
    constexpr const char* blanks = " \t\n\r\v\f";
    std::string field;
    bool trimFront = true;
    bool trimBack = true;
    while (!rest.empty() && rest.front() != ',') {
        const bool quoted = rest.front() == '"';
        if (quoted) {
            if (field.empty()) trimFront = false;
            const auto takeRun = [&] {
                const std::size_t end = rest.find('"', 1);
                field += rest.substr(1, end - 1);
                rest.remove_prefix(end + 1);
            };
            takeRun();
            while (rest.starts_with('"')) { // a doubled one
                field += '"';
                takeRun();
            }
        } else {
            const std::size_t end = std::min(rest.find_first_of(",\""), rest.size());
            field += rest.substr(0, end);
            rest.remove_prefix(end);
        }
        // The last piece decides about the end: blanks within closing quotes stay, blanks outside
        // them go.
        trimBack = !quoted;
    }
    if (trimBack) field.erase(field.find_last_not_of(blanks) + 1);
    if (trimFront) field.erase(0, field.find_first_not_of(blanks));
    return field;
}

std::vector<CsvRow> LoadCsv(const std::filesystem::path& file)
{
    std::vector<CsvRow> rows;
    std::string record;
    bool open = false;
    for (const std::string& line : linesOf(file)) {
        record += line;
        // A doubled quote counts as two and so changes nothing; only an odd number opens or closes
        // a field across lines.
        if (std::ranges::count(line, '"') % 2 == 1) open = !open;
        if (open) continue;
        CsvRow& row = rows.emplace_back();
        // Each step drops the comma at which takeField stopped. The check comes after taking a
        // field, so a last comma still yields an empty one.
        for (std::string_view rest = record;; rest.remove_prefix(1)) {
            row.push_back(takeField(rest));
            if (rest.empty()) break;
        }
        record.clear();
    }
    if (open) throw Error(file.string() + " ends within quotes");
    return rows;
}
