#pragma once

#include "Heaven.pb.h"
#include "game/battle/Stage.hpp"

#include <array>

// The endless night in the moon palace: wave after wave, until the headquarters falls. Whoever
// falls meanwhile comes back after a time, so only that can end it.
class EndlessStage : public Stage
{
public:
    EndlessStage() : Stage(Consts::moon_section_id) {}

    void ask(engine::Then<bool> then) override;
    void update(double seconds) override;
    std::optional<Outcome> judge() const override;
    void report(const Outcome& outcome) override;
    bool showsStars() const override { return false; }
    void reviveFallen() override;
    void leftAlone() override;
    bool endless() const override { return true; }
    void keepReport() override;

private:
    pb::HeavenEndlessEndFightRequest makeReport() const;

    pb::HeavenEndlessStartFightResponse _start;
    // Seconds until the hero and the mercenaries come back, while they are gone.
    std::array<std::optional<double>, 5> _revivals;
    int _kept_waves = 0;
    bool _reported = false;
};
