#pragma once

#include "game/Ways.hpp"
#include "game/scenes/LoadResourceScene.hpp"
#include "game/scenes/Screen.hpp"

#include <memory>
#include <set>

class CityDoors;
class CityGifts;
class CityHeader;
class CityMap;
class CityQuests;
class QuestTracker;

// The city, where the player's hero arrives after the log-in and after every fight. A screen like
// any other, but one that is never closed.
class MainScene : public Screen
{
public:
    // What has to be loaded, and asked of the server, before the city can be shown.
    static ResourceTable getResources();

    MainScene();
    ~MainScene() override;
    // The one on the running scene, or nothing: in a fight, say.
    static MainScene* running();

    void show() override;
    void exit() override {}
    Ground ground() const override { return Ground::city; }
    bool isTalking() const override;

    CityMap& map() const { return _scene_layer; }
    CityDoors& doors() const { return *_doors; }
    CityGifts& gifts() const { return *_gifts; }
    CityQuests& quests() const { return *_quests; }
    QuestTracker& tracker() const { return *_tracker; }

    // Opens a screen over the city, see Ways.hpp.
    void enter(Door door, const Errand& errand = {});
    // The strip where goods are sold. A quest may have asked for no more than to see it.
    void buy(int type, int guided = 0);
    void unVisibleBtn(std::string_view entered = {}); // folds the fans, see CityDoors
    // Takes no press until whatever was pressed is there.
    void setBusy(bool busy) { _cover.setVisible(busy); }
    // A new level is celebrated, once.
    void updateMainHeroLevelUp();

private:
    void onEnter() override;
    void checkEnterMainSceneType();
    void greet();
    void askForBounties();
    void checkEnterPVE(const Errand& errand);
    void __setup_buttons();

    void setup_touch_handler();
    void tapGround(Vec2 screen);

    CityMap& _scene_layer;
    Screen& _ui_layer;
    Widget& _cover;
    std::unique_ptr<CityDoors> _doors;
    std::unique_ptr<CityHeader> _header;
    std::unique_ptr<CityGifts> _gifts;
    std::unique_ptr<CityQuests> _quests;
    std::unique_ptr<QuestTracker> _tracker;
    std::set<int> _askAgain; // quests that may have come on meanwhile
};
