#pragma once

#include <charconv>
#include <concepts>
#include <map>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>

namespace define {

// What a row is found by: a text, or the number that the text spells.
class Key
{
public:
    Key(const char* text) : text_(text) {}
    Key(std::string_view text) : text_(text) {}
    Key(const std::string& text) : text_(text) {}
    Key(std::integral auto number)
        : text_(digits_, std::to_chars(digits_, digits_ + sizeof digits_, number).ptr - digits_)
    {}
    Key(const Key&) = delete;

    std::string_view text() const { return text_; }

private:
    char digits_[24];
    std::string_view text_;
};

// Rows by their keys, in the order of their numbers: 2 comes before 10. A row never moves, so
// whoever has found one may hold on to it for the run.
template <class Row>
class Table
{
    struct Numerically
    {
        using is_transparent = void;
        bool operator()(std::string_view a, std::string_view b) const
        {
            return a.size() != b.size() ? a.size() < b.size() : a < b;
        }
    };
    std::map<std::string, Row, Numerically> rows_;

public:
    // What `get` calls the table when it has to complain.
    std::string name;

    // The row, or nothing.
    const Row* find(const Key& key) const
    {
        const auto found = rows_.find(key.text());
        return found == rows_.end() ? nullptr : &found->second;
    }
    Row* find(const Key& key) { return const_cast<Row*>(std::as_const(*this).find(key)); }

    // The row, which has to be there.
    const Row& get(const Key& key) const
    {
        if (const Row* row = find(key)) return *row;
        throw std::out_of_range(name + ": no row \"" + std::string(key.text()) + "\"");
    }
    Row& get(const Key& key) { return const_cast<Row&>(std::as_const(*this).get(key)); }

    // The row, made if there is none.
    Row& operator[](const Key& key)
    {
        if (Row* row = find(key)) return *row;
        return rows_[std::string(key.text())];
    }

    bool contains(const Key& key) const { return find(key); }
    std::size_t size() const { return rows_.size(); }
    bool empty() const { return rows_.empty(); }

    auto begin() const { return rows_.begin(); }
    auto end() const { return rows_.end(); }
    auto begin() { return rows_.begin(); }
    auto end() { return rows_.end(); }
};

} // namespace define
