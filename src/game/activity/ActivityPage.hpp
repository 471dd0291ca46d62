#pragma once

#include "engine/Widget.hpp"

#include <functional>

namespace pb {
class RewardLoginResponse;
}
class UIFtue;

// What is behind one tab of the activities. The panel owns it, and outlives it.
class ActivityPage
{
public:
    ActivityPage(UIFtue& panel, engine::Widget& page) : panel_(panel), page_(page) {}
    virtual ~ActivityPage() = default;
    ActivityPage(const ActivityPage&) = delete;

    // Brings the page up to date, each time it is chosen, and shows it when that is done.
    virtual void updateLayer(std::function<void()> reveal) { reveal(); }
    // Whether something waits to be taken.
    virtual bool waits() const { return true; }

protected:
    // Claims a step and shows what it brought. `taken` runs only if there was a yes.
    void claim(int type, int value, std::function<void()> taken);
    virtual void showTaken(const pb::RewardLoginResponse& reply);

    UIFtue& panel_;
    engine::Widget& page_;
};
