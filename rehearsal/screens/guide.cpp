#include "game/guide/GuideHand.hpp"
#include "game/guide/GuideHint.hpp"
#include "game/guide/GuideMask.hpp"
#include "rehearsal/screens/Features.hpp"
#include "rehearsal/screens/Showing.hpp"

std::vector<ScreenPath> guideScreens()
{
    return {
        // What guides are made of, with and without a speaker.
        {"GuideMarks", over([](Scene& scene) {
             const Rect low{250, 120, 180, 80};
             const Rect high{900, 560, 110, 110};
             scene.add(make<GuideMask>(low));
             scene.add(guideFrame(low));
             scene.add(make<GuideHand>()).pointAt({340, 265}, true);
             auto& speech = scene.add(make<GuideHint>());
             speech.setPosition(340, 360);
             speech.showSpeaker("npc");
             speech.say({"这里是布阵，点一下</><guildorange>英雄头像", "他就会和你一起出战。"},
                        true);
             scene.add(guideFrame(high));
             scene.add(make<GuideHand>(Vec2{0.5f, 0.85f})).pointAt({955, 560}, false);
             auto& hint = scene.add(make<GuideHint>());
             hint.setPosition(634, 60);
             hint.say(
                 {"技能等级越高威力越强，满级10级。", "主角分为主动技和自动技，佣兵只有自动技。"},
                 false);
         }),
         0},
    };
}
