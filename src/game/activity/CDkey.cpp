/*
 * Lets the player type in a gift code, and checks its form before the server is asked. The button
 * and the keyboard both lead to sure(). A code of the wrong form brings a notice and empties the
 * field, and so does a refusal, without a notice from here. A yes closes the screen.
 */
#include "game/activity/CDkey.hpp"

#include "CdKey.pb.h"
#include "engine/Button.hpp"
#include "engine/TextField.hpp"
#include "game/activity/ActivityRequests.hpp"
#include "game/overlay/Toasts.hpp"

#include <fmt/format.h>

#include <algorithm>

// What is wrong with the form of a code, or nothing.
static const char* flawOf(const std::string& code)
{
    constexpr std::size_t length = 10;
    const auto isPlain = [](char letter) {
        return (letter >= '0' && letter <= '9') || (letter >= 'A' && letter <= 'Z') ||
               (letter >= 'a' && letter <= 'z');
    };
    // The first flaw found is the only one told, so an empty text is not called too short. "ABC"
    // fails by its length, "ABCDE-1234" by the dash. The length is counted in bytes.
    if (code.empty()) return "兑换码不能为空";
    if (code.size() != length) return "您输入的兑换码长度无效";
    if (!std::ranges::all_of(code, isPlain)) return "您输入的兑换码字符无效";
    return nullptr;
}

CDkey::CDkey() : Screen("CDkeyLayer.ExportJson"), cd_key(get<TextField>("cd_key"))
{
    get<Widget>("veil").onTap([this] { exit(); });
    get<Button>("close").onTap([this] { exit(); });
    get<Button>("btn_sure").onTap([this] { sure(); });
    cd_key.onSubmit([this] { sure(); });
}

void CDkey::sure()
{
    fmt::print("验证cd-key\n");
    cd_key.closeKeyboard();
    const std::string code = cd_key.text();
    if (const char* const flaw = flawOf(code)) {
        PublicApi::setErrorNoticeMessage(flaw);
        // The text was copied into `code` before, so the field can be emptied for the next try.
        cd_key.setText("");
        return;
    }
    PublicApi::Send_cdkey(code, {this, [this](const pb::cdkeyResponse& reply) {
                                     if (agreed(reply))
                                         exit();
                                     else
                                         cd_key.setText("");
                                 }});
}
