/*
 * Fills the screen that follows a fight from two messages: the client's own report gives the
 * outcome, the opponent's name and what he was worth, while the server's reply gives the new rank.
 * Defeat and draw swap the pictures of the layout before the text is written. Confirming leaves
 * the fight.
 */
#include "game/tower/HeavenRushTowerBattleResult.hpp"

#include "HeavenRushTower.pb.h"
#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/battle/BattleScene.hpp"

HeavenRushTowerBattleResult::HeavenRushTowerBattleResult(
    BattleScene& fight, const pb::HeavenRushTowerEndFightRequest& report,
    const pb::HeavenRushTowerEndFightResponse& reply)
    : Screen("HeavenRushTowerBattleResult.ExportJson")
{
    const auto write = [this](const std::string& result, const std::string& score,
                              const std::string& honour) {
        get<Label>("result_text").setText(result);
        get<Label>("Label_score_num").setText(score);
        get<Label>("Label_honor_num").setText(honour);
    };
    // Both refer into the report, which has to last only until the constructor ends: the one
    // callback set here does not use them.
    const std::string& name = report.defender().nickname();
    const pb::HeavenRushTowerBattleInfoPB& worth = report.defender().battle_info();
    // A result outside these three leaves the texts as the layout has them; the rank and the
    // button are still set.
    switch (report.battle_result()) {
    case pb::HeavenRushTowerEndFightRequest::BATTLE_RESULT_TYPE_WIN:
        write("恭喜你，你把" + name + "击败了。", worth.win_score(), worth.get_honor());
        break;
    case pb::HeavenRushTowerEndFightRequest::BATTLE_RESULT_TYPE_LOSE:
        mourn("hrt_lottery_failure.png");
        write("很遗憾，你被" + name + "击败了。", worth.lose_score(), "0");
        break;
    case pb::HeavenRushTowerEndFightRequest::BATTLE_RESULT_TYPE_DRAW:
        mourn("hrt_draw.png");
        write("很遗憾，你和" + name + "打成平手。", "+0", "0");
        break;
    }
    get<Label>("rank_num").setText(std::to_string(reply.player_info().rank()));
    // The scene is held by reference, so it has to outlive this screen.
    get<Button>("Button_confirm").onTap([&fight] { fight.leave(); });
}

// The layout celebrates a victory.
void HeavenRushTowerBattleResult::mourn(const char* picture)
{
    get<Image>("Image_light").setPicture(loop().pictures.frame("hrt_lottery_guangxiao2.png"));
    get<Image>("Image_banner").setPicture(loop().pictures.frame("hrt_lottery_title_bg3.png"));
    get<Image>("Image_text").setPicture(loop().pictures.frame(picture));
}
