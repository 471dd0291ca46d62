/*
 * Keeps the panel of the endless challenge: the troupe's hit points, paid revival and the way to
 * the next great boss. Place 0 is the hero and 1 to 4 are the mercenaries, in the widgets' names
 * as in _waiting. The scene reports countdowns through showRevival() and waves through onWave(),
 * while update() reads the rest from the fight. A tap on someone who lies down leads through
 * offerRevival() and its box to revive(), which pauses the fight until the server has answered.
 */
#include "game/hud/TroupePanel.hpp"

#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "engine/ProgressBar.hpp"
#include "game/App.hpp"
#include "game/battle/BattleScene.hpp"
#include "game/campaign/CampaignRequests.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pieces/Looks.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/Portraits.hpp"
#include "game/scenes/networkconnections.hpp"
#include "rules/Moon.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <functional>

using namespace engine;

static constexpr int boxOrder = 100;
static constexpr int boxTag = 1001;

// The hero's widgets have plain names, those of the mercenaries their place behind it.
static std::string of(const char* widget, int place)
{
    // So "hero_hp" at place 0 stays as it is, and at place 2 becomes "hero_hp_2".
    return place ? fmt::format("{}_{}", widget, place) : widget;
}

static RoleSprite* memberOf(const BattleScene& fight, int place)
{
    // There may be no mercenary at a place, so callers have to check for null.
    return place ? fight.getServant(place) : fight.getHero();
}

TroupePanel::TroupePanel(Widget& hud, BattleScene& fight)
    : _hud(hud),
      _panel(hud.get<Widget>("img_bg")),
      _fight(fight)
{
    _panel.setVisible(true);
    showHero();
    showMercenaries();
    showBoss();
}

void TroupePanel::showHero()
{
    const PlayerInfo& player = app.GameSession->getPlayerInfo();
    _panel.get<Image>("img_hero_icon")
        .setPicture(loop().pictures.file(roundIconOf(*_fight.getHero()->getRoleData().row)));
    _panel.get<Label>("font_lv").setText(fmt::format("{}级", player.level));
    _panel.get<Label>("font_vip").setText(fmt::format("VIP{}", player.vip));
    _panel.get<Label>("Label_hero_name").setText(player.nickname);
    // The place only serves to check that the one who was tapped lies down; what is offered raises
    // everybody.
    _panel.get<Widget>("img_head_di").onTap([this] { offerRevival(0); });
}

void TroupePanel::showMercenaries()
{
    for (int place = 1; place < places; ++place) {
        auto& member = _panel.get<Widget>(of("img_hero_kuang", place));
        const RoleSprite* const role = _fight.getServant(place);
        // A place without a mercenary loses its whole frame, and the widgets in it are left alone.
        member.setVisible(role);
        if (!role) continue;
        const define::Card& row = *role->getRoleData().row;
        member.get<Image>(of("img_hero_icon", place))
            .setPicture(loop().pictures.file(thumbnailOf(row, 'm')));
        member.get<Label>(of("font_hero_lv", place))
            .setText(std::to_string(role->getRoleData().getLevel()));
        member.get<Label>(of("Label_hero_name", place)).setText(row.card_name);
        member.onTap([this, place] { offerRevival(place); });
    }
}

// --- Who lies down

void TroupePanel::update()
{
    for (int place = 0; place < places; ++place) {
        const RoleSprite* const role = memberOf(_fight, place);
        if (!role) continue;
        // Clears the countdown of whoever stands, however he got up. Doing so at each tick costs
        // little, as showRevival() returns early when nothing has changed.
        if (!role->isDead()) showRevival(place, 0);
        _panel.get<ProgressBar>(of("hero_hp", place))
            .setPercent(role->isDead() ? 0 : role->getCurrentHP(), role->getBaseHP());
    }
    // The offer to raise a fallen hero goes when all of them have stood up by themselves.
    if (std::ranges::none_of(_waiting, std::identity())) _hud.removeChild(boxTag);
    // Bosses lose hit points and die between waves, so this can't wait for onWave().
    showBoss();
}

void TroupePanel::showRevival(int place, int seconds)
{
    bool& waiting = _waiting[static_cast<std::size_t>(place)];
    const bool waits = seconds > 0;
    auto& time = _panel.get<Label>(of("Label_hero_time", place));
    // The text changes every second and is set before the early return; greying and visibility
    // below are touched only when someone falls or gets up.
    if (waits) time.setText(fmt::format("{}s", seconds));
    if (waiting == waits) return;
    waiting = waits;
    time.setVisible(waits);
    PublicApi::makeImageGray(_panel.get<Widget>(of("img_hero_icon", place)), waits);
}

void TroupePanel::offerRevival(int place)
{
    // Nothing is offered for someone who stands, while a request is on its way, or while the box
    // is already open.
    if (!_waiting[static_cast<std::size_t>(place)] || _asking || _hud.childByTag(boxTag)) return;
    // The price is fixed when the box opens and handed on, so what the player agrees to is what is
    // sent.
    const int cost = moon::revivalCash(revived_num);
    _hud.add(networkconnections::cost([this, cost] { revive(cost); },
                                      fmt::format("是否花费钻石x{}复活所有佣兵？", cost), cost),
             boxOrder, boxTag);
}

// The fight waits for the answer. Otherwise it might be lost before it comes, and the diamonds with
// it. An answer that gets lost takes the player to the log-in.
void TroupePanel::revive(int cost)
{
    if (app.GameSession->getPlayerInfo().cash < cost)
        return PublicApi::setErrorNoticeMessage("您的钻石数量不足");
    // Set before the request goes out: the box may be gone by then, and this alone keeps a second
    // offer from opening before the answer.
    _asking = true;
    _fight.pause(true);
    PublicApi::Send_HeavenEndlessRevive(revived_num, cost, {&_hud, [this](bool revived) {
                                                                _asking = false;
                                                                // The fight goes on after a refusal as well. The
                                                                // count rises only on success, so a failed attempt
                                                                // doesn't change the next price.
                                                                _fight.pause(false);
                                                                if (!revived) return;
                                                                ++revived_num;
                                                                _fight.getStage().reviveFallen();
                                                            }});
}

// --- The great boss of each night

void TroupePanel::onWave(int number)
{
    // Monsters of an earlier wave may be reported after those of a later one, and the count must
    // not go back.
    _wave = std::max(_wave, number);
}

// The one who is there, or how many waves are left until the next.
void TroupePanel::showBoss()
{
    const auto isBoss = [](int role) { return app.GameData->ifIsDaBoss(role); };
    const auto& waves = _fight.getStage().plan().waves;
    const auto wave = [&waves](int number) {
        // Waves are numbered from 1 but stored from 0, so the number must lie between 1 and count.
        return waves[static_cast<std::size_t>(number - 1)].monster_id;
    };
    const int count = static_cast<int>(waves.size());
    // Only the living count, so a fallen boss gives way to the next one at once. If several are
    // there, the last in the list is shown.
    const RoleSprite* here = nullptr;
    for (const RoleSprite* const role : _fight.roles())
        if (!role->isDead() && isBoss(role->getRoleData().getRoleID())) here = role;
    // The last boss wave up to the current one, or 0 if there was none. It is where the progress
    // bar starts.
    int before = _wave;
    while (before > 0 && !isBoss(wave(before))) --before;
    // Ends at count + 1 if no boss wave is left. It is greater than before in any case, so the
    // span between the two is at least 1.
    int next = _wave + 1;
    while (next <= count && !isBoss(wave(next))) ++next;

    _panel.get("boss").setVisible(here || next <= count);
    // Must return before the card is looked up, since wave(next) would read past the end of the
    // plan.
    if (!here && next > count) return;
    const define::Card& row = here ? *here->getRoleData().row : app.GameData->cards.get(wave(next));
    auto& portrait = _panel.get<Image>("img_hero_icon_0");
    portrait.setPicture(loop().pictures.file(roundIconOf(row)));
    portrait.setLook(here ? Look::plain : Look::grey);
    _panel.get<Label>("Label_hero_name_0").setText(row.card_name);
    // A boss who is yet to come gets a full bar, 1 of 1, under his grey portrait.
    _panel.get<ProgressBar>("hero_hp_0")
        .setPercent(here ? here->getCurrentHP() : 1, here ? here->getBaseHP() : 1);
    _panel.get("bar_boss").setVisible(!here);
    _panel.get("bo_bg").setVisible(!here);
    if (here) return;
    // With bosses in waves 5 and 10 and wave 7 under way, the bar stands at 2 of 5 and the text
    // reads "3/5": the bar counts waves that have come, the text those still to go.
    _panel.get<ProgressBar>("bar_boss").setPercent(_wave - before, next - before);
    _panel.get<Label>("bo_num").setText(fmt::format("{}/{}", next - _wave, next - before));
}
