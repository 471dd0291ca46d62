/*
 * Keeps a map of texts in one JSON file, read by values() at the first use and written whole by
 * flush() after a change. Reading goes through open() and parse(), writing through close(). Plain
 * settings pass the text on unchanged, while Secrets encrypts it with AES-256-GCM and keeps its
 * key in two files, of which either can open the stored text.
 */
#include "engine/Settings.hpp"

#include "engine/Guard.hpp"

#include <fmt/format.h>
#include <nlohmann/json.hpp>
#include <openssl/evp.h>
#include <openssl/rand.h>

#include <charconv>
#include <memory>

namespace engine {

// `files` is kept by reference and must outlive the settings. Nothing is read here, so the first
// read already finds the overrides of Secrets in place.
Settings::Settings(const Files& files, std::string file) : files_(files), file_(std::move(file)) {}

// Nothing comes back if the seal fails, the JSON is broken or a value is not a text: {"a": 5} is
// refused as a whole.
std::optional<Settings::Values> Settings::parse(const std::string& stored) const
{
    try {
        if (const auto text = open(stored)) return nlohmann::json::parse(*text).get<Values>();
    } catch (const nlohmann::json::exception& error) {
        fmt::print("{}: {}\n", file_, error.what());
    }
    return std::nullopt;
}

Settings::Values& Settings::values() const
{
    if (values_) return *values_;
    // Without a folder to write to, settings last as long as the run.
    const auto makesSense = [this](const std::string& stored) { return parse(stored).has_value(); };
    const auto stored =
        areSecret() ? files_.readSound(file_, makesSense) : files_.readWritten(file_);
    // No file means empty settings. A file that doesn't parse is set aside instead, before a later
    // flush() writes to its name.
    const auto known = stored ? parse(*stored) : Values();
    if (!known) files_.setAside(file_);
    values_ = known.value_or(Values());
    return *values_;
}

std::string Settings::text(const std::string& key, const std::string& ifNone) const
{
    const auto found = values().find(key);
    return found == values().end() ? ifNone : found->second;
}

// The whole text must be a number that fits: "12" gives 12, while "12a", " 12", an empty text and
// "99999999999" give `ifNone`.
int Settings::number(const std::string& key, int ifNone) const
{
    const std::string value = text(key);
    int number = 0;
    const auto [end, error] = std::from_chars(value.data(), value.data() + value.size(), number);
    const bool whole = error == std::errc{} && end == value.data() + value.size();
    return whole && !value.empty() ? number : ifNone;
}

std::string Settings::keyWith(const std::string& beginning) const
{
    // The map is sorted, so the first key not below `beginning` is the only candidate: among "a1",
    // "b1" and "b2", "b" finds "b1".
    const auto found = values().lower_bound(beginning);
    return found != values().end() && found->first.starts_with(beginning) ? found->first : "";
}

void Settings::set(const std::string& key, std::string value)
{
    set(Values{{key, std::move(value)}});
}

// All changes are made in memory before the single flush(), so no write holds only some of them.
void Settings::set(const Values& changes)
{
    for (const auto& [key, value] : changes) values()[key] = value;
    flush();
}

void Settings::remove(const std::string& key)
{
    if (values().erase(key) > 0) flush();
}

void Settings::flush()
{
    if (files_.writable().empty()) return;
    using nlohmann::json;
    // What a player types need not be valid text; that must not keep it from being stored.
    const std::string text = json(values()).dump(2, ' ', false, json::error_handler_t::replace);
    // After a failed write the values stay in memory, and the next change writes all of them
    // again.
    if (!(areSecret() ? files_.writeTwice(file_, close(text)) : files_.write(file_, text)))
        fmt::print("{} can't be written\n", file_);
}

// --- Secrets: a random start value, the seal that tells whether anything was changed, the text

static constexpr std::size_t keySize = 32;
// The length GCM expects unless told otherwise, and cipher() sets no other.
static constexpr std::size_t startSize = 12;
static constexpr std::size_t sealSize = 16;

static unsigned char* bytes(std::string& text)
{
    return reinterpret_cast<unsigned char*>(text.data());
}

static std::string random(std::size_t size)
{
    std::string result(size, '\0');
    // Throws, since the result could otherwise still be the zeros it was filled with.
    if (RAND_bytes(bytes(result), static_cast<int>(size)) != 1) throw Error("no random numbers");
    return result;
}

static const std::string keyFile = "secrets.key";

// A key that was changed opens nothing, and then its second copy may.
std::optional<std::string> Secrets::storedKey(const std::string& name) const
{
    const auto stored = files_.readWritten(name);
    return stored && stored->size() == keySize ? stored : std::nullopt;
}

// Looks at the first key file only. flush() has called values() before, and there open() writes a
// key that worked just as the second copy back under this name.
std::string Secrets::key() const
{
    if (const auto stored = storedKey(keyFile)) return *stored;
    if (files_.readWritten(keyFile)) files_.setAside(keyFile);
    const std::string fresh = random(keySize);
    files_.writeTwice(keyFile, fresh);
    return fresh;
}

using Cipher = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;

static Cipher cipher(std::string key, std::string start, bool encrypt)
{
    Cipher result(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    EVP_CipherInit_ex(result.get(), EVP_aes_256_gcm(), nullptr, bytes(key), bytes(start), encrypt);
    return result;
}

static std::optional<std::string> decrypt(const std::string& key, const std::string& stored)
{
    // 100 stored bytes are 12 of start value, 16 of seal and 72 of text; an empty text still takes
    // 28.
    if (stored.size() < startSize + sealSize) return std::nullopt;
    const Cipher with = cipher(key, stored.substr(0, startSize), false);
    std::string seal = stored.substr(startSize, sealSize);
    std::string hidden = stored.substr(startSize + sealSize);
    std::string plain(hidden.size(), '\0');
    std::string rest(sealSize, '\0');
    int written = 0;
    EVP_CipherUpdate(with.get(), bytes(plain), &written, bytes(hidden),
                     static_cast<int>(hidden.size()));
    EVP_CIPHER_CTX_ctrl(with.get(), EVP_CTRL_GCM_SET_TAG, sealSize, seal.data());
    // Only this step compares the seal, so `plain` must not be used before it succeeds.
    if (EVP_CipherFinal_ex(with.get(), bytes(rest), &written) != 1) return std::nullopt;
    return plain;
}

std::string Secrets::close(const std::string& text) const
{
    // Fresh for each write: GCM loses its secrecy when a start value is used twice with the same
    // key.
    const std::string start = random(startSize);
    const Cipher with = cipher(key(), start, true);
    std::string plain = text;
    std::string hidden(text.size(), '\0');
    std::string seal(sealSize, '\0');
    int written = 0;
    EVP_CipherUpdate(with.get(), bytes(hidden), &written, bytes(plain),
                     static_cast<int>(plain.size()));
    EVP_CipherFinal_ex(with.get(), bytes(seal), &written);
    // The seal exists only after the final step. That step adds no text in GCM, so `seal` merely
    // lent it a buffer.
    EVP_CIPHER_CTX_ctrl(with.get(), EVP_CTRL_GCM_GET_TAG, sealSize, seal.data());
    return start + seal + hidden;
}

std::optional<std::string> Secrets::open(const std::string& stored) const
{
    const auto first = storedKey(keyFile), second = storedKey(Files::secondOf(keyFile));
    for (const auto& key : {first, second}) {
        auto text = key ? decrypt(*key, stored) : std::nullopt;
        if (!text) continue;
        if (key != first && files_.readWritten(keyFile)) files_.setAside(keyFile);
        // The key that opened the text replaces one that is missing or differs, so that both files
        // agree again.
        if (first != second) files_.writeTwice(keyFile, *key);
        return text;
    }
    return std::nullopt;
}

} // namespace engine
