#include "game/guide/Guides.hpp"

#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/guide/FunGuideManager.hpp"
#include "game/guide/QuestGuideManager.hpp"
#include "game/guide/UIGuide.hpp"

using namespace engine;

bool isDoNowHand()
{
    return false;
}
void TOGUIDEBYTOUCH(int) {}
void TOGUIDEBYID(int) {}

// --- Features

void toGuide(std::string_view feature, int step, const GuidePlace& place)
{
    app.FunGuideManager->toGuide(feature, step, place);
}

bool getStatesByName(std::string_view feature)
{
    return app.FunGuideManager->getStatesByName(feature);
}

// --- Quests

void updateTAsk(int quest, QuestStep step)
{
    app.QuestGuideManager->updateTAsk(quest, step);
}

void TOQUESTGUIDE(const Rect& target, Node& host, int upOrDown)
{
    app.QuestGuideManager->toQuestGuide({.pos = target, .upOrDown = upOrDown}, host);
}

void TOQUESTGUIDE(const Node& control, Node& host, int upOrDown)
{
    TOQUESTGUIDE(placeOn(host, control), host, upOrDown);
}

Rect placeOn(const Node& host, const Node& control)
{
    const auto [x, y, width, height] = control.area();
    const Vec2 corner = host.fromScreen(control.toScreen({x, y}));
    const Vec2 opposite = host.fromScreen(control.toScreen({x + width, y + height}));
    return {corner.x, corner.y, opposite.x - corner.x, opposite.y - corner.y};
}

void QuestGuideDo(int guide, int step, Node& host, const std::optional<Rect>& target)
{
    app.QuestGuideManager->isCanDoGuide(guide, step, host, target);
}

void QuestGuideDo(Node& host)
{
    if (UIGuide* const guide = UIGuide::on(host)) guide->exit();
}

std::string targetOfGuide(int guide)
{
    return app.QuestGuideManager->getIdById(guide);
}

void updateNowGuideByFunName(std::string_view entered)
{
    app.QuestGuideManager->updateNowGuideByFunName(entered);
}

void updateNowGuideByLayer(const Node& host)
{
    app.QuestGuideManager->updateNowGuideByLayer(host);
}
