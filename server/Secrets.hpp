#pragma once

#include <string>

namespace server {

// A text that nobody can guess: tickets and tokens.
std::string secret();

// In hexadecimal, as the client signs its reports.
std::string sha1(const std::string& text);

// Passwords are kept only as what scrypt makes of them and a salt of their own.
class Passwords
{
public:
    // How much work one guess costs. Tests, which have nothing to hide, ask for little.
    explicit Passwords(unsigned cost) : cost_(cost) {}

    struct Kept
    {
        std::string salt;
        std::string hash;
    };
    Kept keep(const std::string& password) const;
    bool fits(const std::string& password, const Kept& kept) const;

private:
    std::string hash(const std::string& password, const std::string& salt) const;
    unsigned cost_;
};

} // namespace server
