#pragma once

#include "engine/Then.hpp"
#include "game/battle/Headquarters.hpp"
#include "game/battle/Party.hpp"
#include "game/battle/StagePlan.hpp"
#include "game/battle/StarRule.hpp"
#include "game/battle/Waves.hpp"
#include "game/common/Consts.hpp"
#include "game/player/PlayerSectionInfo.hpp"

#include <algorithm>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

class BattleScene;
namespace api {
struct Operation;
}
namespace google::protobuf {
class Message;
}

// How a fight ended.
struct Outcome
{
    int code = 0; // one of Consts::BattleResult or, between players, Consts::PVPBattleResult
    bool won = false;

    friend bool operator==(const Outcome&, const Outcome&) = default;
};

// The plan and the rules of one fight: who takes part, who comes when, whether it is decided, and
// what the server is told. Kinds of fight differ in their stage and in nothing else.
class Stage
{
public:
    static constexpr int heroHQ = 12998;
    static constexpr int monsterHQ = 12999;

    // Reads the section. Whatever is wrong with it is an error here, before anybody has paid for
    // the fight.
    explicit Stage(const define::Key& section, Party party = Party::ofCampaign());
    virtual ~Stage() = default;
    Stage(const Stage&) = delete;

    const PlayerSectionInfo& section() const { return _section; }
    const StagePlan& plan() const { return _plan; }
    const Party& party() const { return _party; }

    // --- Before there is a battlefield
    // Asks the server for the fight. If it refuses, nothing has happened.
    virtual void ask(engine::Then<bool> then) { then(true); }
    // What has to be loaded.
    virtual std::set<int> models() const; // of all figures that may come
    virtual std::string music() const;
    // The screen that lies over it, by the name of its class.
    virtual const char* hud() const { return "UIBattle"; }
    // What the city opens afterwards, unless the player asks for something else. Nothing for what
    // it was opening anyway.
    virtual std::optional<Consts::BackToMainScene::Value> leadsTo() const { return {}; }

    // --- The fight
    // Puts everybody on the field who is there from the beginning.
    virtual void enter(BattleScene& scene);
    // The player has heard the story, and the count-down is over.
    virtual void onReady();
    // The calling animation has played.
    virtual void startProduceMonster();
    // One frame of the fight's own time, until it is decided.
    virtual void update(double seconds);
    // One figure of a wave, with whatever makes it differ from others of its kind.
    virtual std::shared_ptr<RoleSprite> makeMonster(const Wave& wave, int number);
    virtual bool areEnemies(const RoleSprite& one, const RoleSprite& other) const;
    // See GameLayer. Without a goal of its own it is half way across the map.
    virtual std::optional<engine::Vec2> laneGoal() const { return {}; }
    virtual bool monstersHunt() const { return true; }
    virtual bool knocksAbout() const { return true; }
    virtual bool takesTaps() const { return true; }
    // Whether the player may send his hero there.
    virtual bool isOpen(engine::Vec2 /*place*/) const { return true; }
    virtual bool hitBuilding(RoleSprite& building, RoleSprite& attacker, int damage);
    // Once for each monster that died or has reached the headquarters, and again when nothing of it
    // is to be seen any more.
    virtual void onMonsterDied(RoleSprite& monster);
    virtual void onMonsterDiedActionEnd();
    // The buildings that are fought for, to be found on the strip of the whole field.
    virtual std::vector<const RoleSprite*> landmarks() const;
    // How it ends, as soon as that is decided.
    virtual std::optional<Outcome> judge() const;
    // Tells the server, and shows the player what it answers. Of this fight nobody hears.
    virtual void report(const Outcome& /*outcome*/) {}
    // From now on a defeat waits on the device, to be told at the next log-in if the game ends
    // before the fight does.
    virtual void keepReport() {}
    // The player's cards with the hit points that they have left. The fallen have none.
    std::vector<FightCard> fighters() const;
    // What a victory is worth as it stands now, 1 to 3.
    int calculateStars() const;
    // What has cost some of them.
    std::vector<StarRule> missedStars() const;
    // Whether the player sees them during the fight.
    virtual bool showsStars() const;
    // Whether the camera goes with the hero.
    virtual bool followsHero() const { return true; }
    // Where every way out of it ends: in the city.
    virtual void leadOut() const;
    // Where the fallen come back, they do so now.
    virtual void reviveFallen() {}
    // The player hasn't touched the device for minutes.
    virtual void leftAlone();

    // --- What the screen over it asks
    virtual std::string title() const; // rich text
    virtual std::string playerName() const;
    virtual bool mayPause() const { return true; }
    // Whether the waves come as long as the player can stand them.
    virtual bool endless() const { return false; }
    // Whether the heroes are only lent to somebody who has none yet.
    virtual bool lendsHeroes() const { return false; }

    // Waves come, and blows may fall.
    bool hasBegun() const { return _producing; }
    bool isCleared() const { return _cleared; } // of all that will ever come
    int clearedWaves() const { return _cleared_waves; }
    int getRemainMonsters() const { return _remain_enemies; }
    int getActiveMonsters() const { return _active_enemies; }
    double playTime() const { return _play_time; } // seconds since the first wave was called
    double timeLeft() const { return std::max(0.0, limit() - _play_time); }
    const Headquarters& heroEntry() const { return *_heroEntry; }
    const Headquarters& monsterEntry() const { return *_monsterEntry; }

protected:
    BattleScene& scene() const { return *_scene; }
    void keep(const api::Operation& operation, const google::protobuf::Message& report);
    virtual double limit() const { return _section.getPlaySecond(); }
    virtual CardInfo cardOf(const Wave& wave) const;
    // Others than the section's, for who learns only from the server whom the player meets.
    void setWaves(define::Waves waves);
    // More than the plan has, who come at once.
    void callWaves(const define::Waves& waves);
    // What the other side can storm, if this is it.
    virtual Headquarters* stronghold(const RoleSprite& building) const;
    void enterHeadquarters();
    void enterLineUp();

    const PlayerSectionInfo& _section;
    StagePlan _plan;
    const Party _party;
    std::unique_ptr<Headquarters> _heroEntry;
    std::unique_ptr<Headquarters> _monsterEntry;

private:
    bool holds(int code) const;
    int starsBy(StarRule rule) const;

    BattleScene* _scene = nullptr;
    std::string _kept; // the report that waits
    Waves _waves{{}};
    int _remain_enemies = 0;
    int _active_enemies = 0;
    int _cleared_waves = 0;
    double _play_time = 0;
    bool _producing = false;
    bool _cleared = false;
};
