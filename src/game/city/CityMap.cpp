/*
 * Builds the walkable city as one large node and moves that node so that the hero stays in view.
 * The constructor lays the ground, adds effects, people, hero and pet, and then registers update
 * for every frame. In each frame the hero moves first; his drawing order and the view are then
 * taken from his new place, and one group of nodes is checked against the new view. Taps come in
 * through setDestination, which turns a place that can't be walked on into the nearest one that
 * can.
 */
#include "game/city/CityMap.hpp"

#include "engine/Armature.hpp"
#include "engine/Loop.hpp"
#include "engine/Sprite.hpp"
#include "game/App.hpp"
#include "game/city/NPC.hpp"
#include "game/city/PlayerNPCManager.hpp"
#include "game/player/Follower.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/PlayerPetInfo.hpp"
#include "game/role/HeroSprite.hpp"
#include "game/role/NameLabel.hpp"
#include "game/role/PetSprite.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

using namespace engine;

// The view is clamped to this size and the effects are placed from its middle, so it has to fit
// the ground pictures and the tile map.
static constexpr Size mapSize{2217, 1245};
static constexpr int mapCells = 4; // across and down
static constexpr Vec2 gate{1040, 600};
static constexpr Vec2 fountain{1160, 540};
static constexpr Vec2 iceCreamCar{1588.5f, 535};
static constexpr Color ownColor{68, 254, 235};

// The car lies just under the effects. Effects after the fifteenth get one more than effectOrder,
// 21.
static constexpr int carOrder = 19;
static constexpr int effectOrder = 20;
static constexpr int tapOrder = 11;

// One export can hold many armatures: the folder picks the export to load, the name the armature
// inside. Loading has to come before making.
static std::shared_ptr<Armature> makeEffect(const std::string& folder, const std::string& name)
{
    loop().armatures.load(fmt::format("effect/{}/{}.ExportJson", folder, name));
    return make<Armature>(name);
}

// The hero must be added before updateMainPet and the first view, since getHero takes the front of
// roles_, which is empty until then.
CityMap::CityMap()
    : map_(add(make<WalkMap>("scene/main/china/tilemap_china_town.tmx"))),
      click_(add(makeEffect("click", "click"), tapOrder))
{
    click_.setVisible(false);
    addGround();
    addEffects();
    addFountain();
    addPeople();
    addHero();
    updateMainPet();
    others_ = &add(make<PlayerNPCManager>(*this));
    setViewPointCenter(getHero()->position());
    everyFrame([this](double seconds) { update(seconds); });
}

void CityMap::addGround()
{
    loop().pictures.loadSheet("scene/main/china/chinaScene.plist");
    for (int i = 0; i < mapCells * mapCells; ++i) {
        const Picture cell = loop().pictures.frame(fmt::format("china_town_{:02}.png", i + 1));
        auto& sprite = add(make<Sprite>(cell));
        sprite.setAnchor({});
        // Pictures are numbered by rows from the top, while y grows upwards. For i = 5 that is
        // picture 06 in column 1 and row 2 from below; picture 01 lies in the top row.
        sprite.setPosition(static_cast<float>(i % mapCells) * cell.size().width,
                           static_cast<float>(mapCells - 1 - i / mapCells) * cell.size().height);
    }
}

void CityMap::addHero()
{
    const PlayerInfo& player = app.GameSession->getPlayerInfo();
    auto& hero = add(make<HeroSprite>(*this, RoleData(player.getMainCard())));
    // The hero is the only role here, and getHero relies on his being first.
    roles_ = {&hero};
    hero.setScale(PlayerNPCManager::figureScale);
    hero.setPosition(gate);
    heroRing_ = &hero.add(makeRing(), -1);
    hero.add(make<NameLabel>(player.nickname, player.vip > 0 ? NameLabel::vip : ownColor))
        .standOver(hero);
}

void CityMap::addPeople()
{
    for (const auto& [id, person] : app.GameData->getSceneNPCDefine().get("changan")) {
        auto& npc = add(make<NPC>(std::stoi(id), person));
        // Set once from where they stand, while the hero's order is renewed in every frame.
        npc.setOrder(orderAt(npc.position()));
        npc_.push_back(&npc);
    }
}

std::vector<Vec2> CityMap::people() const
{
    std::vector<Vec2> places;
    for (const NPC* const npc : npc_) places.push_back(npc->position());
    return places;
}

// Compares kinds, not single pets: the same kind, or none before and after, leaves everything as
// it is. Otherwise the old pet leaves the map before the new one is made.
void CityMap::updateMainPet()
{
    const PlayerPetInfo* const chosen = followingPet();
    const define::Pet* const pet = chosen ? chosen->define : nullptr;
    if (pet == petKind_) return;
    petKind_ = pet;
    if (pet_) pet_->remove();
    pet_.reset();
    if (!pet) return;
    pet_ = make<PetSprite>(*pet, *getHero());
    add(pet_);
}

// --- What moves by itself

void CityMap::addEffects()
{
    // From the middle of the map. The sixth is seen in many places.
    static constexpr int kinds = 15;
    static constexpr int everywhere = 6;
    static constexpr Vec2 places[]{
        {-1000, 37},  {-964, 274}, {-1050, 224}, {-983, 385}, {-731, 487}, {-361, 60},
        {-180, -318}, {-515, 28},  {440, -4},    {-374, 477}, {-340, 252}, {-102, 233},
        {741, 287},   {636, 554},  {408, 332},   {176, 93},   {-74, 209},  {-361, 60},
        {-780, -460}, {614, 288},  {1042, 300},  {-808, 232}};
    int number = 0;
    for (const Vec2 place : places) {
        // The first 15 places show effects 1 to 15, the 7 after them all show number 6.
        const bool first = ++number <= kinds;
        const auto name = fmt::format("zc_effectshow{}", first ? number : everywhere);
        auto& effect = add(makeEffect("zc_effect", name), effectOrder + !first);
        effect.setScale(2);
        effect.setPosition(Vec2{mapSize.width / 2, mapSize.height / 2} + place);
        effect.play(0);
        effect.goTo(number * 7); // or they would all do the same
        effects_.push_back(&effect);
    }
    auto& car = add(makeEffect("zc_cardoor_effect", "zc_cardoor_effect"), carOrder);
    car.setPosition(iceCreamCar);
    sellIceCream(car);
}

// One round takes 6 seconds: 1 from the start of opening, then 5 from the start of closing. The
// actions run on the car itself, so the reference they hold lasts as long as they do.
void CityMap::sellIceCream(Armature& car)
{
    constexpr double openSeconds = 1;
    constexpr double closedSeconds = 5;
    car.run(
        repeatForever(sequence(call([&car] { car.play("open_cardoor"); }), delay(openSeconds),
                               call([&car] { car.play("close_cardoor"); }), delay(closedSeconds))));
}

void CityMap::addFountain()
{
    // Ordered by its place like the people, so that the hero can pass before and behind it.
    auto& water = add(makeEffect("zc_effect", "zc_fountain"), orderAt(fountain));
    water.setPosition(fountain);
    water.play(0);
}

// --- The hero

void CityMap::setDestination(Vec2 place)
{
    if (!map_.isValidPosition(place)) {
        TileCoord nearest;
        // Starts with the diagonal of the map, about 2543, which is longer than any distance
        // within it.
        float best = length({mapSize.width, mapSize.height});
        for (int y = 0; y < map_.rows(); ++y)
            for (int x = 0; x < map_.columns(); ++x) {
                const float distance = length(map_.middleOf({x, y}) - place);
                // The cheap comparison comes first, so the map is asked only about cells that
                // would be nearer. Of two equally near cells the first found stays. Nearest means
                // in a straight line, not by the way to walk.
                if (distance >= best || !map_.isValid({x, y})) continue;
                best = distance;
                nearest = {x, y};
            }
        place = map_.middleOf(nearest);
    }
    getHero()->handleEvent(Events::UserClickMove({.destination = place}));
}

void CityMap::showTap(Vec2 place)
{
    // There is one mark for all taps; a new tap moves it and starts it over.
    click_.setPosition(place);
    click_.setVisible(true);
    click_.play(0);
}

void CityMap::setFocus(NPC* npc)
{
    // The old one loses his mark before the new one gets it, so turning to the same person twice
    // leaves him marked.
    if (focus_) focus_->setFocus(false);
    focus_ = npc;
    if (focus_) focus_->setFocus(true);
    heroRing_->setVisible(!focus_);
}

// --- One frame

void CityMap::update(double seconds)
{
    time_ += seconds;
    RoleSprite& hero = *getHero();
    hero.update(seconds);
    hero.setOrder(orderAt(hero.position()));
    setViewPointCenter(hero.position());

    // People out of sight aren't drawn. It is enough to check some of them in each frame.
    const auto hideUnseen = [this](const auto& nodes) {
        for (Node* const node : nodes) node->setVisible(isInWindow(*node));
    };
    // Each group has its turn every third frame, so somebody who comes into view may appear up to
    // two frames late.
    switch (frame_++ % 3) {
    case 0: hideUnseen(npc_); break;
    case 1: hideUnseen(effects_); break;
    case 2:
        for (const auto& other : others_->npcs()) other->setVisible(isInWindow(*other));
        break;
    }
}

// The map moves against the hero. With a view 1000 wide and the hero at 1040, x becomes -540; at
// 300 it stays 0, and it never goes below -1217. The view must not be larger than the map, or the
// clamp has no valid range.
void CityMap::setViewPointCenter(Vec2 point)
{
    const auto along = [](float middle, float view, float whole) {
        return -std::clamp(middle - view / 2, 0.f, whole - view);
    };
    setPosition(along(point.x, design.width, mapSize.width),
                along(point.y, design.height, mapSize.height));
}

// The lower left corner of the view is the map's own position turned round. Bounds that merely
// touch the edge count as outside.
bool CityMap::isInWindow(const Node& node) const
{
    const Rect place = node.bounds();
    const Vec2 corner = position() * -1;
    return place.x < corner.x + design.width && place.x + place.width > corner.x &&
           place.y < corner.y + design.height && place.y + place.height > corner.y;
}
