#pragma once

#include <pugixml.hpp>

#include <filesystem>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

// What a cell of a workbook holds: nothing, a number or a text.
using Cell = std::variant<std::monostate, double, std::string>;

// As it stands on a screen: at most 14 digits, whole numbers without a decimal part.
std::string textOf(const Cell& cell);
// What was typed for a cell: a number stays a number, unless the cell held a text.
Cell typed(const std::string& text, const Cell& before);

// Nothing if the text is no whole number.
std::optional<int> wholeNumber(std::string_view text);

// "AV" is 48.
int columnOf(std::string_view letters);

// One page of a workbook. Rows and columns count from 1.
class Sheet
{
public:
    explicit Sheet(std::string part) : part_(std::move(part)) {}

    Cell read(int row, int column) const;
    // A cell that has this value already stays as it is, with its formula. Tells if it changed.
    bool write(int row, int column, const Cell& value);
    int lastRow() const { return rows_.empty() ? 0 : rows_.rbegin()->first; }

private:
    friend class Workbook;
    struct Row
    {
        pugi::xml_node node;
        std::map<int, pugi::xml_node> cells;
    };

    void parse(const std::string& text, std::shared_ptr<const std::vector<std::string>> texts);
    pugi::xml_node make(int row, int column);
    void dropFormula(pugi::xml_node cell);
    void handOver(const pugi::xml_node& formula, int row, int column);

    std::string part_;
    pugi::xml_document xml_;
    std::map<int, Row> rows_;
    std::shared_ptr<const std::vector<std::string>> texts_; // that cells share
    bool changed_ = false;
    bool lostFormula_ = false;
};

// A spreadsheet file (.xlsx) that designers keep in a program of their own as well: whatever this
// class doesn't know, it leaves as it was.
class Workbook
{
public:
    // Throws an Error that says what is wrong with the file.
    explicit Workbook(std::filesystem::path path);
    // A new one with empty sheets; the file comes with the first save.
    Workbook(std::filesystem::path path, const std::vector<std::string>& sheets);

    std::size_t sheetCount() const { return sheets_.size(); }
    Sheet& sheet(std::size_t index) { return *sheets_.at(index); }
    std::string name() const { return path_.filename().string(); }

    // Whether something waits to be saved.
    bool changed() const;
    // Whether another program has written the file since it was read or saved here.
    bool outdated() const;
    // Nothing if the file is safely written, or why it isn't: it may have been changed by another
    // program, whose work would be lost.
    std::string save();

private:
    void open();
    std::string* part(const std::string& name);
    void forgetOrderOfFormulas();
    void askToCalculate();

    std::filesystem::path path_;
    std::string file_;                     // as it was last read or written; empty for a new one
    std::filesystem::file_time_type time_; // of that
    std::vector<std::pair<std::string, std::string>> parts_;
    std::vector<std::unique_ptr<Sheet>> sheets_;
};

// The formula of one cell, as it reads so many rows and columns further on.
std::string movedFormula(std::string_view formula, int rows, int columns);
