#include "game/login/CodePanel.hpp"

#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/login/LoginCommon.hpp"

#include <cmath>

using namespace engine;

static constexpr double pauseSeconds = 60;

CodePanel::CodePanel(Widget& panel, Phone phone) : panel_(panel)
{
    panel.get<Widget>("Button_get_verification_code_enable")
        .onTap([this, phone = std::move(phone)] {
            if (const std::string number = phone(); !number.empty()) send(number);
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
    const Device device = loop().device;
    if (device == Device::windows || device == Device::other) return;
    LoginCommon::sendCode(phone, panel_, [this](const std::string& error) {
        app.PublicApi->setErrorNoticeMessage(error);
        showCountdown(false);
    });
    countdown_.cancel();
    left_ = pauseSeconds;
    auto& label = panel_.get<Label>("Label_count_down_num");
    label.setText("60");
    countdown_ = panel_.everyFrame([this, &label](double elapsed) {
        left_ -= elapsed;
        if (left_ <= 0)
            showCountdown(false);
        else
            label.setText(std::to_string(static_cast<int>(std::ceil(left_))));
    });
    showCountdown(true);
}
