#pragma once

#include "game/battle/Stage.hpp"

// A fight against other players: their heroes come in the place of waves, each with all that it
// wears and has learnt.
class PvpStage : public Stage
{
public:
    std::shared_ptr<RoleSprite> makeMonster(const Wave& wave, int number) override;

protected:
    using Stage::Stage;

    // One hero, who comes within this area. Several may be of the same kind.
    struct Opponent
    {
        CardInfo card;
        define::Area where;
        Wave::Type type = Wave::Type::Immediately;
    };
    void setOpponents(std::vector<Opponent> opponents);

    // All who fight for a side, the fallen too.
    std::vector<const RoleSprite*> ours() const;
    std::vector<const RoleSprite*> theirs() const;

private:
    std::vector<Opponent> _opponents;
    std::vector<std::shared_ptr<RoleSprite>> _figures;
};
