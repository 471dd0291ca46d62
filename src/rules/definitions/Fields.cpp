/*
 * Looks up one protobuf field by name through reflection and hands it over as JSON, ready for the
 * column reader. Null tells update to leave the column as it is.
 */
#include "rules/definitions/Columns.hpp"

#include <google/protobuf/message.h>

namespace define {

Json fieldOf(const google::protobuf::Message& message, std::string_view name)
{
    using Field = google::protobuf::FieldDescriptor;
    const Field* field = message.GetDescriptor()->FindFieldByName(std::string(name));
    // Repeated fields have to be turned away before HasField, which may only be asked about
    // singular ones.
    if (!field || field->is_repeated()) return {};
    const google::protobuf::Reflection& fields = *message.GetReflection();
    if (!fields.HasField(message, field)) return {};
    switch (field->cpp_type()) {
    case Field::CPPTYPE_INT32: return fields.GetInt32(message, field);
    case Field::CPPTYPE_INT64: return fields.GetInt64(message, field);
    case Field::CPPTYPE_UINT32: return fields.GetUInt32(message, field);
    case Field::CPPTYPE_FLOAT: return fields.GetFloat(message, field);
    case Field::CPPTYPE_DOUBLE: return fields.GetDouble(message, field);
    case Field::CPPTYPE_BOOL: return fields.GetBool(message, field);
    case Field::CPPTYPE_STRING: return fields.GetString(message, field);
    // Enums, nested messages and unsigned 64-bit numbers end up here and count as not set.
    default: return {};
    }
}

} // namespace define
