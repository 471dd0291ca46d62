#pragma once

#include "game/battle/BattleHud.hpp"
#include "game/battle/Camera.hpp"
#include "game/battle/PetSkill.hpp"
#include "game/battle/Stage.hpp"
#include "game/role/GameLayer.hpp"
#include "game/role/TargetMarker.hpp"
#include "game/role/WalkMap.hpp"
#include "game/scenes/GameScene.hpp"

#include <array>
#include <memory>
#include <optional>
#include <vector>

// A running fight. Its tick drives all there is in it, in a fixed order, and adds up the fight's
// own time, on which everything is measured that lasts. A pause is: no tick.
class BattleScene : public GameScene, public GameLayer
{
public:
    explicit BattleScene(std::shared_ptr<Stage> stage,
                         std::shared_ptr<BattleHud> hud = engine::make<BattleHud>());
    ~BattleScene() override;

    Stage& getStage() const { return *_stage; }
    BattleHud& hud() const { return *_hud; }

    // Tells the story so far, counts down, calls the heroes and lets the waves come.
    void start();
    // Each hero comes in a beam of light. The waves begin when it has gone.
    void startFightMove();
    // `then` is called at once if nobody has anything to say.
    void speak(const define::Dialog& lines, engine::Then<> then);
    void pause(bool paused);
    bool paused() const { return _paused; }
    // Returns whether the player's pet comes and strikes. Meanwhile the fight stands still.
    bool petSkill() { return _petSkill.cast(); }
    // Leads the view to who stands at a point of the map, in a pause as well.
    void setViewMove(double seconds, engine::Vec2 point, engine::Then<> then);
    // How it ended, once it has.
    const std::optional<Outcome>& outcome() const { return _outcome; }

    // Takes the player to the city, whether or not the fight is over. There, what he came from is
    // opened again, unless something else is named.
    void leave(std::optional<Consts::BackToMainScene::Value> opens = {});
    // The same, once the player has read why the server refused the report.
    void leaveWhenRead();
    // There, this stage is opened: the next one, or the same once more.
    void leaveFor(int section);
    void leftAlone() override;

    // --- Who takes part
    void join(std::shared_ptr<RoleSprite> role);
    void setHero(std::shared_ptr<RoleSprite> hero);
    void setServant(int place, std::shared_ptr<RoleSprite> servant); // 1 to 4
    // A monster of a wave comes onto the field.
    RoleSprite& spawn(const Wave& wave, RoleSprite::WavePlace place);
    // The hero or a mercenary who has fallen comes back to where he lay.
    void revive(RoleSprite& fallen);

    // --- What figures ask and tell
    WalkMap& getTileMap() override { return _map; }
    engine::Node& field() override { return _field; }
    double time() const override { return _time; }
    const std::vector<RoleSprite*>& roles() const override { return _roles; }
    RoleSprite* getHero() const override { return _hero.get(); }
    RoleSprite* getServant(int place) const override;
    RoleSprite* getHeroEntry() const override { return _stage->heroEntry().sprite().get(); }
    RoleSprite* getMonsterEntry() const override { return _stage->monsterEntry().sprite().get(); }
    engine::Vec2 getDefaultPostionForSlave(const RoleSprite& slave) const override;
    bool areEnemies(const RoleSprite& one, const RoleSprite& other) const override
    {
        return _stage->areEnemies(one, other);
    }
    bool isFight() const override { return true; }
    bool getFightState() const override { return _stage->hasBegun(); }
    engine::Vec2 laneGoal() const override
    {
        return _stage->laneGoal().value_or(
            engine::Vec2{_map.size().width / 2, getHeroEntry()->y()});
    }
    bool monstersHunt() const override { return _stage->monstersHunt(); }
    bool takesTaps() const override { return goesOn() && _stage->takesTaps(); }
    bool knocksAbout() const override { return _stage->knocksAbout(); }
    bool is_finish() const override { return _outcome.has_value(); }
    bool hitBuilding(RoleSprite& building, RoleSprite& attacker, int damage) override
    {
        return _stage->hitBuilding(building, attacker, damage);
    }
    void enterEntry(RoleSprite& monster) override;
    void nearEntry(RoleSprite&) override { _hud->onNearEntry(); }
    void onDamage(RoleSprite& target, RoleSprite* attacker, int amount) override;
    void onDied(RoleSprite& role) override { _died.push_back(&role); }
    void onDeathPlayed(RoleSprite& role) override { _buried.push_back(&role); }
    void updateCombo(int count, RoleSprite& role) override { _hud->setComboNum(count, role); }
    void onAutoSkill(RoleSprite& caster) override { _hud->onAutoSkill(caster); }
    void shake(double seconds) override { _camera.shake(seconds); }
    void startCloseUp(RoleSprite& role) override;
    void endCloseUp() override;

private:
    void onEnter() override;
    void onExit() override;
    bool goesOn() const { return _running && !_paused && !_petSkill.playing(); }
    void update(double seconds);
    void showSurroundings(bool shown);
    void listenToTaps();
    void showState();
    void tellDeaths();
    void leaveField(RoleSprite& role);

    std::shared_ptr<Stage> _stage;
    engine::Node& _view; // what the camera moves
    WalkMap& _map;
    engine::Node& _spotlight; // on whom a close-up is for
    engine::Node& _field;     // stands still in a pause
    engine::Node& _foreground;
    std::shared_ptr<BattleHud> _hud;
    Camera _camera;
    PetSkill _petSkill{*this, _view};

    std::shared_ptr<RoleSprite> _hero;
    std::array<std::shared_ptr<RoleSprite>, 4> _servants;
    std::vector<RoleSprite*> _roles; // in the order in which they came
    std::vector<RoleSprite*> _died;  // in this tick
    std::vector<RoleSprite*> _buried;

    TargetMarker _marker;

    double _time = 0;
    bool _running = false;
    bool _paused = false;
    std::optional<Outcome> _outcome;
    int _stars = 0; // that are shown
};
