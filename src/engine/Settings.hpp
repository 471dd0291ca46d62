#pragma once

#include "engine/Files.hpp"

#include <concepts>
#include <map>
#include <optional>
#include <string>

namespace engine {

// What the device remembers from one run to the next. Whoever reads a value says what holds while
// none is stored, or one that makes no sense. Every change is on the disk when `set` returns.
class Settings
{
public:
    explicit Settings(const Files& files, std::string file = "settings.json");
    virtual ~Settings() = default;

    std::string text(const std::string& key, const std::string& ifNone = {}) const;
    int number(const std::string& key, int ifNone = 0) const;
    bool flag(const std::string& key, bool ifNone = false) const
    {
        return number(key, ifNone) != 0;
    }

    bool has(const std::string& key) const { return values().contains(key); }
    // The first key that begins like this, or an empty text.
    std::string keyWith(const std::string& beginning) const;

    void set(const std::string& key, std::string value);
    void set(const std::string& key, std::integral auto value) { set(key, std::to_string(value)); }
    // Several that belong together: the disk has all of them or none.
    using Values = std::map<std::string, std::string>;
    void set(const Values& changes);
    void remove(const std::string& key);

protected:
    // The stored text, or nothing if it was changed; and back again.
    virtual std::optional<std::string> open(const std::string& stored) const { return stored; }
    virtual std::string close(const std::string& text) const { return text; }
    // For their owner alone, and too dear to be lost with one damaged file.
    virtual bool areSecret() const { return false; }

    const Files& files_;

private:
    std::optional<Values> parse(const std::string& stored) const;
    Values& values() const;
    void flush();

    std::string file_;
    // Read when first asked for, since the writable folder is known only then.
    mutable std::optional<Values> values_;
};

// Settings that are nobody else's business, such as the password. The file is readable for its
// owner only and encrypted with a key that lies beside it, made on this device. So a copy of the
// file alone (a backup, a log sent to support, a look over the shoulder) gives nothing away, and a
// changed file is noticed. It does not protect against someone who can read all of the player's
// files.
class Secrets : public Settings
{
public:
    explicit Secrets(const Files& files) : Settings(files, "secrets.bin") {}

protected:
    std::optional<std::string> open(const std::string& stored) const override;
    std::string close(const std::string& text) const override;
    bool areSecret() const override { return true; }

private:
    std::optional<std::string> storedKey(const std::string& name) const;
    std::string key() const; // made if there is none
};

} // namespace engine
