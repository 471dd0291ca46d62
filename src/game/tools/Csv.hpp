#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

using CsvRow = std::vector<std::string>;

// Comma-separated text in which every line is a row: what the test battles write.
namespace csv {

CsvRow decodeLine(std::string_view line);
std::vector<CsvRow> decode(const std::filesystem::path& file);
// Only what holds a comma is put in quotes.
std::string encode(const CsvRow& row);

} // namespace csv

// The dialect of spreadsheet programs: quotes may begin anywhere and run over several lines, and
// blanks around a field are no part of it.
std::vector<CsvRow> LoadCsv(const std::filesystem::path& file);
