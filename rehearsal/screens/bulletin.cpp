/*
 * Enters the city and hands the bulletin manager one message, with nickname, equipment name and
 * level as its parameters, then gives the marquee 3.6 seconds to run.
 */
#include "BroadCastRecords.pb.h"
#include "game/App.hpp"
#include "game/bulletin/BulletinManager.hpp"
#include "rehearsal/screens/Features.hpp"

std::vector<ScreenPath> bulletinScreens()
{
    return {
        {"Marquee",
         [](Client& client) {
             client.enterCity(player());
             pb::ParametersPB parameters;
             parameters.set_nickname("小满");
             parameters.set_equip_name("月光法杖");
             parameters.set_level(20);
             app.BulletinManager->addMessage(1004, parameters);
         },
         3.6},
    };
}
