#pragma once

#include <string_view>

namespace google::protobuf {
class Descriptor;
}

namespace api {

// Whether the loading overlay covers the screen until the answer is there.
enum class Cover
{
    no,
    yes
};

// Whether a request may be sent once more when no answer came. The first copy may have arrived all
// the same, so whatever spends, wins or draws something must not. The reports of fights may, and go
// before all else that waits: the server takes one for each fight, and without it the player would
// have fought for nothing.
enum class Repeat
{
    no,
    yes,
    first
};

// A server operation by name, whatever its messages.
struct Operation
{
    std::string_view name;
    std::string_view path; // below the address of the game server
    Cover cover;
    Repeat repeat;
    const google::protobuf::Descriptor* (*request)(); // the message it takes
};

// A server operation with the request it takes and the response it answers with.
template <typename RequestMessage, typename ResponseMessage>
struct Entry : Operation
{
    using Request = RequestMessage;
    using Response = ResponseMessage;

    constexpr Entry(std::string_view itsName, std::string_view itsPath, Cover itsCover,
                    Repeat itsRepeat = Repeat::no)
        : Operation{itsName, itsPath, itsCover, itsRepeat, &Request::descriptor}
    {}
};

} // namespace api
