/*
 * Draws random tokens, digests text with SHA-1 and derives password keys with scrypt. keep()
 * stores a fresh salt beside the key, and fits() derives a key again with that stored salt, so a
 * kept password only fits while the cost stays the same.
 */
#include "server/Secrets.hpp"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>

#include <array>
#include <atomic>
#include <mutex>
#include <stdexcept>

namespace server {

namespace {

std::string randomBytes(std::size_t count)
{
    std::string bytes(count, '\0');
    if (RAND_bytes(reinterpret_cast<unsigned char*>(bytes.data()), static_cast<int>(count)) != 1)
        throw std::runtime_error("no randomness");
    return bytes;
}

std::string hexadecimal(const std::string& bytes)
{
    std::string text;
    // Unsigned, since a negative char would index before the digits. 0xC2 gives 12 and 2, so "c2".
    for (const unsigned char byte : bytes) {
        text += "0123456789abcdef"[byte >> 4];
        text += "0123456789abcdef"[byte & 15];
    }
    return text;
}

} // namespace

std::string secret()
{
    return hexadecimal(randomBytes(24));
}

std::string sha1(const std::string& text)
{
    std::string digest(EVP_MD_size(EVP_sha1()), '\0');
    EVP_Digest(text.data(), text.size(), reinterpret_cast<unsigned char*>(digest.data()), nullptr,
               EVP_sha1(), nullptr);
    return hexadecimal(digest);
}

std::string Passwords::hash(const std::string& password, const std::string& salt) const
{
    std::string key(32, '\0');
    // Each takes a lot of memory for a moment, so no more than four are worked on at once.
    static std::array<std::mutex, 4> desks;
    static std::atomic<unsigned> next = 0;
    // The counter hands out the locks in turn, and its overflow doesn't disturb that, as four
    // divides its range.
    const std::lock_guard lock(desks[next++ % desks.size()]);
    // With a cost of 1 << 14 and blocks of 8, scrypt takes 128 * 8 * 16384 bytes, which is 16 MiB.
    const int made = EVP_PBE_scrypt(
        password.data(), password.size(), reinterpret_cast<const unsigned char*>(salt.data()),
        salt.size(), cost_, 8, 1, 0, reinterpret_cast<unsigned char*>(key.data()), key.size());
    if (made != 1) throw std::runtime_error("scrypt failed");
    return key;
}

Passwords::Kept Passwords::keep(const std::string& password) const
{
    const auto salt = randomBytes(16);
    return {salt, hash(password, salt)};
}

bool Passwords::fits(const std::string& password, const Kept& kept) const
{
    const auto key = hash(password, kept.salt);
    // The sizes go first, because the comparison reads key.size() bytes of both. Its time doesn't
    // tell where they differ.
    return kept.hash.size() == key.size() &&
           CRYPTO_memcmp(key.data(), kept.hash.data(), key.size()) == 0;
}

} // namespace server
