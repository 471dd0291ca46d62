#pragma once

#include "Fight.pb.h"
#include "game/battle/Stage.hpp"

// A stage of the campaign, or a road through hell: the server lets the player in, and hears how it
// went.
class CampaignStage : public Stage
{
public:
    using Stage::Stage;

    void ask(engine::Then<bool> then) override;
    std::string music() const override;
    void onMonsterDied(RoleSprite& monster) override;
    void report(const Outcome& outcome) override;
    void keepReport() override;
    bool showsStars() const override { return !inHell() && Stage::showsStars(); }

private:
    CardInfo cardOf(const Wave& wave) const override;
    bool inHell() const { return _section.type == Consts::ChapterType::HELL; }
    pb::EndFightRequest makeReport(bool won) const;
    void showResult(const pb::EndFightRequest& report, const pb::EndFightResponse& reply,
                    const std::string& lacking);

    pb::StartFightResponse _start;
    // What the fallen enemies carried, by wave.
    std::vector<pb::FightRoundRewardPB> _loot;
};
