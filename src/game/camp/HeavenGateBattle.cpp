/*
 * Fills the overlay of a camp battle when the fight is entered: the side the player takes, his
 * portrait, job, level, name and camp. All of it is read from the stage of the scene, which has to
 * be a CampStage. enter must come before countDown, because the side it stores is handed to the
 * count down.
 */
#include "game/camp/HeavenGateBattle.hpp"

#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/battle/BattleScene.hpp"
#include "game/camp/CampStage.hpp"
#include "game/pieces/Effect.hpp"
#include "game/pieces/HeroCell.hpp"
#include "game/player/GameData.hpp"
#include "game/player/Portraits.hpp"

HeavenGateBattle::HeavenGateBattle() : PvpHud("HeavenGateBattle.ExportJson") {}

void HeavenGateBattle::enter(BattleScene& fight)
{
    PvpHud::enter(fight);
    const auto& stage = dynamic_cast<CampStage&>(fight.getStage());
    defends_ = stage.defends();
    get("Image_section_background")
        .get<Label>("Label_text")
        .setText(defends_ ? "守住天门" : "攻打天门");
    const pb::HeavenGatePlayerPB& me = stage.player();
    auto& panel = get("Panel_player_info");
    // A card that the tables lack leaves portrait and job as the layout has them; level and name
    // are still written.
    if (const auto* const hero =
            app.GameData->cards.find(define::Card::id(me.star(), me.card_type()))) {
        panel.get<Image>("Image_portrait").setPicture(loop().pictures.file(roundIconOf(*hero)));
        showJob(panel.get<Image>("Image_type"), hero->role_type);
    }
    panel.get<Label>("BitmapLabel_num").setText(std::to_string(me.level()));
    panel.get<Label>("Label_text").setText(me.nickname());
    get("Image_camp_background")
        .get<Label>("Label_text")
        .setText(HeavenGateCommon::campName(me.camp()));
}

void HeavenGateBattle::countDown(Then<> then)
{
    app.Effect->stratCountina(*this, std::move(then), defends_);
}
