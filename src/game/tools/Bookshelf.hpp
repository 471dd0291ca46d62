#pragma once

#include "game/tools/Workbook.hpp"

#include <filesystem>
#include <initializer_list>
#include <map>
#include <memory>
#include <string>

// The folder with the designers' workbooks. One that was opened stays open until the tool ends,
// with everything that the editors have written to it.
class Bookshelf
{
public:
    explicit Bookshelf(std::filesystem::path folder) : folder_(std::move(folder)) {}

    const std::filesystem::path& folder() const { return folder_; }
    // Null if it can't be read; `problem` says why.
    Workbook* open(const std::string& name, std::string& problem);
    // Nothing, or what could not be saved and why.
    std::string save(std::initializer_list<std::string> names);
    // Nothing, or which opened workbooks another program has changed since.
    std::string outdated() const;
    // Whether the editors hold anything that no save has written.
    bool changed() const;

    // Definitions were changed in memory, and their files are older.
    bool definitionsChanged = false;

private:
    std::filesystem::path folder_;
    std::map<std::string, std::unique_ptr<Workbook>> books_;
};
