/*
 * Plays the game's short animations: the level-up burst, clouds that close over the screen, the
 * combo counter, battle announcements, boss banners and the glow of the log-in page. Announcements
 * and banners go through playOnce, which adds an armature, removes it after its first round and
 * then calls back. The clouds take two calls, addBattleSceneEffect to close them and
 * removeBattleSceneEffect to open them, and both find them by tag in the scene that is current at
 * the time. The combo counter replaces itself number by number until it reaches its target.
 */
#include "game/pieces/Effect.hpp"

#include "engine/Armature.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "engine/Sprite.hpp"
#include "game/App.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/Portraits.hpp"
#include "game/scenes/GameScene.hpp"

#include <fmt/format.h>

#include <algorithm>

using namespace engine;

static constexpr Vec2 middle{design.width / 2, design.height / 2};

// The tags are how a later call finds the clouds again, as no pointer to them is kept.
static constexpr int cloudTags[]{5555, 5556};
static constexpr const char* leaving = "leaving"; // their name, once they do
// One above the loading display, so the clouds cover that as well.
static constexpr int cloudOrder = GameScene::loadingOrder + 1;
static constexpr float cloudWidth = 1600;
static constexpr double cloudSeconds = 0.2;

static constexpr int comboTag = 10001;
static constexpr int comboOrder = 1000;
static constexpr int highestCombo = 999;

// An effect's files all begin like this, and its armature is named like the last part of it.
static std::shared_ptr<Armature> load(const std::string& files)
{
    loop().armatures.load(files + ".ExportJson");
    // The armature is named after the last slash: effect/combo/combo gives combo. Its file must be
    // loaded before it is made.
    return make<Armature>(files.substr(files.rfind('/') + 1));
}

static void unload(const std::string& files)
{
    // Undoes load for this effect: first the armature's definition, then its sheet and texture,
    // whose names end in 0.
    loop().armatures.forget(files + ".ExportJson");
    app.Effect->removeResoure(files + "0.plist", files + "0.png");
}

// Its first round is over.
static void atEnd(Armature& armature, std::function<void()> then)
{
    armature.onMovement([then = std::move(then)](MovementEvent event, const std::string&) {
        // Every event but the start counts as the end, so a movement that repeats would report
        // each round.
        if (event != MovementEvent::start) then();
    });
}

// Plays once and is gone. What is seen once in a while gives its pictures back.
enum class Memory
{
    keep,
    giveBack
};
static Armature& playOnce(const std::string& files, const char* movement, Node& parent, Vec2 place,
                          int order, Then<> then, Memory memory = Memory::keep)
{
    auto& armature = parent.add(load(files), order);
    armature.setPosition(place);
    // Set before play, so that no event is missed. The armature goes before its pictures are given
    // back, and the callback comes last, when the effect has left the parent.
    atEnd(armature, [&armature, files, then, memory] {
        armature.remove();
        if (memory == Memory::giveBack) unload(files);
        then();
    });
    armature.play(movement);
    return armature;
}

// --- The city

void Effect::addHeroLevelUp(Node& hero, int level)
{
    constexpr int count = 17;
    constexpr double secondsEach = 0.08;
    loop().pictures.loadSheet("effect/level_up/mainRoleLeveUp.plist");
    std::vector<Picture> pictures;
    for (int i = 0; i < count; ++i)
        pictures.push_back(loop().pictures.frame(fmt::format("level_up_{}.png", i)));
    auto& burst = hero.add(make<Sprite>(pictures.front()), 100);
    burst.setPosition(0, hero.area().height / 2 + 30);
    burst.setScale(1.5f);
    // 17 pictures of 0.08 seconds each last 1.36 seconds; then the burst removes itself.
    burst.run(sequence(showPictures(secondsEach, std::move(pictures)), removeSelf()));
    TextStyle style = loop().layouts.style("gold");
    style.size = 44;
    auto& words = hero.add(make<Label>(fmt::format("升到{}级", level), style), 101);
    words.setPosition(burst.position() + Vec2{0, 110});
    // The words rise for 1 second, stand for 1.5 and fade for 0.5, so they outlast the burst.
    words.run(sequence(moveBy(1, {0, 50}), delay(1.5), fadeOut(0.5), removeSelf()));
    loop().sound.playEffect("audio/hero_level_up.mp3");
}

// Where a cloud waits beside the screen, and where it covers its half of it.
struct Cloud
{
    const char* picture;
    Vec2 anchor;
    Vec2 away;
    Vec2 here;
};
// The first cloud comes from the right and the second from the left, each over 1334 units. Scaled
// to a width of 1600, they end up spanning x from -141 to 1459 and from -125 to 1475.
static constexpr Cloud clouds[]{
    {"ui/stage/battle_yun_1.png", {1, 0}, {2793, 0}, {1459, 0}},
    {"ui/stage/battle_yun_2.png", {0, 1}, {-1459, 750}, {-125, 750}},
};

void Effect::addBattleSceneEffect(Then then)
{
    Scene& scene = *loop().scenes.current();
    // Clouds that are there already aren't doubled. The callback still waits as long as closing
    // takes.
    if (scene.childByTag(cloudTags[0]) || scene.childByTag(cloudTags[1])) {
        scene.after(cloudSeconds, [then] { then(); });
        return;
    }
    if (auto* const game = dynamic_cast<GameScene*>(&scene)) game->showLoadingStatus();
    for (int i = 0; i < 2; ++i) {
        auto& cloud = scene.add(make<Sprite>(loop().pictures.file(clouds[i].picture)), cloudOrder,
                                cloudTags[i]);
        cloud.setScale(cloudWidth / cloud.size().width);
        cloud.setAnchor(clouds[i].anchor);
        cloud.setPosition(clouds[i].away);
        cloud.run(moveTo(cloudSeconds, clouds[i].here));
    }
    // Runs beside the cloud's own move and lasts just as long, so the callback comes when the
    // screen is covered.
    scene.childByTag(cloudTags[0])->run(sequence(delay(cloudSeconds), call([then] { then(); })));
}

void Effect::removeBattleSceneEffect(Then then)
{
    constexpr double lookAround = 0.5;
    Scene& scene = *loop().scenes.current();
    Node* const both[]{scene.childByTag(cloudTags[0]), scene.childByTag(cloudTags[1])};
    // Both clouds must be in the current scene; otherwise nothing is opened and the callback isn't
    // called.
    if (!both[0] || !both[1]) return;
    if (both[0]->name() == leaving) {
        // The clouds are closing for somebody else already: this call goes on after them.
        scene.after(lookAround + cloudSeconds, [then] { then(); });
        return;
    }
    for (int i = 0; i < 2; ++i)
        both[i]->run(sequence(delay(lookAround), moveTo(cloudSeconds, clouds[i].away)));
    // Only the first cloud carries the mark, and only the first is checked for it above.
    both[0]->setName(leaving);
    const auto clear = [&scene, then] {
        for (const int tag : cloudTags) scene.removeChild(tag);
        if (auto* const game = dynamic_cast<GameScene*>(&scene)) game->hideLoadingStatus();
        then();
    };
    // The clouds wait 0.5 seconds and take 0.2 to part. After these 0.7 seconds they are removed,
    // the loading display is hidden and the callback runs.
    both[0]->run(sequence(delay(lookAround + cloudSeconds), call(clear)));
}

// --- Battles

void Effect::comboNumber(int count, int target, Node& parent, float speed)
{
    parent.removeChild(comboTag);
    // A single hit is no combo.
    if (target < 2) return;
    // The upper limit keeps the number to three digits, as many as there are movements below.
    count = std::clamp(count, 2, highestCombo);
    auto& combo = parent.add(load("effect/combo/combo"), comboOrder, comboTag);
    combo.setPosition(1084, 400);
    const std::string digits = std::to_string(count);
    // The first digit goes to bone 1. For 37 that is common_003.png, with common_007.png in bone
    // 2, and the movement for two digits is animation_shi.
    for (std::size_t i = 0; i < digits.size(); ++i)
        combo.bone(std::to_string(i + 1))
            .show(loop().pictures.frame(fmt::format("common_00{}.png", digits[i])));
    combo.setSpeed(speed);
    atEnd(combo, [this, count, target, &parent, speed] {
        if (count < std::min(target, highestCombo)) comboNumber(count + 1, target, parent, speed);
    });
    static constexpr const char* movements[]{"animation_ge", "animation_shi", "animation_bai"};
    combo.play(movements[digits.size() - 1]);
}

std::shared_ptr<Armature> Effect::getMoHuaAni()
{
    // It plays already but has no parent; the caller has to add it to a node.
    auto glow = load("effect/mohua2/mohua2");
    glow->play("Animation1");
    return glow;
}

void Effect::bossShowAnimation(std::optional<int> boss, Node& parent, Then then)
{
    // A boss for which ifIsxBoss is true gets no animation, and the callback runs at once.
    if (boss && app.GameData->ifIsxBoss(*boss)) {
        fmt::print("不属于大BOSS\n");
        return then();
    }
    auto& duel = playOnce("effect/PVEBossShow/PVEBossShow", "BossShow", parent, {0, -200}, 1001,
                          std::move(then), Memory::giveBack);
    const auto show = [&duel](const char* bone, int role) {
        duel.bone(bone).show(loop().pictures.file(getHeroIconPath(role, heroIconType::half)));
    };
    const int hero = app.GameSession->getPlayerInfo().getMainCard().card_type;
    // Without a main card, or without a boss, the bone keeps the picture that the armature brings
    // along.
    if (hero != 0) show("Hero", define::Card::id(1, hero));
    if (boss) show("Monster", *boss);
}

void Effect::stratCountina(Node& parent, Then then, bool defends)
{
    playOnce("effect/start/battleStart", defends ? "defend" : "battleStart", parent,
             {717, middle.y + 15}, 0, std::move(then), Memory::giveBack);
}

// In the middle of what can be seen of the battlefield.
static void flash(const std::string& files, const char* movement, Node& battle, Then<> then)
{
    // The middle of the screen is converted into the battlefield's own coordinates, so the effect
    // appears there even when the battlefield has been moved.
    playOnce(files, movement, battle, battle.fromScreen(middle), 9999, std::move(then),
             Memory::giveBack);
}

void Effect::setXuanYunEffect(Node& battle, Then then)
{
    flash("effect/quantizhiyun/quantizhiyun", "quantizhiyun", battle, std::move(then));
}
void Effect::setJieXuanYunEffect(Node& battle, Then then)
{
    flash("effect/quantijieyun/quantijieyun", "quantijieyun", battle, std::move(then));
}

// --- Banners of the world boss

static void banner(const char* movement, Node& parent, int order, Then<> then = {})
{
    // All banners are movements of one armature, whose pictures are kept in memory after the end.
    playOnce("effect/KillBossAnimation/KillBossAnimation", movement, parent, middle, order,
             std::move(then));
}

void Effect::palyBossFinded_animation(Node& parent)
{
    banner("findBOSS", parent, 2);
}

void Effect::palyBosskilled_animation(Node& parent)
{
    banner("killBOSS", parent, 2);
    loop().sound.playMusic("audio/battle_worldboss_shengli.mp3", true);
}

void Effect::otherPalyBoss_animation(Node& parent, Then then)
{
    banner("otherFindBOSS", parent, 100, std::move(then));
}
void Effect::playWorldBossTimeOutAnimation(Node& parent, Then then)
{
    banner("timeOut", parent, 0, std::move(then));
}
void Effect::playWorldBossRunAwayAnimation(Node& parent, Then then)
{
    banner("runAway", parent, 0, std::move(then));
}

// --- Log-in

void Effect::setLoginEffect(Node& parent)
{
    // Not played through playOnce, so it stays until the parent goes or somebody removes it.
    auto& cover = parent.add(load("effect/fengmian/fengmian"));
    cover.setPosition(middle);
    cover.play("fengmian");
}

void Effect::setLoginStartBtnEffect(Node& button)
{
    auto& glow = button.add(load("effect/ui_login_start/ui_login_start"), -1); // behind it
    glow.setPosition(-7, -50);
    // Width and height are scaled separately: a button 170 wide and 120 high halves the glow's
    // width and keeps its height.
    glow.setScale(button.size().width / 340, button.size().height / 120); // made for the largest
    glow.play("ui_login_start");
}

void Effect::removeResoure(const std::string& sheet, const std::string& texture)
{
    fmt::print("********removeResoure*************\n");
    // The sheet's frames are forgotten first, then the texture they were cut from.
    loop().pictures.forgetSheet(sheet);
    loop().pictures.forget(texture);
}
