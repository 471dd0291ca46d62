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

// Takes over a text, unless the column can't read it. Tells whether that changed anything.
template <class Row>
bool setColumn(Row& row, std::string_view name, const std::string& text)
{
    bool changed = false;
    Row::columns(row, [&]<class T>(std::string_view column, T& value, auto&&...) {
        if (column != name) return;
        T typed{};
        try {
            if (!text.empty() || !define::isA<T, std::optional>)
                define::read(define::Json(text), typed);
        } catch (const define::Flaw&) {
            return;
        }
        changed = define::write(typed) != define::write(value);
        if (changed) value = typed;
    });
    return changed;
}
