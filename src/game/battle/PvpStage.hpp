#pragma once

#include "game/battle/Stage.hpp"

namespace pb {
class FightCardPB;
}

// A fight against other players: their heroes come in the place of waves, each with all that it
// wears and has learnt.
class PvpStage : public Stage
{
public:
    std::shared_ptr<RoleSprite> makeMonster(const Wave& wave, int number) override;

    // All who fight for a side, the fallen too.
    std::vector<const RoleSprite*> ours() const;
    std::vector<const RoleSprite*> theirs() const;

protected:
    using Stage::Stage;

    // One hero, who comes within this area. Several may be of the same kind.
    struct Opponent
    {
        CardInfo card;
        define::Area where;
        double delay = 0; // seconds after the call
    };
    using Opponents = std::vector<Opponent>;
    // All of a troupe, beside the headquarters that they come from.
    static Opponents near(const define::Area& headquarters,
                          const std::vector<pb::FightCardPB>& troupe);

    // Whose heroes they are, if they are all one player's.
    virtual std::string opponentName() const { return {}; }

    // The opponents who come when the fight begins.
    void setOpponents(Opponents opponents);
    // More opponents, who come at once.
    void call(const Opponents& opponents);

private:
    Opponents _opponents; // in the order of their waves
    std::vector<std::shared_ptr<RoleSprite>> _figures;
};
