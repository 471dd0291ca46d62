/*
 * Checks what players type into the log-in forms, makes names and passwords for guests, and
 * reports accounts and roles through the platform's services. The checks run on the device and put
 * their message on the label they are given; a passed check leaves the label's visibility alone,
 * so callers hide it themselves. Names share checkName, and random texts share randomText. The
 * reports differ by device, in their fields and in how the server is named.
 */
#include "game/login/LoginCommon.hpp"

#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/account/PlayerRequests.hpp"
#include "game/player/PlayerInfo.hpp"
#include "mox/Mox.hpp"
#include "rules/Cellphone.hpp"

#include <fmt/format.h>
#include <openssl/rand.h>

#include <algorithm>
#include <cctype>
#include <string_view>

using namespace engine;

namespace LoginCommon {

// isGuest and guestName both rest on this prefix. A change would make guests already named with it
// count as ordinary accounts.
static constexpr std::string_view guestPrefix = "guest_";

static std::string range(std::size_t least, std::size_t most)
{
    return fmt::format("{}-{}位", least, most);
}
std::string accountRange()
{
    return range(ACCOUNT_MIN_LENGTH, ACCOUNT_MAX_LENGTH);
}
std::string passwordRange()
{
    return range(PASSWORD_MIN_LENGTH, PASSWORD_MAX_LENGTH);
}

void setErrorMessage(Label& label, const std::string& text)
{
    label.setText(text);
    label.setVisible(true);
}

// Always gives false, so a check can return it directly or put it behind `||`, where it runs only
// if the rule is broken.
static bool refuse(Label& label, const std::string& text)
{
    setErrorMessage(label, text);
    return false;
}

// Both ends count as valid. The size is in bytes, so a character that takes three bytes in UTF-8
// counts as three.
static bool within(const std::string& text, std::size_t least, std::size_t most)
{
    return text.size() >= least && text.size() <= most;
}

// The rules for every name; `what` is how the message calls it.
static bool checkName(const std::string& text, Label& error, const std::string& what,
                      const std::string& hint = {})
{
    if (text.empty()) return refuse(error, what + "不能为空");
    if (!within(text, ACCOUNT_MIN_LENGTH, ACCOUNT_MAX_LENGTH))
        return refuse(error, what + "长度无效" + hint);
    const bool plain = std::ranges::all_of(text, [](char letter) {
        // std::isalnum is undefined for negative values other than EOF, and a plain char may be
        // negative for bytes above 127; hence the cast.
        return std::isalnum(static_cast<unsigned char>(letter)) || letter == '_' || letter == '-';
    });
    if (plain) return true;
    return refuse(error, "无效字符，" + what + "只能由26个英文字母，数字或者_-两个符号组成");
}

bool checkAccount(const std::string& text, Label& error, bool range)
{
    return checkName(text, error, "账号", range ? "，有效" + accountRange() : "");
}

bool checkPassword(const std::string& text, Label& error, bool range)
{
    if (text.empty()) return refuse(error, "密码不能为空");
    if (within(text, PASSWORD_MIN_LENGTH, PASSWORD_MAX_LENGTH)) return true;
    return refuse(error, "密码长度无效" + (range ? "，有效" + passwordRange() : ""));
}

bool checkConfirmPassword(const std::string& text, const std::string& password, Label& error)
{
    if (text.empty()) return refuse(error, "确认密码不能为空");
    return text == password || refuse(error, "两次填写的密码不一致");
}

bool checkCellphoneNumber(const std::string& text, Label& error)
{
    if (text.empty()) return refuse(error, "手机号不能为空");
    return rules::isCellphone(text) || refuse(error, "非法手机号");
}

bool checkSMSVerificationCode(const std::string& code, Label& error)
{
    // Only an empty code is refused here. Whether it is the right one comes out in
    // CodePanel::check.
    return !code.empty() || refuse(error, "验证码不能为空");
}

bool checkNewAccount(const std::string& text, Label& error)
{
    const bool named = checkName(text, error, "新账号") &&
                       (!rules::isCellphone(text) || refuse(error, "新账号不能为手机号"));
    // This runs even if the name has failed already, and its message replaces the earlier one:
    // "guest_!" is first refused for its characters, then for being a guest's name.
    if (isGuest(text)) return refuse(error, "不能使用临时账号作为新账号");
    return named;
}

bool checkTemporaryAccount(const std::string& text, Label& error)
{
    if (!checkName(text, error, "临时账号")) return false;
    return isGuest(text) || refuse(error, "无效的临时账号");
}

// Each random byte picks one letter by its remainder: with 64 letters, byte 200 gives 200 % 64 =
// 8, the ninth letter. All letters are equally likely only if their number divides 256, as the 16
// and 64 used below do. A list of another length would favour its first letters.
static std::string randomText(std::size_t length, std::string_view letters)
{
    std::string text(length, '\0');
    std::vector<unsigned char> bytes(length);
    // RAND_bytes gives 1 only on success. Otherwise the bytes mustn't be used, and the exception
    // keeps a predictable password from being made.
    if (RAND_bytes(bytes.data(), static_cast<int>(length)) != 1)
        throw Error("the system gives no random numbers");
    std::ranges::transform(bytes, text.begin(), [letters](unsigned char byte) {
        return letters[byte % letters.size()];
    });
    return text;
}

bool isGuest(const std::string& account)
{
    return account.starts_with(guestPrefix);
}

std::string guestName()
{
    // Six letters of prefix and ten random ones make 16, exactly ACCOUNT_MAX_LENGTH. One more, and
    // checkTemporaryAccount would refuse the name.
    return std::string(guestPrefix) + randomText(10, "0123456789abcdef");
}

std::string randomPassword()
{
    // The letters leave out l, o, I, O, 0 and 1, which are easily confused. 24 small ones, 24
    // capitals, 8 digits and 8 signs make 64.
    return randomText(PASSWORD_MAX_LENGTH,
                      "abcdefghijkmnpqrstuvwxyzABCDEFGHJKLMNPQRSTUVWXYZ23456789_-+=.,!?");
}

bool isApple()
{
    return loop().device == Device::iphone || loop().device == Device::ipad;
}

bool isPhone()
{
    return isApple() || loop().device == Device::android;
}

static std::string sessionServer()
{
    // Gives "0" as long as the session has no server ID.
    return std::to_string(app.GameSession->getServerID().value_or(0));
}

void reportRegistration(std::int64_t user)
{
    const std::string id = std::to_string(user);
    if (loop().device == Device::android)
        mox().RData->setNRegisterWithAccountID(
            {id, "unknown", "unknown", "unknown", loop().settings.text("servername")});
    else if (isApple())
        mox().RData->setNRegisterWithAccountID({id, "0", "-1", sessionServer(), "registered"});
}

void reportRole(std::int64_t user, int level)
{
    const std::string id = std::to_string(user);
    if (loop().device == Device::android)
        mox().RData->setLoginWithAccountID(
            {id, std::to_string(level), loop().settings.text("servername")});
    // What follows concerns the device token, which is registered from Apple's devices alone.
    if (!isApple()) return;
    mox().RData->setLoginWithAccountID({id, "0", "-1", sessionServer(), std::to_string(level)});
    const std::string token = loop().settings.text("sDeviceToken");
    // Without a stored token there is nothing to register, though the role has been reported
    // already.
    if (token.empty()) return;
    PublicApi::Send_UserRegisterToken(user, token, token,
                                      {forever, [](bool) { fmt::print("记录token成功\n"); }});
}

void reportTumo()
{
    const PlayerInfo& player = app.GameSession->getPlayerInfo();
    mox().RData->enterGameTumo({std::to_string(player.player_id), player.nickname,
                                std::to_string(player.level), sessionServer(),
                                loop().settings.text("servername")});
}

} // namespace LoginCommon
