/*
 * Runs a fight for the level editor on top of the usual stage and records how it went. While it
 * runs, labels over the monsters show their distance from the hero. At the end report turns the
 * outcome into CSV lines, writes them, tells the callback whether that worked and only then leaves
 * the scene, since the lines are read from the fighters in it.
 */
#include "game/tools/TestStage.hpp"

#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/battle/BattleScene.hpp"
#include "game/tools/Csv.hpp"
#include "game/tools/LevelColumns.hpp"
#include "game/tools/SkillTest.hpp"

#include <fmt/format.h>

using namespace engine;

static constexpr const char* resultFile = "PvE_result.csv";

TestStage::TestStage(Party party, TestRun run, Ended ended)
    : Stage(testSection, std::move(party)),
      _run(std::move(run)),
      _ended(std::move(ended))
{
    _plan.dialog.clear();
}

void TestStage::enter(BattleScene& battle)
{
    Stage::enter(battle);
    if (Node* const meta = battle.getTileMap().find("meta")) meta->setVisible(true);
}

void TestStage::onReady()
{
    Stage::onReady();
    if (Node* const title = scene().hud().find("chapterbg")) title->setVisible(false);
    if (app.RoleEditor) createSkillBtn(scene());
}

void TestStage::update(double seconds)
{
    Stage::update(seconds);
    // Places are refreshed on the first update and on every tenth after it.
    if (_ticks++ % 10 == 0) showPlaces();
}

// Over each monster stands how many tiles it is away from the hero.
void TestStage::showPlaces()
{
    // The tag finds a monster's label again, so it gets one label and not a new one each time. The
    // cast relies on no other kind of child bearing this tag. With the hero on tile (10,4), a
    // monster on (13,2) reads (3,-2).
    constexpr int tag = 7301;
    const TileCoord hero = scene().getTileMap().tileAt(scene().getHero()->position());
    for (RoleSprite* const role : scene().roles()) {
        if (role->getRoleType() != Consts::RoleType::Monster || role->isBuilding()) continue;
        auto* label = static_cast<Label*>(role->childByTag(tag));
        if (!label) {
            label = &role->add(make<Label>("", TextStyle{.size = 18, .outline = 2}), 2, tag);
            label->setAnchor({0.5f, 1});
        }
        const TileCoord tile = scene().getTileMap().tileAt(role->position());
        label->setText(fmt::format("({},{})", tile.x - hero.x, tile.y - hero.y));
    }
}

std::string TestStage::resultOf(const Outcome& outcome) const
{
    std::string text;
    const std::string batch = std::to_string(_run.batch);
    const auto head = [&](const char* name, const std::string& value) {
        text += csv::encode({name, value, "", "", "", batch}) + "\n";
    };
    // Only the first fight of a series writes the head of ten lines. The fight itself adds eleven
    // lines whatever happens, so series of the same length give blocks of the same length. The
    // batch stands in the sixth column throughout.
    if (_run.number == 1) {
        const std::string hero = std::to_string(_run.hero);
        std::vector<std::string> enemies;
        for (const WaveTexts& wave : splitWaves(_run.enemy_army)) enemies.push_back(wave[2]);
        head("stageID", _run.stage_id);
        head("myBase", _run.my_base);
        head("enemyBase", _run.enemy_base);
        head("enemyArmy", _run.enemy_army);
        head("rout", _run.rout);
        // Hero 7 with the slaves 8|9 becomes 7|8|9; without slaves no separator is left over.
        head("HeroIDs", _run.slaves.empty() ? hero : hero + "|" + _run.slaves);
        head("EnemyIDs", join(enemies, "|"));
        head("test#", std::to_string(_run.requested));
        head("speedX", std::to_string(_run.speed));
        text += csv::encode({"category", "Lv", "HP/Mode", "XP", "Round#", "Match"}) + "\n";
    }
    const auto line = [&](const std::string& name, const std::string& first,
                          const std::string& second = "") {
        text += csv::encode({name, first, second, "", std::to_string(_run.number), batch}) + "\n";
    };
    const auto fighter = [&](const std::string& name, const RoleSprite* role) {
        // A missing fighter still gets a line, with empty values, which keeps the lines in their
        // places.
        if (!role) return line(name, "");
        line(name, std::to_string(_run.level),
             std::to_string(role->isDead() ? 0 : role->getCurrentHP()));
    };
    fighter("MC", scene().getHero());
    for (int place = 1; place <= 4; ++place)
        fighter(fmt::format("Hero{}", place), scene().getServant(place));
    for (const char* const name : {"Pet", "Loot", "Coin"}) line(name, "");
    line("Win1Lose0", outcome.won ? "1" : "0");
    // Only these ways to win are rated.
    const int way = section().getWinType();
    const bool rated = way == Consts::StageWinType::Attack || way == Consts::StageWinType::Defense;
    const std::string stars = rated ? std::to_string(calculateStars()) : "";
    // A lost fight gives n/a, a won one of an unrated kind an empty field.
    line("Stars", outcome.won ? stars : "n/a");
    line("Session", std::to_string(static_cast<int>(playTime())));
    return text;
}

void TestStage::report(const Outcome& outcome)
{
    if (_ended) {
        const Files& files = loop().files;
        // The file is started anew only by the first fight of the first batch entry, or of a
        // series without a batch. Fight 1 of entry 2 is appended, with a head of its own.
        const bool first = _run.number == 1 && _run.batch <= 1;
        const std::string result = resultOf(outcome);
        const bool written =
            first ? files.write(resultFile, result) : files.append(resultFile, result);
        _ended(written ? "" : std::string(resultFile) + " 无法写入");
    }
    scene().leave();
}

bool TestStage::endless() const
{
    return section().section_id == Consts::moon_section_id;
}

bool TestStage::mayPause() const
{
    return app.RoleEditor;
}

void TestStage::leadOut() const
{
    loop().scenes.pop();
}
