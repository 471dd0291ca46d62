/*
 * Puts the city together and keeps it in step with what happens elsewhere. The constructor lays
 * map, controls and cover over one another and gives the helpers for doors, header, gifts, quests
 * and tracker a reference to the city. onEnter() deals with an arrival: the way back from a fight,
 * a rise in level, the greeting after the log-in. show() refreshes what other screens may have
 * changed. enter() leads to those screens and notes in _askAgain the quests that they may advance,
 * which show() then asks for and forgets.
 */
#include "game/city/MainScene.hpp"

#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/IdleWatch.hpp"
#include "game/Ways.hpp"
#include "game/account/PlayerRequests.hpp"
#include "game/city/CityDoors.hpp"
#include "game/city/CityGifts.hpp"
#include "game/city/CityHeader.hpp"
#include "game/city/CityMap.hpp"
#include "game/city/CityQuests.hpp"
#include "game/city/CityWalk.hpp"
#include "game/city/NPC.hpp"
#include "game/city/QuestTracker.hpp"
#include "game/common/Find.hpp"
#include "game/common/PublicApi.hpp"
#include "game/guide/Guides.hpp"
#include "game/pieces/Effect.hpp"
#include "game/pieces/Gates.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/SlaveManager.hpp"
#include "game/quest/QuestManager.hpp"
#include "game/quest/QuestReports.hpp"
#include "game/quest/QuestRequests.hpp"
#include "game/quest/UIPostReward.hpp"
#include "game/quest/UIQuest.hpp"
#include "game/role/RoleSprite.hpp"
#include "game/shop/UIShopFastBuy.hpp"
#include "rules/Tasks.hpp"

#include <fmt/format.h>

#include <map>
#include <set>

// The controls lie above the map, and the cover above both.
static constexpr int uiOrder = 99;
static constexpr int coverOrder = 1000;

// The hero, the two figures that other players walk about as, and those who live here.
static std::set<std::string> figures()
{
    // A set, because the hero may look like one of the walking figures and several people may
    // share a model; each model is then loaded once.
    std::set<std::string> models{"hero_" + app.SlaveManager->getHeroModelID()};
    for (const int role : {10001, 10004})
        models.insert(fmt::format("hero_{:03}", app.GameData->cards.get(role).model_icon.value()));
    for (const auto& [id, person] : app.GameData->getSceneNPCDefine().get("changan"))
        models.insert(person.model);
    return models;
}

ResourceTable MainScene::getResources()
{
    ResourceTable table;
    table.image = {"scene/main/china/chinaScene.jpg"};
    for (const std::string& model : figures()) {
        const std::string file = figureFile(model);
        // Cuts off what follows the last dot, so "a/b.json" leaves "a/b", from which the names of
        // the picture and its list are made.
        const std::string base = file.substr(0, file.rfind('.'));
        table.armature.push_back({base + "_main1.png", base + "_main1.plist", file});
    }
    // The city can't do without these: what is refused is asked for again.
    const auto agreedOnly = [](auto done) {
        // Passes a yes on and swallows a no, so a refused request never counts as done and that
        // part of the loading stays open.
        return engine::Then<bool>{forever, [done](bool agreed) {
                                      if (agreed) done();
                                  }};
    };
    table.api = {
        [agreedOnly](auto done) { PublicApi::Send_Player_Info_Player(agreedOnly(done)); },
        [agreedOnly](auto done) { PublicApi::Send_Player_Info_Bag(agreedOnly(done)); },
        [agreedOnly](auto done) { PublicApi::Send_Player_Info_Chapter(agreedOnly(done)); },
        [agreedOnly](auto done) {
            PublicApi::Send_Quest_List(pb::DefineQuestItem::TYPE_THROWAWAY, agreedOnly(done));
        },
    };
    return table;
}

// The records that the city is built from.
static std::shared_ptr<CityMap> makeMap()
{
    // Both calls have to come before the map is made, because it is built from what they set.
    app.GameSession->getQuest().setSceneID("changan");
    app.SlaveManager->setSlave();
    return make<CityMap>();
}

// The helpers are given the map and the controls, so those two have to be declared before them in
// the class: members are made in the order of declaration, whatever the order here.
MainScene::MainScene()
    : _scene_layer(add(makeMap())),
      _ui_layer(add(make<Screen>("MainSceneUILayer.ExportJson"), uiOrder)),
      _cover(add(make<Widget>(), coverOrder)),
      _doors(std::make_unique<CityDoors>(*this, _scene_layer, _ui_layer)),
      _header(std::make_unique<CityHeader>(*this, _ui_layer)),
      _gifts(std::make_unique<CityGifts>(*this, _ui_layer)),
      _quests(std::make_unique<CityQuests>(*this, _ui_layer)),
      _tracker(std::make_unique<QuestTracker>(*this, _ui_layer))
{
    setSize(design);
    _cover.setSize(design);
    _cover.setTouchEnabled(true);
    setBusy(false);
    setup_touch_handler();
    __setup_buttons();
}

// Defined here, where the headers of all the helpers are included, because a unique_ptr can only
// destroy a complete type.
MainScene::~MainScene() = default;

MainScene* MainScene::running()
{
    // Gives null when there is no scene, when the scene is of another kind, or when its layer
    // isn't the city. Callers have to test for it.
    const auto* const scene = dynamic_cast<GameScene*>(loop().scenes.current());
    return scene ? dynamic_cast<MainScene*>(scene->gameLayer) : nullptr;
}

bool MainScene::isTalking() const
{
    return _quests->panel().visible();
}

void MainScene::show()
{
    Screen::show();
    updateNowGuideByLayer(*this);
    _header->updateHeroData();
    _scene_layer.updateMainPet();
    _gifts->updateLBType();
    _doors->updateMarks();
    askForBounties();
    _tracker->reFreshQuestState();
    // Whoever has opened the newcomer's present is shown where the story goes on.
    if (_gifts->hasOpenedNewcomers()) _tracker->questGuide();
    // The set is emptied before the first request goes out, so a quest is asked for once for each
    // visit, and one noted meanwhile is kept for the next time.
    for (const int quest : std::exchange(_askAgain, {})) sendQuestDetail(quest);
    updateMainHeroLevelUp();
}

// What was done elsewhere may have finished one.
void MainScene::askForBounties()
{
    if (gates::bounties.isOpen())
        UIPostReward::sendQuestList({}); // which the mark on the board's sign goes by
}

void MainScene::__setup_buttons()
{
    // Static, because each tap handler keeps a reference to its row long after this method has
    // returned.
    static constexpr struct
    {
        const char* button;
        Door screen;
        const Gate* gate;
        const char* feature = "";
    } rows[]{{"btn_stage", doors::map, &gates::stages},
             {"btn_shoucong", doors::shop, &gates::shop, "Shop"},
             {"btn_goddess", doors::goddesses, nullptr, "Goddess"},
             {"button_bag", doors::bag, nullptr}};
    for (const auto& row : rows)
        _ui_layer.get<Widget>(row.button).onTap([this, &row] {
            unVisibleBtn(row.feature);
            // A row without a gate is always open. The fans are folded before the gate is asked,
            // so that happens even when the player is turned away.
            if (row.gate && !row.gate->passes()) return;
            enter(row.screen);
        });
}

// Some quests are done on other screens: those are asked for anew when the player is back. That he
// has visited a screen is something that the server can't see.
void MainScene::enter(Door door, const Errand& errand)
{
    struct Hook
    {
        Door screen;
        int task;
        int target = 0;
    };
    // A screen can have several hooks: going to the skills notes running quests with any of its
    // three tasks. A target narrows a hook to one task, so a visit to the bounties counts for 119
    // only; 0 lets every id through.
    static constexpr Hook hooks[]{
        {doors::pets, task::callPet},    {doors::skills, task::learn},
        {doors::skills, task::train},    {doors::skills, task::trainAny},
        {doors::stars, task::raiseStar}, {doors::stars, task::recruit},
        {doors::stars, task::drink},     {doors::bounties, task::visit, 119},
        {doors::vip, task::visit, 112},
    };
    const QuestManager& quests = app.GameSession->getQuest();
    for (const auto& running : quests.getRunningQuestTask())
        for (const Hook& hook : hooks) {
            if (hook.screen != door || hook.task != running.task) continue;
            if (hook.target && hook.target != running.id) continue;
            _askAgain.insert(running.quest);
            const bool story = running.quest == quests.getCurrentMainQuestID();
            // Only a visit is reported from here, and only for the current story quest while it is
            // in process. Other quests that match are merely asked for again later.
            if (hook.task == task::visit && story &&
                quests.getQuestState(running.quest) == QuestState::INPROCESS)
                sendTaskDo(running.quest, running.task, 1);
        }
    if (door == doors::map)
        checkEnterPVE(errand);
    else
        openWay(*this, door, errand);
}

void MainScene::buy(int type, int guided)
{
    addFastBuy(*this, {.type = type,
                       .use = useEnergy,
                       .closed = [this] { _tracker->reFreshQuestState(); },
                       .guideGoods = guided});
}

// Clouds draw over the city while the map is put there.
void MainScene::checkEnterPVE(const Errand& errand)
{
    app.Effect->addBattleSceneEffect({this, [this, errand] {
                                          // The map is opened before the clouds are taken away, so
                                          // the bare city doesn't show in between. The errand is
                                          // captured by value because this runs after the caller
                                          // has returned.
                                          openWay(*this, doors::map, errand);
                                          app.Effect->removeBattleSceneEffect();
                                      }});
}

void MainScene::unVisibleBtn(std::string_view entered)
{
    _doors->unVisibleBtn(entered);
}

void MainScene::updateMainHeroLevelUp()
{
    PlayerInfo& player = app.GameSession->getPlayerInfo();
    // now_level is the level that was last taken note of. If it is 11 and the player has 12, the
    // effect plays and 12 is stored, so the next call returns early. On the first call it is
    // empty, and the present level is stored without any effect.
    const int before = player.now_level.value_or(player.level);
    player.now_level = player.level;
    if (before >= player.level) return;
    app.Effect->addHeroLevelUp(*_scene_layer.getHero(), player.level);
    constexpr int levelReached = 1002;
    player.setPlayerExtDataRilv(levelReached);
}

// --- Arriving

void MainScene::onEnter()
{
    Screen::onEnter();
    app.IdleWatch->setEndTouchTime();
    checkEnterMainSceneType();
    askForBounties();
    // Under the screen that a fight leads back to, nobody would see it.
    if (app.GameSession->getEnterMainScentype() == Consts::BackToMainScene::Back)
        updateMainHeroLevelUp();
    // The flag is raised as it is read, so coming back to the city later doesn't greet the player
    // again.
    if (!std::exchange(app.haveAroto, true)) afterFrames(1, [this] { greet(); });
}

// Back to where the player came from before a fight, or on to what its end offered him.
void MainScene::checkEnterMainSceneType()
{
    using namespace Consts::BackToMainScene;
    static const std::map<Value, Door> screens{
        {WorldBoss, doors::worldBoss},       {PVP, doors::arena},
        {EQUIPSTRENGTHEN, doors::equipment}, {SKILLSTRENGTHEN, doors::skills},
        {HEROSTRENGTHEN, doors::stars},      {PETSTRENGTHEN, doors::pets},
        {HeavenGate, doors::camp},
    };
    // Going back plainly has no entry and ends here, as do the two marks that lead to the map,
    // which CityScene handles itself. The pointer stays good for the delayed call because the
    // table is static.
    const auto* const screen = findIn(screens, app.GameSession->getEnterMainScentype());
    if (!screen) return;
    constexpr double untilTheCityIsSeen = 0.2;
    // Busy for the 0.2 seconds until the screen opens, and free again just before enter() is
    // called.
    setBusy(true);
    run(sequence(delay(untilTheCityIsSeen), call([this, screen] {
                     setBusy(false);
                     enter(*screen);
                 })));
}

// After the log-in the player sees first what there is to be had, unless he is new.
void MainScene::greet()
{
    // The tutorial gets its chance first, and the question after it decides whether the rest is
    // shown: a new player isn't led to the activities.
    beginTutorial();
    if (isDoNowHand()) return;
    fmt::print("当前账号不需要新手\n");
    _gifts->updateLBType();
    _doors->setBtnHX();
    enter(doors::activities);
}

// --- Walking

void MainScene::setup_touch_handler()
{
    // During the tutorial the ground claims no touch, so the player can't walk off by tapping it.
    listen({.began = [](const Touch&) { return isDoNowHand() ? Claim::no : Claim::swallow; },
            .ended = [this](const Touch& touch) { tapGround(touch.at); }});
    for (NPC* const npc : _scene_layer.npcs()) {
        npc->setTouchEnabled(true);
        npc->onTap([this, npc] {
            if (isDoNowHand()) return;
            unVisibleBtn();
            // The listener below has cleared the focus when the finger came down; the tap comes
            // after that and sets it to the one who was touched.
            _scene_layer.setFocus(npc);
            _quests->_AddNpcCallBack(*npc);
        });
    }
    // Whatever is touched next, the player turns away from whom he talked or went to.
    constexpr int first = -128;
    loop().touches.listenFirst(this, first, {.began = [this](const Touch&) {
                                   // Applies only while the city itself is shown, so touches on a
                                   // screen above it don't break off a walk or a talk, and neither
                                   // do those of the tutorial.
                                   if (shown() && !isDoNowHand()) {
                                       _scene_layer.setFocus(nullptr);
                                       _quests->stop();
                                   }
                                   // Claims nothing, so that the same touch still reaches the
                                   // button, person or ground it was meant for.
                                   return Claim::no;
                               }});
}

void MainScene::tapGround(Vec2 screen)
{
    // The destination and the mark of the tap are both points on the map, so the touch is
    // converted from the screen's coordinates first.
    const Vec2 place = _scene_layer.fromScreen(screen);
    _scene_layer.setDestination(place);
    _scene_layer.showTap(place);
    unVisibleBtn();
}
