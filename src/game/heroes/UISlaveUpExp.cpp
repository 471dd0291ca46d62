/*
 * Lets the player choose a potion and a number, and feeds them to one hero. Choosing a potion sets
 * item_id_ and resets the range of the number chooser, whose changes switch the use button on and
 * off. The opener hears of it through used_ only after the server has agreed.
 */
#include "game/heroes/UISlaveUpExp.hpp"

#include "engine/Button.hpp"
#include "game/App.hpp"
#include "game/bag/BagRequests.hpp"
#include "game/pieces/Goods.hpp"
#include "game/pieces/Looks.hpp"
#include "game/pieces/TurnedCard.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"

#include <fmt/format.h>

static constexpr int potions[]{10001, 10002, 10003};

// Those that the main hero can drink: at its last level there is nothing to gain from more. Others
// end at its own level, and there the server says no.
static int mostPotions(const CardInfo& hero, int potion)
{
    const int held = app.player().itemNum(potion);
    if (!hero.isMain()) return held;
    const int each = app.GameData->items.get(potion).use_setting.at(0).effect_value;
    // Looks for the smallest number that reaches the last level. If a hero lacks 250 experience
    // and a potion gives 100, then 0, 1 and 2 fall short and 3 is returned. A hero already at the
    // last level gets 0, and if no smaller number is enough, all that are held may be used.
    for (int num = 0; num < held; ++num) {
        const auto growth =
            app.player().addCardLevelForExp(hero.getID(), hero.exp + num * each, hero.level);
        if (hero.level + growth.levels >= Consts::MaxLevel) return num;
    }
    return held;
}

UISlaveUpExp::UISlaveUpExp(int card_type, Then<> used)
    : Screen("UISlaveUpExp.ExportJson"),
      card_type_(card_type),
      used_(std::move(used)),
      item_num_(get<Widget>("potion_count"))
{
    get<Widget>("UISlaveUpExp").onTap([this] { exit(); });
    get<Button>("close").onTap([this] { exit(); });
    get<Button>("Button_58").onTap([this] { use(); });
    item_num_.onChange(
        [this](int number) { PublicApi::setButtonState(get<Button>("Button_58"), number > 0); });
    for (const int potion : potions) addCard(potion);
    // Chooses a potion from the start, so item_id_ names a real one before the button can be used.
    choose(potions[0]);
}

Widget& UISlaveUpExp::card(int potion) const
{
    return get<Widget>(fmt::format("potion_{}", potion));
}

void UISlaveUpExp::addCard(int potion)
{
    Widget& card = this->card(potion);
    const Goods goods = Goods::item(potion);
    showGoods(card.get<Widget>("image_item"), goods);
    card.get<Label>("Label_16").setText(goods.name);
    card.get<Label>("label_item").setText(fmt::format("拥有 {}", app.player().itemNum(potion)));
    card.get<Label>("label_detail").setText(goods.description);
    card.get<Widget>("button_des").onTap([&card] { turnCard(card, true); });
    card.onTap([this, &card, potion] {
        // A tap on a card that shows its back only turns it round again. It doesn't change the
        // choice.
        if (card.get("back").visible())
            turnCard(card, false);
        else
            choose(potion);
    });
}

void UISlaveUpExp::choose(int potion)
{
    item_id_ = potion;
    for (const int one : potions) card(one).get("image_select").setVisible(one == potion);
    item_num_.setRange(0, mostPotions(*app.player().cardOf(card_type_), potion));
    item_num_.set(0);
    // Set here as well, so that the button is off at number 0 even if setting the same number
    // again reports no change.
    PublicApi::setButtonState(get<Button>("Button_58"), false);
}

// What was refused can be asked for again with fewer.
void UISlaveUpExp::use()
{
    PublicApi::useExperience(item_id_, item_num_.number(), card_type_, {this, [this](bool yes) {
                                                                            if (!yes) return;
                                                                            // The opener is told before exit(), while this
                                                                            // screen and its used_ are still there.
                                                                            used_();
                                                                            exit();
                                                                        }});
}
