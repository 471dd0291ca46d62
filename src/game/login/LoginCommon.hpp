#pragma once

#include "engine/Label.hpp"

#include <string>

// What all log-in screens share: the rules for names and passwords, and the ways to prove who one
// is.
namespace LoginCommon {

inline constexpr std::size_t ACCOUNT_MIN_LENGTH = 4; // in bytes, as the server counts
inline constexpr std::size_t ACCOUNT_MAX_LENGTH = 16;
inline constexpr std::size_t PASSWORD_MIN_LENGTH = 6;
inline constexpr std::size_t PASSWORD_MAX_LENGTH = 19;

// "4-16位" and "6-19位", beside the fields.
std::string accountRange();
std::string passwordRange();

// A log-in has succeeded in this run and has not been undone.
inline bool is_login = false;

// Each says the first thing that is wrong on the screen's error label, and gives false. With
// `range` the message tells how long the text may be.
bool checkAccount(const std::string& text, engine::Label& error, bool range = false);
bool checkPassword(const std::string& text, engine::Label& error, bool range = false);
bool checkConfirmPassword(const std::string& text, const std::string& password,
                          engine::Label& error);
bool checkCellphoneNumber(const std::string& text, engine::Label& error);
bool checkSMSVerificationCode(const std::string& code, engine::Label& error);
bool checkNewAccount(const std::string& text, engine::Label& error);
bool checkTemporaryAccount(const std::string& text, engine::Label& error);
void setErrorMessage(engine::Label& label, const std::string& text);

// A name for a guest, and a password that nobody needs to remember. Both come from the system's
// randomness.
std::string guestName();
std::string randomPassword();

// An iPhone or an iPad. Their log-ins have to be asked for an outcome.
bool isApple();
// Phones alone have QQ and WeChat, and take codes by text message.
bool isPhone();

// Tells the usage statistics of a new account.
void reportRegistration(std::int64_t user);
// And of a role that has entered the game.
void reportRole(std::int64_t user, int level);
void reportTumo();

} // namespace LoginCommon
