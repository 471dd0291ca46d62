/*
 * Opens workbooks on demand and keeps them by name, so that all editors write to the same copy. A
 * name whose file failed to open stays in books_ with a null pointer; the other methods skip it,
 * and the next open tries again.
 */
#include "game/tools/Bookshelf.hpp"

#include "engine/Guard.hpp"

#include <fmt/format.h>

#include <algorithm>

Workbook* Bookshelf::open(const std::string& name, std::string& problem)
{
    auto& book = books_[name];
    if (book) return book.get();
    if (!std::filesystem::exists(folder_ / name)) {
        problem = "找不到 " + name;
        return nullptr;
    }
    try {
        book = std::make_unique<Workbook>(folder_ / name);
    } catch (const engine::Error& error) {
        fmt::print("{}\n", error.what());
        problem = "无法读取 " + name;
    }
    return book.get();
}

std::string Bookshelf::save(std::initializer_list<std::string> names)
{
    std::string problems;
    // Names that were never opened are passed over, and one failure doesn't stop the rest: the
    // problems are gathered, one to a line.
    for (const std::string& name : names) {
        const auto found = books_.find(name);
        if (found == books_.end() || !found->second) continue;
        const std::string problem = found->second->save();
        if (!problem.empty()) problems += (problems.empty() ? "" : "\n") + problem;
    }
    return problems;
}

std::string Bookshelf::outdated() const
{
    std::string names;
    for (const auto& [name, book] : books_)
        if (book && book->outdated()) names += "\n" + name;
    return names.empty() ? "" : "已被其他程序修改，重启编辑器才能读到：" + names;
}

bool Bookshelf::changed() const
{
    return definitionsChanged || std::ranges::any_of(books_, [](const auto& entry) {
               return entry.second && entry.second->changed();
           });
}
