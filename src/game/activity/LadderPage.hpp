#pragma once

#include "game/activity/ActivityPage.hpp"
#include "game/pieces/Countdown.hpp"

#include <optional>
#include <vector>

namespace define {
struct Activity;
}

// A ladder that runs for some weeks: the more is recharged or spent meanwhile, the more of its
// steps can be claimed.
class LadderPage : public ActivityPage
{
public:
    LadderPage(UIFtue& panel, engine::Widget& page, int activity);

    // Whether it runs today.
    static bool runs(int activity);

    void updateLayer(std::function<void()> reveal) override;
    bool waits() const override;

protected:
    void showTaken(const pb::RewardLoginResponse& reply) override;

private:
    struct Kind;
    static const Kind kinds[];

    void initLjcz();
    void showPictures(engine::Widget& ladder);
    void addStep(engine::Widget& row, const define::Activity& step);
    void update();
    void updateStep(engine::Widget& row, const define::Activity& step);

    const int activity_;
    const Kind& kind_;
    struct Step
    {
        engine::Widget* row;
        const define::Activity* define;
    };
    std::vector<Step> steps_;
    std::optional<Countdown> time_; // once the ladder is built
};
