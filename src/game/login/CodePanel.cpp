/*
 * Sends a code to a phone and has the typed one checked, by two different ways. On Apple's devices
 * the loginQQManager is asked again and again for a result or an error, while elsewhere RData
 * answers through a callback. One timer drives the countdown between two codes, another the
 * questions about a check. Both count on the panel, which the object refers to but doesn't own.
 */
#include "game/login/CodePanel.hpp"

#include "game/App.hpp"
#include "game/login/LoginCommon.hpp"
#include "game/overlay/Toasts.hpp"
#include "mox/Mox.hpp"

#include <cmath>

using namespace engine;

static constexpr double pauseSeconds = 60;
static constexpr const char* country = "86";

CodePanel::CodePanel(Widget& panel, Label& error, std::function<std::string()> phone)
    : panel_(panel)
{
    panel.get<Widget>("Button_get_verification_code_enable")
        .onTap([this, &error, phone = std::move(phone)] {
            const std::string number = phone();
            if (!LoginCommon::checkCellphoneNumber(number, error)) return;
            error.setVisible(false);
            send(number);
        });
    showCountdown(false);
}

void CodePanel::showCountdown(bool running)
{
    panel_.get("Button_get_verification_code_enable").setVisible(!running);
    panel_.get("Button_get_verification_code_disable").setVisible(running);
    if (!running) countdown_.cancel();
}

void CodePanel::send(const std::string& phone)
{
    // On devices that aren't phones nothing is sent, and no countdown starts either.
    if (!LoginCommon::isPhone()) return;
    if (LoginCommon::isApple()) {
        // The last result is dropped first, so that countDown doesn't take an old error for one
        // about this code.
        mox().loginQQManager->removeLoginResult();
        mox().loginQQManager->loginSMS(phone);
    } else {
        mox().RData->getVerificationCode(country, phone);
    }
    countdown_.cancel();
    left_ = pauseSeconds;
    countdown_ = panel_.everyFrame([this](double elapsed) { countDown(elapsed); });
    panel_.get<Label>("Label_count_down_num").setText("60");
    showCountdown(true);
}

void CodePanel::countDown(double elapsed)
{
    // While a code is being checked, an error is about that.
    const std::string error = outcome_.active() ? "" : mox().loginQQManager->getErrorMes();
    if (!error.empty()) PublicApi::setErrorNoticeMessage(error);
    left_ -= elapsed;
    // An error ends the pause early, and the player may ask for another code at once.
    if (left_ <= 0 || !error.empty()) return showCountdown(false);
    // Rounded up, so that 59.2 seconds show as 60 and 0.3 as 1. A 0 is never shown, since the
    // button is back by then.
    panel_.get<Label>("Label_count_down_num")
        .setText(std::to_string(static_cast<int>(std::ceil(left_))));
}

void CodePanel::check(const std::string& phone, const std::string& code,
                      std::function<void(bool)> then)
{
    // Each check takes the next number. If a second starts while the first is open, checks_ is 2,
    // and the late answer to number 1 is dropped without a message.
    const auto take = [this, then = std::move(then), check = ++checks_](bool right) {
        if (check != checks_) return;
        if (!right) PublicApi::setErrorNoticeMessage("短信验证失败");
        then(right);
    };
    if (LoginCommon::isApple()) {
        mox().loginQQManager->removeLoginResult();
        mox().loginQQManager->commitSMSCode(code, phone);
        askForOutcome(take);
    } else {
        mox().RData->submitVerificationCode(country, phone, code, {&panel_, take});
    }
}

void CodePanel::askForOutcome(const std::function<void(bool)>& take)
{
    outcome_.cancel();
    outcome_ = panel_.every(1, [this, take] {
        loginQQManager& manager = *mox().loginQQManager;
        const bool right = manager.getLoginResult();
        // Neither a success nor an error means that the outcome is still open, so the timer asks
        // again a second later.
        if (!right && manager.getErrorMes().empty()) return;
        manager.removeLoginResult();
        outcome_.cancel();
        take(right);
    });
}
