/*
 * Writes the set fields of a protobuf message as log text. logText starts the walk and trims the
 * result, while write calls itself for nested messages. They all append to one string, so its
 * length is the budget for the whole tree.
 */
#include "game/net/MessageText.hpp"

#include <google/protobuf/text_format.h>

#include <algorithm>
#include <array>
#include <string_view>
#include <vector>

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;
using google::protobuf::TextFormat;

static bool secret(const FieldDescriptor& field)
{
    // The whole name must match, case included, so a new field to be masked needs its exact name
    // here.
    static constexpr std::array names = std::to_array<std::string_view>(
        {"uin", "guestuin", "user_name", "cellphone_num", "cellphone_number", "ticket",
         "access_token", "password", "sessionId", "session_id", "receipt", "cdkey", "extParam3",
         "old_deviceToken", "new_deviceToken"});
    return std::ranges::find(names, field.name()) != names.end();
}

static std::string valueText(const Message& message, const FieldDescriptor& field, int index)
{
    static const auto printer = [] {
        TextFormat::Printer plain;
        // Keeps Chinese text readable, which would otherwise be printed as octal escapes.
        plain.SetUseUtf8StringEscaping(true);
        return plain;
    }();
    std::string text;
    printer.PrintFieldValueToString(message, &field, field.is_repeated() ? index : -1, &text);
    return text;
}

static void write(const Message& message, std::size_t bytes, std::string& text)
{
    const auto* const reflection = message.GetReflection();
    std::vector<const FieldDescriptor*> fields;
    reflection->ListFields(message, &fields);
    for (const FieldDescriptor* const field : fields) {
        const int count = field->is_repeated() ? reflection->FieldSize(message, field) : 1;
        // Checked only before each value, so the last one may overshoot; logText cuts it.
        for (int i = 0; i < count && text.size() < bytes; ++i) {
            text += field->name();
            if (field->cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE) {
                text += " { ";
                write(field->is_repeated() ? reflection->GetRepeatedMessage(message, field, i)
                                           : reflection->GetMessage(message, field),
                      bytes, text);
                text += "} ";
                continue;
            }
            text += ": " + (secret(*field) ? "***" : valueText(message, *field, i)) + ' ';
        }
    }
}

std::string logText(const Message& message, std::size_t bytes)
{
    std::string text;
    write(message, bytes, text);
    if (text.size() <= bytes) return text;
    while (bytes > 0 && (text[bytes] & 0xC0) == 0x80) --bytes; // not within a letter
    // The first byte dropped now starts a character: with a limit of 1024 and a three-byte one
    // begun at 1022, the cut falls at 1022.
    text.resize(bytes);
    return text;
}
