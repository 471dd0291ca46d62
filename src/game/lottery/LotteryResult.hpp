#pragma once

#include "ItemRecords.pb.h"
#include "engine/Widget.hpp"

#include <vector>

namespace define {
struct Card;
}

// What a draw has brought. The prizes show themselves one by one, with every tap.
class LotteryResult
{
public:
    // The panel "show_jieguo".
    explicit LotteryResult(engine::Widget& panel);

    void open(std::vector<pb::DeltaItemPB> rewards);

private:
    void tap();
    void initReward();
    void showWhose(const pb::DeltaItemPB& reward);
    void presentHero(const define::Card& hero);

    engine::Widget& panel_;
    std::vector<pb::DeltaItemPB> rewards_;
    std::size_t clickTimes_ = 0; // prizes that were shown
    bool arriving_ = false;      // the first of them
};
