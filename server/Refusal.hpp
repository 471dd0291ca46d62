#pragma once

namespace server {

// Ends a request: the player is told the error code, and nothing that the request did remains.
struct Refusal
{
    int error;
};

[[noreturn]] inline void refuse(int error)
{
    throw Refusal{error};
}

inline void require(bool holds, int error)
{
    if (!holds) refuse(error);
}

} // namespace server
