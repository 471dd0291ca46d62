/*
 * Lets the player choose a camp by the side of a slanted line on which his touch ends, signs him
 * up with the server, and on success puts the main screen of the battle in its own place.
 */
#include "game/camp/HeavenGateCampSelection.hpp"

#include "engine/Button.hpp"
#include "game/camp/CampRequests.hpp"
#include "game/camp/HeavenGateCommon.hpp"
#include "game/camp/HeavenGateMain.hpp"

// The line between the camps, as the picture has it.
static constexpr Vec2 foot{548, 0};
static constexpr Vec2 head{768, 750};

static int campAt(Vec2 place)
{
    // The height of the line at the x of the touch. At x 658, halfway between foot and head, it is
    // 375, so a touch at y 400 means the horde and one at y 300 the alliance.
    const float line = foot.y + (place.x - foot.x) * (head.y - foot.y) / (head.x - foot.x);
    return line <= place.y ? HeavenGateCommon::HORDE : HeavenGateCommon::ALLIANCE;
}

HeavenGateCampSelection::HeavenGateCampSelection() : Screen("HeavenGateCampSelection.ExportJson")
{
    get<Button>("Button_close").onTap([this] { exit(); });
    get<Widget>("Image_frame").onPress([this](Press press, const Touch& touch) {
        if (press == Press::ended) signUp(campAt(touch.at));
    });
}

void HeavenGateCampSelection::signUp(int camp_type)
{
    PublicApi::signUpForCamp(camp_type, {this, [this](bool agreed) {
                                             if (!agreed) return;
                                             // Fetched before exit, since the next screen opens
                                             // over the one below and not over this one, which
                                             // closes.
                                             Screen* const map = opener();
                                             exit();
                                             if (map) openCampMain(*map);
                                         }});
}
