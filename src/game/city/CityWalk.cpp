/*
 * Sends the hero to a person or a building and runs a callback once he has arrived. Each way in
 * gives the map a destination and leaves target and callback with setOut(); from then on
 * scheduleQuest() checks every frame whether he is there. A target in nowPosition is what makes a
 * walk be under way, and stop() drops it together with the callback and the label. A new walk
 * simply replaces the one before, whose callback is then never run.
 */
#include "game/city/CityWalk.hpp"

#include "engine/Actions.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/city/CityDoors.hpp"
#include "game/city/CityMap.hpp"
#include "game/city/MainScene.hpp"
#include "game/city/NPC.hpp"
#include "game/guide/Guides.hpp"
#include "game/role/RoleSprite.hpp"

#include <algorithm>
#include <cmath>
#include <utility>

// Has to stay above the 50 by which moveToNPC() stops short of a person: at that point he is 0 and
// 50 away from the target, both under 60, so he counts as there.
static constexpr float near = 60; // on both axes
static constexpr double betweenDots = 0.1;
// Where others crowd, he can come no nearer than this.
static constexpr double longestStop = 0.5;

CityWalk::CityWalk(MainScene& city, Screen& ui)
    : city_(city),
      ui_(ui),
      label_(ui.get<Label>("PathFinding")),
      plate_(label_.add(make<Image>(loop().pictures.frame("money.png")), -1))
{
    ui.everyFrame([this](double seconds) { scheduleQuest(seconds); });
}

void CityWalk::moveToNPC(int id, std::function<void()> there)
{
    const auto& people = city_.map().npcs();
    const auto npc = std::ranges::find(people, id, [](const NPC* one) { return one->id; });
    // An id that nobody has changes nothing: a walk already under way goes on.
    if (npc == people.end()) return;
    constexpr Vec2 inFront{0, -50};
    city_.map().setDestination((*npc)->position() + inFront);
    start((*npc)->position(), (*npc)->personName, std::move(there));
}

void CityWalk::getBuildingPosition(std::string_view building, std::function<void()> there)
{
    const Vec2 place = CityDoors::walkPoint(building);
    city_.map().setDestination(place);
    // The building's name is kept as a view and not copied, so its characters have to live until
    // he arrives, as those of a literal do.
    start(place, CityDoors::buildingName(building), [this, building, there = std::move(there)] {
        city_.doors().press(building);
        if (there) there();
    });
}

void CityWalk::getBuildingPosition_guide(std::string_view building)
{
    const Vec2 place = CityDoors::walkPoint(building);
    city_.map().setDestination(place);
    setOut(place, [] { TOGUIDEBYTOUCH(GuidePhase::arrived); });
}

void CityWalk::start(Vec2 target, const std::string& name, std::function<void()> there)
{
    setOut(target, std::move(there));
    // If he is near already, the label isn't shown at all; the next frame ends the walk and runs
    // the callback.
    if (!isThere()) heroPathFinding(name);
}

void CityWalk::setOut(Vec2 target, std::function<void()> there)
{
    nowPosition = target;
    there_ = std::move(there);
    // The seconds go on counting while there is no walk. Without the reset a hero who had idled
    // for 3 seconds would be over the limit of 0.5 and count as arrived before his first step.
    stopped_ = 0;
}

void CityWalk::stop()
{
    nowPosition.reset();
    there_ = {};
    label_.stopActions();
    label_.setVisible(false);
}

bool CityWalk::isThere() const
{
    if (!nowPosition) return false;
    if (stopped_ > longestStop) return true;
    const Vec2 way = city_.map().getHero()->position() - *nowPosition;
    return std::abs(way.x) < near && std::abs(way.y) < near;
}

void CityWalk::scheduleQuest(double seconds)
{
    stopped_ = city_.map().getHero()->isMoving() ? 0 : stopped_ + seconds;
    if (!isThere()) return;
    // The callback is taken out before stop() clears it and runs last, so that it can set out on a
    // new walk without having that one wiped.
    const auto there = std::exchange(there_, {});
    stop();
    if (there) there();
}

// Where he is going, with dots that come and go.
void CityWalk::heroPathFinding(const std::string& name)
{
    const std::string text =
        name.empty() ? "自动寻路ing " : "自动寻路ing，奔着" + name + "去呢O(∩_∩)O ";
    label_.setPosition(name.empty() ? 550.f : 400.f, label_.y());
    label_.setVisible(true);
    label_.stopActions();
    // Measured with all three dots, so the plate fits the longest of the lines and needn't change
    // while they come and go.
    label_.setText(text + "...");
    plate_.setSize({label_.size().width + 60, label_.size().height + 20});
    plate_.setPosition(label_.size().width / 2, label_.size().height / 2);
    std::vector<Action> steps;
    for (const char* const dots : {".", "..", "...", ""}) {
        steps.push_back(call([this, line = text + dots] { label_.setText(line); }));
        steps.push_back(delay(betweenDots));
    }
    label_.run(repeatForever(sequence(std::move(steps))));
}
