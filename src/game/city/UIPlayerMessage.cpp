/*
 * Fills the page about the player's main hero. Attributes and skills come from the player's data
 * and are set while the page is built. The equipment waits for an answer from the server, so its
 * cells are filled last. Nothing here follows later changes; the page has to be opened anew for
 * them.
 */
#include "game/city/UIPlayerMessage.hpp"

#include "engine/Button.hpp"
#include "engine/Label.hpp"
#include "game/App.hpp"
#include "game/Ways.hpp"
#include "game/bag/BagRequests.hpp"
#include "game/pieces/Attributes.hpp"
#include "game/pieces/Goods.hpp"
#include "game/pieces/HeroCard.hpp"
#include "game/pieces/HeroCell.hpp"
#include "game/pieces/NumberText.hpp"
#include "game/pieces/SkillCell.hpp"
#include "game/player/FightPower.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/SlaveManager.hpp"

#include <fmt/format.h>

#include <cmath>
#include <map>

// Looked up at each call, so the equipment that is drawn after the answer belongs to the main hero
// of that moment.
static const CardInfo& hero()
{
    return app.GameSession->getPlayerInfo().getMainCard();
}

UIPlayerMessage::UIPlayerMessage() : Screen("UIMainHeroMessage.ExportJson")
{
    get<Button>("back").onTap([this] { exit(); });
    get<Button>("close_all").onTap([this] { exit(); });
    get<Button>("btn_cdkey").onTap([this] { openWay(*this, doors::giftCode); });
    setHeroMes();
    setSkill();
    PublicApi::Send_Quest_eqpDetile(hero().card_type, {this, [this](bool) { setEquip(); }});
}

void UIPlayerMessage::setHeroMes()
{
    const std::string& description = hero().define.description;
    get<Label>("Label_player_id")
        .setText(fmt::format("玩家ID：{}", app.GameSession->getPlayerInfo().player_id));
    // Rounded down before the conversion, so 1234.9 is shown as 1234.
    get<Label>("player_power_num")
        .setText(addStringSpace(static_cast<std::int64_t>(std::floor(getfightPower(hero())))));
    // Only the part up to the first full-width comma is shown. Without one, find gives npos and
    // the whole description stays.
    get<Label>("player_mes").setText(description.substr(0, description.find("，")));
    auto& page = get<Widget>("Image_411");
    showHeroCard(page, hero());
    showAttributes(page, ownAttributes(hero()), wornAttributes(hero()));
}

void UIPlayerMessage::setSkill()
{
    const SkillSlots<SkillView>& skills = app.SlaveManager->getMSG(hero().card_type)->skill;
    auto& others = get<Widget>("pan_skill_2");
    showSkills(get<Widget>("pan_skill_1"), SkillKind::active, 1, 4, skills.active_skills);
    // Automatic and passive skills share one panel: the first begin at slot 1, the others at 3.
    showSkills(others, SkillKind::automatic, 1, 2, skills.auto_skills);
    showSkills(others, SkillKind::passive, 3, 2, skills.passive_skills);
}

void UIPlayerMessage::setEquip()
{
    namespace Type = Consts::EquipType;
    static const std::map<int, const char*> slots{
        {Type::Weapon, "str_Weapon"}, {Type::Clothes, "str_Cloth"},
        {Type::Shoes, "str_Shose"},   {Type::Belt, "str_Fclothes"},
        {Type::Ring, "str_Ring"},     {Type::Nicklace, "str_Necklace"}};
    for (const EquipInfo& piece : hero().getWornByType()) {
        const auto slot = slots.find(piece.type);
        // A kind of equipment without a cell on this page is passed over.
        if (slot == slots.end()) continue;
        auto& cell = get<Widget>(slot->second);
        showGoods(cell, Goods::equip(piece.equip_id));
        cell.get<Label>("cell_count").setText(fmt::format("Lv.{}", piece.level));
        auto& job = cell.get<Image>("Image_job");
        // A role type of 0 means there is no job to show, so the badge is hidden and its picture
        // left alone.
        job.setVisible(piece.getEquipRoleType() != 0);
        if (job.visible()) showJob(job, piece.getEquipRoleType());
    }
}
