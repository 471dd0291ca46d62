/*
 * Hashes the text with OpenSSL and writes each of the 20 bytes as two digits, so that 5 becomes
 * "05" and the result has 40 characters.
 */
#include "mox/SHA1.hpp"

#include <fmt/format.h>
#include <fmt/ranges.h>
#include <openssl/sha.h>

#include <array>

namespace engine {

std::string SHA1::encode(std::string_view text)
{
    std::array<unsigned char, SHA_DIGEST_LENGTH> digest;
    ::SHA1(reinterpret_cast<const unsigned char*>(text.data()), text.size(), digest.data());
    return fmt::format("{:02x}", fmt::join(digest, ""));
}

} // namespace engine
