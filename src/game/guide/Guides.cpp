#include "game/guide/Guides.hpp"

using namespace engine;

bool isDoNowHand()
{
    return false;
}
void TOGUIDEBYTOUCH(int) {}
void TOGUIDEBYID(int) {}

void toGuide(std::string_view, int, const GuidePlace&) {}
bool getStatesByName(std::string_view)
{
    return true;
}

void TOQUESTGUIDE(const Rect&, Node&, int) {}
void QuestGuideDo(int, int, Node&, const std::optional<Rect>&) {}
void QuestGuideDo(Node&) {}
