#pragma once

#include "rules/definitions/Columns.hpp"

#include <string>
#include <string_view>

// Definitions as texts on a screen and back.

// What a row's column holds; null for one that the row lacks.
template <class Row>
define::Json columnOf(const Row& row, std::string_view name)
{
    define::Json found;
    Row::columns(row, [&](std::string_view column, const auto& value, auto&&...) {
        if (column == name) found = define::write(value);
    });
    return found;
}

enum class Taken
{
    no, // the column can't read the text and keeps its value
    asItWas,
    changed
};

// Takes over a text. An empty one says nothing to a column that needs a value.
template <class Row>
Taken setColumn(Row& row, std::string_view name, const std::string& text)
{
    // Lists of rewards are written as they stand in the definitions.
    const define::Json list = define::Json::parse(text, nullptr, false);
    const define::Json written = list.is_structured() ? list : define::Json(text);
    Taken taken = Taken::asItWas;
    Row::columns(row, [&]<class T>(std::string_view column, T& value, auto&&...) {
        if (column != name) return;
        T typed{};
        try {
            if (!text.empty() || !define::isA<T, std::optional>) define::read(written, typed);
        } catch (const define::Flaw&) {
            if (!text.empty()) taken = Taken::no;
            return;
        }
        if (define::write(typed) == define::write(value)) return;
        value = typed;
        taken = Taken::changed;
    });
    return taken;
}
