/*
 * Reads and changes .xlsx workbooks while keeping what it has no use for. The zip is unpacked into
 * named parts held in memory, and open() follows the book's relations to give each page a Sheet,
 * which indexes the rows and cells of its XML tree. Reads and writes work on that tree, and a
 * write that alters something marks the sheet as changed. save() first compares the file on disk
 * with the bytes it knows and refuses if they differ. Then it turns changed trees back into parts,
 * zips all parts and replaces the file.
 */
#include "game/tools/Workbook.hpp"

#include "engine/Files.hpp"
#include "engine/Guard.hpp"

#include <archive.h>
#include <archive_entry.h>
#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <cctype>
#include <charconv>
#include <cmath>
#include <optional>
#include <sstream>
#include <unistd.h>

using engine::Error;
namespace fs = std::filesystem;
using Parts = std::vector<std::pair<std::string, std::string>>;

// --- Cells

std::string textOf(const Cell& cell)
{
    if (const auto* const text = std::get_if<std::string>(&cell)) return *text;
    // 14 digits hide the rounding of binary fractions: 0.1 + 0.2 shows as 0.3, and 3.0 as 3.
    if (const auto* const number = std::get_if<double>(&cell))
        return fmt::format("{:.14g}", *number);
    return "";
}

static std::optional<double> numberIn(std::string_view text)
{
    double number = 0;
    const char* const end = text.data() + text.size();
    const auto [rest, error] = std::from_chars(text.data(), end, number);
    // The whole text has to be used up, so "12a" is no number. from_chars also accepts "inf" and
    // "nan", which the last check turns away.
    if (error != std::errc() || rest != end || !std::isfinite(number)) return {};
    return number;
}

std::optional<int> wholeNumber(std::string_view text)
{
    int number = 0;
    const char* const end = text.data() + text.size();
    const auto [rest, error] = std::from_chars(text.data(), end, number);
    // Empty text, a number too large for an int and anything left over, as in "12.5", all give
    // nothing.
    return error == std::errc() && rest == end ? std::optional(number) : std::nullopt;
}

Cell typed(const std::string& text, const Cell& before)
{
    if (text == textOf(before)) return before; // with all its digits
    if (text.empty()) return {};
    const auto number = numberIn(text);
    // A cell that held a text keeps holding one: "12" typed over "abc" stays the text "12", but
    // over 7 or an empty cell it becomes the number 12.
    if (number && !std::holds_alternative<std::string>(before)) return *number;
    return text;
}

// --- Names of cells

static std::string letters(int column)
{
    // There is no digit for zero, hence the column - 1 in both places. For 48, 47 % 26 = 21 gives
    // V, then 47 / 26 = 1 gives A in front: "AV". For 26, 25 gives Z and 25 / 26 = 0 ends the
    // loop.
    std::string name;
    for (; column > 0; column = (column - 1) / 26)
        name.insert(name.begin(), static_cast<char>('A' + (column - 1) % 26));
    return name;
}

// "AV53" is row 53, column 48.
static std::pair<int, int> placeOf(std::string_view name)
{
    int column = 0;
    std::size_t i = 0;
    // The low five bits of a letter are its place in the alphabet, in either case: A is 1 and V is
    // 22, so "AV" is 1 * 26 + 22 = 48.
    for (; i < name.size() && std::isalpha(static_cast<unsigned char>(name[i])); ++i)
        column = column * 26 + (name[i] & 31);
    int row = 0;
    // Without digits the row stays 0, which lets columnOf() pass letters alone.
    std::from_chars(name.data() + i, name.data() + name.size(), row);
    return {row, column};
}

int columnOf(std::string_view name)
{
    return placeOf(name).second;
}

std::string movedFormula(std::string_view formula, int rows, int columns)
{
    // Bytes from 0x80 up belong to characters outside ASCII, so a name in Chinese stays one word.
    // A colon doesn't count, so both ends of "A1:B2" are moved separately.
    const auto isWord = [](char c) {
        return std::isalnum(static_cast<unsigned char>(c)) || c == '_' || c == '.' || c == '$' ||
               (c & 0x80);
    };
    // Moves a word only if it is entirely a reference: an optional $, one to three capitals, an
    // optional $, then digits. Anything else comes back unchanged, such as 10, TRUE or a longer
    // name. A $ holds its column or row in place: one row down and one column right, "$A1" becomes
    // "$A2" and "A$1" becomes "B$1".
    const auto moved = [&](std::string_view word) -> std::string {
        std::size_t i = 0;
        const auto take = [&](auto&& belongs) {
            const std::size_t from = i;
            while (i < word.size() && belongs(static_cast<unsigned char>(word[i]))) ++i;
            return word.substr(from, i - from);
        };
        const auto isDollar = [](unsigned char c) { return c == '$'; };
        const bool fixedColumn = !take(isDollar).empty();
        const auto column = take([](unsigned char c) { return std::isupper(c) != 0; });
        const bool fixedRow = !take(isDollar).empty();
        const auto row = take([](unsigned char c) { return std::isdigit(c) != 0; });
        if (i != word.size() || column.empty() || column.size() > 3 || row.empty())
            return std::string(word);
        // placeOf() doesn't skip a $, so the name is put together again without them.
        const auto [atRow, atColumn] = placeOf(fmt::format("{}{}", column, row));
        return fmt::format("{}{}{}{}", fixedColumn ? "$" : "",
                           letters(atColumn + (fixedColumn ? 0 : columns)), fixedRow ? "$" : "",
                           atRow + (fixedRow ? 0 : rows));
    };
    std::string result;
    for (std::size_t i = 0; i < formula.size();) {
        std::size_t end = i + 1;
        if (formula[i] == '"' || formula[i] == '\'') { // a text or the name of a sheet
            // Quoted parts are copied whole, so that "A1" inside a text isn't moved. Without a
            // closing quote, find() gives npos and the minimum takes the rest of the formula. A
            // doubled quote inside a text simply ends one quoted part and starts the next.
            end = std::min(formula.find(formula[i], end), formula.size() - 1) + 1;
            result += formula.substr(i, end - i);
        } else if (isWord(formula[i])) {
            while (end < formula.size() && isWord(formula[end])) ++end;
            // LOG10( looks like a reference but is a function, and Sheet1! names a page. What
            // follows the bracket or the exclamation mark is a word of its own and is still moved.
            const bool isName =
                end < formula.size() && (formula[end] == '(' || formula[end] == '!');
            const auto word = formula.substr(i, end - i);
            result += isName ? std::string(word) : moved(word);
        } else {
            result += formula[i];
        }
        i = end;
    }
    return result;
}

// --- One sheet

// Everything is kept, so that it can be written again.
static constexpr unsigned parseAll = pugi::parse_full | pugi::parse_ws_pcdata;

static void parseXml(pugi::xml_document& xml, const std::string& text, const std::string& part)
{
    const auto result = xml.load_buffer(text.data(), text.size(), parseAll);
    if (!result) throw Error(fmt::format("{}: {}", part, result.description()));
}

static std::string textOf(const pugi::xml_document& xml)
{
    std::ostringstream text;
    // Raw output adds no indentation, since the white space of the file is in the tree already.
    // The declaration is in the tree too if the file had one; the flag only keeps pugixml from
    // adding its own.
    xml.save(text, "", pugi::format_raw | pugi::format_no_declaration);
    return text.str();
}

// A text may be in pieces that look different. How it is pronounced is no part of it.
static std::string writtenText(const pugi::xml_node& node)
{
    // Only a direct "t" and the "t" of each run "r" count, joined in their order. Pronunciation
    // stands in other elements and so is passed over.
    std::string text;
    for (const pugi::xml_node& child : node.children()) {
        const std::string_view name = child.name();
        if (name == "t") text += child.text().get();
        if (name == "r") text += child.child("t").text().get();
    }
    return text;
}

void Sheet::parse(const std::string& text, std::shared_ptr<const std::vector<std::string>> texts)
{
    texts_ = std::move(texts);
    // The nodes kept in rows_ are handles into this tree, so they are good only as long as xml_ is
    // neither loaded again nor destroyed.
    parseXml(xml_, text, part_);
    // Some programs give every name a prefix. Nothing would be found, and a save would add to that.
    if (std::string_view(xml_.document_element().name()).find(':') != std::string_view::npos)
        throw Error(fmt::format("{}: is written in a way that isn't known", part_));
    int number = 0;
    for (const pugi::xml_node& row : xml_.child("worksheet").child("sheetData").children("row")) {
        // The number of a row may be left out; it then follows the one before it. Cells do the
        // same below: one without a name after C5 is in column 4.
        number = row.attribute("r").as_int(number + 1);
        Row& found = rows_[number];
        found.node = row;
        int column = 0;
        for (const pugi::xml_node& cell : row.children("c")) {
            const auto name = cell.attribute("r");
            column = name ? placeOf(name.value()).second : column + 1;
            found.cells[column] = cell;
        }
    }
}

Cell Sheet::read(int row, int column) const
{
    // Looks up with find() rather than [], so that reading doesn't add rows or cells to the index.
    const auto line = rows_.find(row);
    if (line == rows_.end()) return {};
    const auto found = line->second.cells.find(column);
    if (found == line->second.cells.end()) return {};
    const pugi::xml_node& cell = found->second;
    const std::string_view kind = cell.attribute("t").value();
    const std::string value = cell.child("v").text().get();
    std::string text = value;
    if (kind == "inlineStr") text = writtenText(cell.child("is"));
    if (kind == "s") {
        // A cell of kind "s" holds a position in the table of shared texts, not the text. A
        // missing value or a position past the end reads as empty.
        const auto index = static_cast<std::size_t>(cell.child("v").text().as_uint());
        text = !value.empty() && index < texts_->size() ? (*texts_)[index] : "";
    }
    // An empty text and a missing cell are the same to callers; write() counts on this when it
    // compares.
    if (text.empty()) return {};
    const bool isText = kind == "inlineStr" || kind == "s" || kind == "str" || kind == "e";
    // These kinds stay texts even if they look like numbers, so a text "12" isn't read as 12.
    if (isText) return text;
    if (const auto number = numberIn(text)) return *number;
    return text; // a date, for one
}

// Rows and cells have to stand in their order.
pugi::xml_node Sheet::make(int row, int column)
{
    pugi::xml_node data = xml_.child("worksheet").child("sheetData");
    // The first row at or after the wanted one: either the row itself or the one to insert before.
    // With rows 3 and 7, a new row 5 goes before 7, and a new row 9 is appended. The cells of a
    // row are handled alike below.
    const auto nextRow = rows_.lower_bound(row);
    if (nextRow == rows_.end() || nextRow->first != row) {
        pugi::xml_node node = nextRow == rows_.end()
                                  ? data.append_child("row")
                                  : data.insert_child_before("row", nextRow->second.node);
        node.append_attribute("r") = row;
        // The index has to learn of the new node at once, as the next lines and later reads find
        // it only there.
        rows_[row].node = node;
    }
    Row& line = rows_[row];
    const auto next = line.cells.lower_bound(column);
    if (next != line.cells.end() && next->first == column) return next->second;
    pugi::xml_node cell = next == line.cells.end()
                              ? line.node.append_child("c")
                              : line.node.insert_child_before("c", next->second);
    cell.append_attribute("r") = fmt::format("{}{}", letters(column), row).c_str();
    line.node.remove_attribute("spans"); // how far it reached; may be left out
    return line.cells[column] = cell;
}

bool Sheet::write(int row, int column, const Cell& value)
{
    const auto* const text = std::get_if<std::string>(&value);
    // An empty text is written as nothing, just as read() reports it. Otherwise an empty cell
    // would count as changed.
    const Cell wanted = text && text->empty() ? Cell{} : value;
    if (read(row, column) == wanted) return false;
    pugi::xml_node cell = make(row, column);
    // Before the value goes in, since other cells may depend on the formula that is lost here. The
    // cell's place is still read from its name.
    dropFormula(cell);
    // Value, inline text and kind all go, as an old kind would give the new value another meaning.
    // Other attributes stay. For an empty value nothing is added, so the bare cell remains.
    cell.remove_child("v");
    cell.remove_child("is");
    cell.remove_attribute("t");
    if (const auto* const number = std::get_if<double>(&wanted)) {
        // Unlike textOf(), this writes as many digits as it takes to read the same double again.
        cell.prepend_child("v").text() = fmt::format("{}", *number).c_str();
    } else if (text && !text->empty()) {
        // The text is kept in the cell itself. The table of shared texts stays as it is, and with
        // it the positions that other cells refer to.
        cell.append_attribute("t") = "inlineStr";
        pugi::xml_node written = cell.prepend_child("is").append_child("t");
        // Without this, spaces at either end of the text may be lost when it is read.
        written.append_attribute("xml:space") = "preserve";
        written.text() = text->c_str();
    }
    return changed_ = true;
}

void Sheet::dropFormula(pugi::xml_node cell)
{
    const pugi::xml_node formula = cell.child("f");
    if (!formula) return;
    // Tells save() that the stored order of calculation may name a cell without a formula.
    lostFormula_ = true;
    // The first of several cells with one formula has the text for all of them.
    if (formula.attribute("ref") && std::string_view(formula.attribute("t").value()) == "shared") {
        // Has to happen before the formula is removed below, as the others are worked out from its
        // text and its place.
        const auto [row, column] = placeOf(cell.attribute("r").value());
        handOver(formula, row, column);
    }
    cell.remove_child("f");
}

// Each of the others gets a text of its own.
void Sheet::handOver(const pugi::xml_node& formula, int row, int column)
{
    const std::string group = formula.attribute("si").value();
    for (auto& [atRow, line] : rows_)
        for (auto& [atColumn, cell] : line.cells) {
            pugi::xml_node other = cell.child("f");
            // Passes over cells without a formula, the first cell itself, and formulas of other
            // groups.
            if (!other || other == formula || group != other.attribute("si").value()) continue;
            // Without its attributes it is an ordinary formula that no longer refers to the group.
            // If B1 holds "A1*2" for the group, B3 is two rows on and gets "A3*2". The value
            // calculated last stays in place.
            other.remove_attributes();
            other.text() =
                movedFormula(formula.text().get(), atRow - row, atColumn - column).c_str();
        }
}

// --- The file is a zip

static void check(archive* zip, int result, const std::string& name)
{
    // libarchive's codes go down as they get worse. Mere warnings, ARCHIVE_WARN, still pass;
    // ARCHIVE_FAILED and ARCHIVE_FATAL throw.
    if (result < ARCHIVE_WARN) {
        const char* const problem = archive_error_string(zip);
        throw Error(fmt::format("{}: {}", name, problem ? problem : "not a workbook"));
    }
}

// Gives all parts in the order of the zip, with their bytes untouched, so that unknown ones can be
// written back the same. Throws an Error with the given name if the data can't be read.
static Parts unzip(const std::string& file, const std::string& name)
{
    const std::unique_ptr<archive, int (*)(archive*)> zip(archive_read_new(), archive_read_free);
    archive_read_support_format_zip(zip.get());
    // libarchive reads straight from this memory, so file has to outlive the reader.
    check(zip.get(), archive_read_open_memory(zip.get(), file.data(), file.size()), name);
    Parts parts;
    archive_entry* entry = nullptr;
    for (int result = 0; (result = archive_read_next_header(zip.get(), &entry)) != ARCHIVE_EOF;) {
        check(zip.get(), result, name);
        const char* const path = archive_entry_pathname(entry);
        if (!path) throw Error(fmt::format("{}: has a part without a name", name));
        auto& [part, text] = parts.emplace_back(path, "");
        std::array<char, 65536> piece;
        // Zero marks the end of the part. Any negative size is an error and is handed to check()
        // as fatal, which throws.
        for (la_ssize_t size = 0;
             (size = archive_read_data(zip.get(), piece.data(), piece.size())) != 0;) {
            if (size < 0) check(zip.get(), ARCHIVE_FATAL, name);
            text.append(piece.data(), static_cast<std::size_t>(size));
        }
    }
    return parts;
}

static la_ssize_t append(archive*, void* file, const void* data, std::size_t size)
{
    static_cast<std::string*>(file)->append(static_cast<const char*>(data), size);
    // Tells libarchive that all of it was taken; a smaller count would mean that some is left to
    // write.
    return static_cast<la_ssize_t>(size);
}

static std::string zipped(const Parts& parts, const std::string& name)
{
    // The callback appends to this string, so it is declared before zip and outlives it.
    std::string file;
    const std::unique_ptr<archive, int (*)(archive*)> zip(archive_write_new(), archive_write_free);
    archive_write_set_format_zip(zip.get());
    // Otherwise the last block would be padded to its full size, adding bytes after the end of the
    // zip.
    archive_write_set_bytes_in_last_block(zip.get(), 1);
    check(zip.get(), archive_write_open(zip.get(), &file, nullptr, append, nullptr), name);
    for (const auto& [part, text] : parts) {
        const std::unique_ptr<archive_entry, void (*)(archive_entry*)> entry(archive_entry_new(),
                                                                             archive_entry_free);
        archive_entry_set_pathname(entry.get(), part.c_str());
        // The header needs the size before any data is written.
        archive_entry_set_size(entry.get(), static_cast<la_int64_t>(text.size()));
        archive_entry_set_filetype(entry.get(), AE_IFREG);
        archive_entry_set_perm(entry.get(), 0644);
        check(zip.get(), archive_write_header(zip.get(), entry.get()), name);
        if (archive_write_data(zip.get(), text.data(), text.size()) < 0)
            check(zip.get(), ARCHIVE_FATAL, name);
    }
    // Closing writes the directory at the end of the zip, without which it can't be opened. So it
    // is done and checked here rather than left to the deleter, which reports nothing.
    check(zip.get(), archive_write_close(zip.get()), name);
    return file;
}

// --- The workbook

static constexpr const char* contentTypes = "[Content_Types].xml";
static constexpr const char* bookPart = "xl/workbook.xml";
static constexpr const char* bookRelations = "xl/_rels/workbook.xml.rels";

// Makes the parts of a book with empty pages, in the form unzip() would give them. The number i
// ties a page together in four places: sheet 2 has the relation rId2 in the list and in the
// relations, and the part sheet2.xml there, in the content types and in the pages. If one of these
// differs, the page isn't found.
static Parts newBook(const std::vector<std::string>& sheets)
{
    constexpr const char* head = "<?xml version=\"1.0\" encoding=\"UTF-8\" standalone=\"yes\"?>\n";
    constexpr const char* schemas = "http://schemas.openxmlformats.org";
    const std::string type = "application/vnd.openxmlformats-officedocument.spreadsheetml";
    const std::string office = fmt::format("{}/officeDocument/2006/relationships", schemas);
    const std::string main = fmt::format("{}/spreadsheetml/2006/main", schemas);
    std::string types, list, relations;
    Parts pages;
    for (std::size_t i = 1; i <= sheets.size(); ++i) {
        types += fmt::format("<Override PartName=\"/xl/worksheets/sheet{}.xml\" "
                             "ContentType=\"{}.worksheet+xml\"/>",
                             i, type);
        list +=
            fmt::format("<sheet name=\"{}\" sheetId=\"{}\" r:id=\"rId{}\"/>", sheets[i - 1], i, i);
        relations += fmt::format("<Relationship Id=\"rId{}\" Type=\"{}/worksheet\" "
                                 "Target=\"worksheets/sheet{}.xml\"/>",
                                 i, office, i);
        // The headings stay in view.
        pages.emplace_back(
            fmt::format("xl/worksheets/sheet{}.xml", i),
            fmt::format("{}<worksheet xmlns=\"{}\"><sheetViews><sheetView workbookViewId=\"0\">"
                        "<pane ySplit=\"3\" topLeftCell=\"A4\" activePane=\"bottomLeft\" "
                        "state=\"frozen\"/></sheetView></sheetViews><sheetData/></worksheet>",
                        head, main));
    }
    const std::string packages = fmt::format("{}/package/2006", schemas);
    // Programs find their way from _rels/.rels to the workbook, and from the workbook's relations
    // to the pages. There is no table of shared texts, which open() allows.
    Parts parts{
        {contentTypes,
         fmt::format("{}<Types xmlns=\"{}/content-types\"><Default Extension=\"rels\" "
                     "ContentType=\"application/vnd.openxmlformats-package.relationships+xml\"/>"
                     "<Default Extension=\"xml\" ContentType=\"application/xml\"/>"
                     "<Override PartName=\"/xl/workbook.xml\" ContentType=\"{}.sheet.main+xml\"/>"
                     "{}</Types>",
                     head, packages, type, types)},
        {"_rels/.rels",
         fmt::format("{}<Relationships xmlns=\"{}/relationships\"><Relationship Id=\"rId1\" "
                     "Type=\"{}/officeDocument\" Target=\"xl/workbook.xml\"/></Relationships>",
                     head, packages, office)},
        {bookPart, fmt::format("{}<workbook xmlns=\"{}\" xmlns:r=\"{}\"><bookViews><workbookView/>"
                               "</bookViews><sheets>{}</sheets></workbook>",
                               head, main, office, list)},
        {bookRelations,
         fmt::format("{}<Relationships xmlns=\"{}/relationships\">{}</Relationships>", head,
                     packages, relations)},
    };
    parts.insert(parts.end(), pages.begin(), pages.end());
    return parts;
}

static fs::file_time_type timeOf(const fs::path& path)
{
    std::error_code ignored;
    // With an error code it doesn't throw: a missing file gives the earliest time there is.
    return fs::last_write_time(path, ignored);
}

// The file is replaced, which its own protection would not prevent.
static bool isProtected(const fs::path& path)
{
    constexpr auto anybody =
        fs::perms::owner_write | fs::perms::group_write | fs::perms::others_write;
    // The permission bits are looked at as well, because access() lets a superuser write to a file
    // marked read-only. A file that isn't there yet is not protected, so a new book can be saved.
    return fs::exists(path) && ((fs::status(path).permissions() & anybody) == fs::perms::none ||
                                ::access(path.c_str(), W_OK) != 0);
}

Workbook::Workbook(std::filesystem::path path) : path_(std::move(path))
{
    const auto file = engine::readFile(path_);
    if (!file) throw Error(fmt::format("{}: not found", path_.string()));
    file_ = *file;
    time_ = timeOf(path_);
    parts_ = unzip(file_, path_.string());
    open();
}

// file_ stays empty, which is how save() knows a new book: it writes one even if nothing was
// changed.
Workbook::Workbook(std::filesystem::path path, const std::vector<std::string>& sheets)
    : path_(std::move(path)),
      parts_(newBook(sheets))
{
    open();
}

// Null if there is no such part. The pointer leads into parts_, so it is good only until a part is
// added or removed.
std::string* Workbook::part(const std::string& name)
{
    const auto found = std::ranges::find(
        parts_, name, [](const auto& one) -> const auto& { return one.first; });
    return found == parts_.end() ? nullptr : &found->second;
}

void Workbook::open()
{
    const auto must = [this](const std::string& name) -> const std::string& {
        if (const std::string* const text = part(name)) return *text;
        throw Error(fmt::format("{}: has no {}", path_.string(), name));
    };
    const auto texts = std::make_shared<std::vector<std::string>>();
    // This part may be missing, as in a new book; the table is then empty.
    if (const std::string* const shared = part("xl/sharedStrings.xml")) {
        pugi::xml_document xml;
        parseXml(xml, *shared, name());
        // Every entry gets its place, even an empty one, since cells refer to them by position.
        for (const pugi::xml_node& text : xml.child("sst").children("si"))
            texts->push_back(writtenText(text));
    }
    pugi::xml_document book;
    pugi::xml_document relations;
    parseXml(book, must(bookPart), name());
    parseXml(relations, must(bookRelations), name());
    for (const pugi::xml_node& sheet : book.child("workbook").child("sheets").children("sheet")) {
        // The list of sheets gives only an id; the relation with that id tells where the page is.
        const auto relation = relations.child("Relationships")
                                  .find_child_by_attribute("Id", sheet.attribute("r:id").value());
        const std::string target = relation.attribute("Target").value();
        // A target may count from the root of the zip or from the folder of the workbook:
        // "/xl/worksheets/sheet1.xml" and "worksheets/sheet1.xml" both become
        // "xl/worksheets/sheet1.xml", as the part is called.
        const std::string where = target.starts_with('/') ? target.substr(1) : "xl/" + target;
        sheets_.push_back(std::make_unique<Sheet>(where));
        sheets_.back()->parse(must(where), texts);
    }
}

bool Workbook::changed() const
{
    return std::ranges::any_of(sheets_, [](const auto& sheet) { return sheet->changed_; });
}

bool Workbook::outdated() const
{
    // The time is checked first, as it is cheap; the file is read only if that differs. If it was
    // merely touched and has the same bytes, it isn't outdated. A missing file counts as empty.
    return timeOf(path_) != time_ && engine::readFile(path_).value_or("") != file_;
}

// Without a cell that it names, spreadsheet programs call the file damaged. They make it anew.
void Workbook::forgetOrderOfFormulas()
{
    // The part itself goes first, then the two places that mention it. Left there, they would
    // point to a part that doesn't exist.
    std::erase_if(parts_, [](const auto& one) { return one.first == "xl/calcChain.xml"; });
    const auto forget = [this](const char* name, const char* root, const char* attribute) {
        std::string* const text = part(name);
        if (!text) return;
        pugi::xml_document xml;
        parseXml(xml, *text, name);
        pugi::xml_node list = xml.child(root);
        for (pugi::xml_node one = list.first_child(); one;) {
            // Taken before the removal, after which the node can't lead on to the next.
            const pugi::xml_node next = one.next_sibling();
            // The content types give the full path with a slash, the relations usually one
            // relative to the workbook. Both end alike.
            if (std::string_view(one.attribute(attribute).value()).ends_with("calcChain.xml"))
                list.remove_child(one);
            one = next;
        }
        *text = textOf(xml);
    };
    forget(contentTypes, "Types", "PartName");
    forget(bookRelations, "Relationships", "Target");
}

// Other formulas may ask for what has changed.
void Workbook::askToCalculate()
{
    // Can't be null, as open() has thrown if the book lacks this part.
    std::string& text = *part(bookPart);
    pugi::xml_document xml;
    parseXml(xml, text, bookPart);
    pugi::xml_node calculation = xml.child("workbook").child("calcPr");
    if (!calculation || calculation.attribute("fullCalcOnLoad").as_bool()) return;
    // It may be there with a false value, and an attribute must not appear twice.
    calculation.remove_attribute("fullCalcOnLoad");
    calculation.append_attribute("fullCalcOnLoad") = "1";
    text = textOf(xml);
}

std::string Workbook::save()
{
    if (!changed() && !file_.empty()) return "";
    // Compares the bytes, whatever the time says. For a new book file_ is empty, so a file with
    // content that has appeared at this path is left alone too.
    if (engine::readFile(path_).value_or("") != file_)
        return name() + " 已被其他程序修改，没有保存，重启编辑器才能读到";
    // Where it really lies, if this is a link.
    const fs::path target = fs::weakly_canonical(path_);
    if (isProtected(target)) return name() + " 是只读的，没有保存";
    for (const auto& sheet : sheets_) {
        // Pages without changes keep the exact text they were read with.
        if (!sheet->changed_) continue;
        *part(sheet->part_) = textOf(sheet->xml_);
        // The flag can be cleared even if writing fails later, since the order is then already
        // gone from parts_.
        if (std::exchange(sheet->lostFormula_, false)) forgetOrderOfFormulas();
    }
    askToCalculate();
    std::string file = zipped(parts_, name());
    engine::Files folder;
    folder.setWritable(target.parent_path());
    const bool isNew = file_.empty();
    // Read before writing, because the file that replaces the old one doesn't bring its rights
    // along. A new file has none to restore.
    const fs::perms rights = fs::status(target).permissions();
    // The sheets are still marked as changed here, so a later save tries again.
    if (!folder.write(target.filename().string(), file)) return name() + " 无法写入";
    if (!isNew) fs::permissions(target, rights);
    // What was written is now what outdated() and the next save compare with. Without this, our
    // own save would look like another program's.
    file_ = std::move(file);
    time_ = timeOf(path_);
    for (const auto& sheet : sheets_) sheet->changed_ = false;
    return "";
}
