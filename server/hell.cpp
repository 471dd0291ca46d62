/*
 * Works out how far a player has got in hell and answers the requests for its cities, floors and
 * unlocking. Little is stored: what is open, what is cleared and how many stars are left are
 * derived each time from the won sections, the player's level and the list of bought cities. Roads
 * open in a chain, from one to the next on a floor and from a floor's last road to the first of
 * the next floor. The shared checks isRoadOpen, isFloorCleared and hellTriesLeft follow the same
 * rules as the lists sent to the client.
 */
#include "server/hell.hpp"

#include "rules/Api.hpp"
#include "server/Belongings.hpp"
#include "server/Features.hpp"
#include "server/Server.hpp"

#include <algorithm>

namespace server {

namespace {

using Roads = std::vector<const define::Section*>;

// A road without any progress entry counts as not won.
bool isWon(const Player& player, const define::Section& road)
{
    const auto progress = player.sections().find(road.section_id);
    return progress != player.sections().end() && progress->second.won();
}

// Gives the floors in order of priority, on which the chain from floor to floor rests. The
// pointers lead to the definitions themselves, so floors can be compared by address.
std::vector<const define::Floor*> floorsOf(const Definitions& rules, int city)
{
    std::vector<const define::Floor*> floors;
    for (const auto& [id, floor] : rules.floors)
        if (floor.city_id == city) floors.push_back(&floor);
    std::ranges::sort(floors, {}, &define::Floor::priority);
    return floors;
}

// Road numbers start at 1 and run without gaps: with 1, 2 and 4 defined, the list ends after 2. A
// floor without a road 1 gives an empty list.
Roads roadsOf(const Definitions& rules, int floor)
{
    Roads roads;
    for (int number = 1;; ++number) {
        const auto* const road = rules.sections.find(define::Section::hellId(floor, number));
        if (!road) return roads;
        roads.push_back(road);
    }
}

// Looking at the last road is enough, since isRoadOpen opens a road after the one before it is
// won. A floor without roads is not cleared and so keeps the next one shut.
bool isCleared(const Player& player, const Roads& roads)
{
    return !roads.empty() && isWon(player, *roads.back());
}

// A city that costs no stars needs the level alone; others must also be on the list of bought
// cities.
bool isOpen(const Player& player, const define::City& city)
{
    return player.info().level() >= city.lvRequire &&
           (city.unlockStar == 0 || std::ranges::count(player.hell().cities(), city.city_id));
}

// How many chapters of its type come before a chapter.
int depthOf(const Definitions& rules, int chapter)
{
    // Follows prev_id back until it is 0, so the chain must end there. A chapter with two before
    // it has depth 2.
    int depth = 0;
    while ((chapter = rules.chapters.get(chapter).prev_id)) ++depth;
    return depth;
}

// Each chapter of hell lives on the main fights of the normal and the elite chapter above it: their
// stars, less what its own cities have cost.
int starsOf(const Definitions& rules, const Player& player, int chapter)
{
    const int depth = depthOf(rules, chapter);
    int stars = 0;
    // The player's sections hold hell roads too, hence the check of the type. Normal and elite
    // chapters are matched to hell by equal depth, not by id.
    for (const auto& [id, progress] : player.sections()) {
        const auto* const section = rules.sections.find(id);
        const bool story = section && (section->type == pb::DefineChapterItem::NORMAL ||
                                       section->type == pb::DefineChapterItem::ELITE);
        if (story && section->drawType >= pb::DefineSectionItem::PRIMARY &&
            depthOf(rules, section->chapter_id) == depth)
            stars += progress.star();
    }
    // Spent stars are not stored but subtracted anew. With 30 earned and cities bought for 10 and
    // 5, 15 are left.
    for (const int id : player.hell().cities()) {
        const auto& city = rules.cities.get(id);
        if (city.chapter_id == chapter) stars -= city.unlockStar;
    }
    return stars;
}

void describe(const Definitions& rules, const Player& player, const define::Floor& floor,
              pb::FloorItemPB& item)
{
    const auto roads = roadsOf(rules, floor.floor_id);
    item.mutable_floor()->set_floor_id(floor.floor_id);
    item.set_can_play(!roads.empty() && isRoadOpen(rules, player, *roads.front()));
    item.set_is_finish(isCleared(player, roads));
    for (const auto* road : roads) {
        auto& entry = *item.add_sections();
        const auto progress = player.sections().find(road->section_id);
        entry.mutable_define_section()->set_section_id(road->section_id);
        entry.set_can_play(isRoadOpen(rules, player, *road));
        entry.set_is_finish(isWon(player, *road));
        // An entry alone does not make a road played; it must have been fought at least once.
        entry.set_is_played(progress != player.sections().end() && progress->second.times() > 0);
    }
}

} // namespace

// The road must be the object inside the definitions, because its place is found by address; a
// copy would not be found. A later road needs the one before it won, and the first road of a later
// floor needs the floor before it cleared. The first road of the first floor opens with the city.
bool isRoadOpen(const Definitions& rules, const Player& player, const define::Section& road)
{
    const auto& floor = rules.floors.get(road.floor_id);
    if (!isOpen(player, rules.cities.get(floor.city_id))) return false;
    const auto roads = roadsOf(rules, road.floor_id);
    const auto place = std::ranges::find(roads, &road);
    if (place != roads.begin()) return isWon(player, *place[-1]);
    const auto floors = floorsOf(rules, floor.city_id);
    const auto level = std::ranges::find(floors, &floor);
    return level == floors.begin() || isCleared(player, roadsOf(rules, level[-1]->floor_id));
}

bool isFloorCleared(const Definitions& rules, const Player& player, const define::Section& road)
{
    return isCleared(player, roadsOf(rules, road.floor_id));
}

// The VIP grant and bought tries, less the fights: 3 + 2 - 4 leaves 1. It stops at 0 if fights
// exceed both.
int hellTriesLeft(const Definitions& rules, const Player& player)
{
    const int granted = rules.vips.get(player.info().vip()).hell_challenge_time;
    return std::max(0, granted + player.hell().bought() - player.hell().fights());
}

void answerHell(Server& server)
{
    const auto& rules = server.rules;

    server.on(api::CityList,
              [&](Player& player, const pb::CityListRequest& request, pb::CityListResponse& reply) {
                  reply.set_type(request.type());
                  reply.set_chapter_id(request.chapter_id());
                  reply.set_stars(starsOf(rules, player, request.chapter_id()));
                  reply.set_challenge_times(hellTriesLeft(rules, player));
                  for (const auto& [id, city] : rules.cities) {
                      if (city.chapter_id != request.chapter_id()) continue;
                      auto& item = *reply.add_cities();
                      item.mutable_city()->set_city_id(city.city_id);
                      item.set_can_play(isOpen(player, city));
                  }
              });

    server.on(api::FloorList, [&](Player& player, const pb::FloorListRequest& request,
                                  pb::FloorListResponse& reply) {
        reply.set_city_id(request.city_id());
        for (const auto* floor : floorsOf(rules, request.city_id()))
            describe(rules, player, *floor, *reply.add_floors());
    });

    server.on(api::UnlockCity, [&](Player& player, const pb::UnlockCityRequest& request,
                                   pb::UnlockCityResponse& reply) {
        const auto& city = rules.cities.get(request.city_id());
        // Refuses a city that is already open, so it cannot be paid for twice. A free city whose
        // level is not reached gets past this and fails the level check below.
        require(!isOpen(player, city), 4050);
        require(request.star_cost() == city.unlockStar, 4051);
        require(player.info().level() >= city.lvRequire &&
                    starsOf(rules, player, city.chapter_id) >= city.unlockStar,
                4052);
        // Adding the id is the whole payment, as starsOf subtracts the cost of listed cities. With
        // 12 stars and a cost of 10, the reply says 2.
        player.mutable_hell()->add_cities(city.city_id);
        reply.set_city_id(city.city_id);
        reply.set_star(starsOf(rules, player, city.chapter_id));
    });
}

} // namespace server
