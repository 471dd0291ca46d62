#pragma once

#include "rules/definitions/Table.hpp"

#include <nlohmann/json.hpp>

#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace google::protobuf {
class Message;
}

// Every row struct lists its columns once, in `columns`. From that list its rows are read from the
// tables, updated from what the server sends, and written back by the editors:
//
//     column("cash", row.cash);       a number has to be there
//     column("cash", row.cash, 0);    unless it says what an absent one stands for
//
// A std::optional may be absent, a text or a list is empty then. A number may be written as text,
// and an empty text is as good as absent.
namespace define {

using Json = nlohmann::json;

// A value that can't be read, and where it stands: file, row, column.
class Flaw : public std::runtime_error
{
public:
    explicit Flaw(std::string what, std::string where = {})
        : std::runtime_error(where.empty() ? what : where + ": " + what),
          what_(std::move(what)),
          where_(std::move(where))
    {}
    Flaw within(const std::string& place) const
    {
        return Flaw(what_, where_.empty() ? place : place + ", " + where_);
    }

private:
    std::string what_;
    std::string where_;
};

// Reads something, and names the place if there is a flaw in it.
template <class Read>
void at(const char* kind, std::string_view name, Read&& read)
{
    try {
        read();
    } catch (const Flaw& flaw) {
        throw flaw.within(std::string(kind) + " \"" + std::string(name) + "\"");
    }
}

double readNumber(const Json& json);
int readWhole(const Json& json);
std::string readText(const Json& json);
std::vector<Json> splitList(const Json& json); // entries written as one text, between commas
Json numberJson(double number);
std::string spell(double number);

inline bool isAbsent(const Json& json)
{
    return json.is_null() || (json.is_string() && json.get_ref<const std::string&>().empty());
}

template <class T, template <class...> class Kind>
inline constexpr bool isA = false;
template <template <class...> class Kind, class... Of>
inline constexpr bool isA<Kind<Of...>, Kind> = true;

// Types that are written as one text and know how.
template <class T>
concept Spelt = requires
{
    T::parse(std::string_view());
};

template <class T>
void read(const Json& json, T& value);

// Reads the columns of a row.
struct ReadColumns
{
    const Json& row;

    template <class T>
    void operator()(std::string_view name, T& value) const
    {
        if (!readIfThere(name, value) && std::is_arithmetic_v<T>)
            at("column", name, [] { throw Flaw("missing"); });
    }

    template <class T>
    void operator()(std::string_view name, T& value, std::type_identity_t<T> absent) const
    {
        if (!readIfThere(name, value)) value = absent;
    }

private:
    template <class T>
    bool readIfThere(std::string_view name, T& value) const
    {
        const auto column = row.find(name);
        if (column == row.end() || isAbsent(*column)) return false;
        at("column", name, [&] { read(*column, value); });
        return true;
    }
};

template <class T>
void read(const Json& json, T& value)
{
    if constexpr (std::is_same_v<T, int>) {
        value = readWhole(json);
    } else if constexpr (std::is_same_v<T, double>) {
        value = readNumber(json);
    } else if constexpr (std::is_same_v<T, std::string>) {
        value = readText(json);
    } else if constexpr (Spelt<T>) {
        value = T::parse(readText(json));
    } else if constexpr (isA<T, std::optional>) {
        read(json, value.emplace());
    } else if constexpr (isA<T, std::vector>) {
        if (!json.is_structured()) return read(Json(splitList(json)), value);
        value.clear();
        value.reserve(json.size());
        for (const Json& entry : json)
            at("entry", std::to_string(value.size() + 1),
               [&] { read(entry, value.emplace_back()); });
    } else {
        if (!json.is_object()) throw Flaw("has no columns");
        if constexpr (isA<T, Table>) {
            for (const auto& [key, row] : json.template get_ref<const Json::object_t&>())
                at("row", key, [&] { read(row, value[key]); });
        } else {
            T::columns(value, ReadColumns{json});
        }
    }
}

// A field that the server has set, by its name; null if it hasn't, or if there is none.
Json fieldOf(const google::protobuf::Message& message, std::string_view name);

// Takes over every column that the server has set in a message with fields of the same names. If
// there is a flaw in one of them, the row stays as it was.
template <class Row>
void update(Row& row, const google::protobuf::Message& message)
{
    Row updated = row;
    Row::columns(updated, [&]<class T>(std::string_view name, T& value, auto&&...) {
        const Json field = fieldOf(message, name);
        if (field.is_null() || (std::is_arithmetic_v<T> && isAbsent(field))) return;
        at("column", name, [&] { read(field, value); });
    });
    row = std::move(updated);
}

template <class T>
Json write(const T& value)
{
    if constexpr (std::is_arithmetic_v<T>) {
        return numberJson(value);
    } else if constexpr (std::is_same_v<T, std::string>) {
        return value;
    } else if constexpr (Spelt<T>) {
        return value.text();
    } else if constexpr (isA<T, std::optional>) {
        return value ? write(*value) : Json();
    } else if constexpr (isA<T, std::vector>) {
        Json list = Json::array();
        for (const auto& entry : value) list.push_back(write(entry));
        return list;
    } else {
        Json object = Json::object();
        if constexpr (isA<T, Table>) {
            for (const auto& [key, row] : value) object[key] = write(row);
        } else {
            T::columns(value, [&](std::string_view name, const auto& column, auto&&...) {
                Json json = write(column);
                if (!json.is_null()) object[std::string(name)] = std::move(json);
            });
        }
        return object;
    }
}

} // namespace define
