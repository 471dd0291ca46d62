/*
 * Shows the wave count and the rank as text, and leaves the fight either for good or for the
 * section that its stage belongs to.
 */
#include "game/hud/UIMoonBattleResult.hpp"

#include "engine/Button.hpp"
#include "engine/Label.hpp"
#include "game/battle/BattleScene.hpp"

UIMoonBattleResult::UIMoonBattleResult(BattleScene& fight, int waves, int rank)
    : Screen("MoonBattleResult.ExportJson")
{
    get<Label>("label_bo_num").setText(std::to_string(waves));
    get<Label>("label_rand_num").setText(std::to_string(rank));
    get<Button>("btn_back").onTap([&fight] { fight.leave(); });
    get<Button>("btn_again").onTap([&fight] {
        fight.leaveFor(fight.getStage().section().getID());
    });
}
