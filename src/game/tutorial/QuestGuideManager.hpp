#pragma once

#include "game/guide/GuideStep.hpp"
#include "game/guide/Guides.hpp"

#include <map>
#include <string>
#include <string_view>
#include <vector>

// Leads the player from a quest to where it is done. A quest says which guide that is; its first
// step walks the hero to a building or to somebody, or opens a screen, and the screens that the
// player comes through then ask for the next ones. Features explain themselves first: until one has
// done so, nothing points at it.
class QuestGuideManager
{
public:
    QuestGuideManager();

    // Begins the guide of a quest for how far it is.
    void updateTAsk(int quest, QuestStep state);
    // The player has come to a later step of a guide. It is shown if that guide runs and the step
    // before was the last. Whether there are more to come.
    bool isCanDoGuide(int guide, int step, engine::Node& host,
                      const std::optional<engine::Rect>& target);
    // Points at something. A hand that is there already is moved.
    void toQuestGuide(const GuideStep& step, engine::Node& host);

    // What a guide leads to, if it is the one that runs.
    std::string getIdById(int guide) const;

    // --- The player has left the way
    // The city folds its fans since something else was touched, perhaps the door of a feature.
    void updateNowGuideByFunName(std::string_view entered);
    // He has come back to this screen, and nothing points anywhere.
    void updateNowGuideByLayer(const engine::Node& host);

private:
    // Leads to a building if it has one, to a place on the screen if there is one, and otherwise
    // into the screen of its name.
    struct Step : GuideStep
    {
        std::string name;
        std::string building;
        bool isPlace = false;
        bool isfun = false; // the feature itself explains this first
        int buy_type = 0;
    };
    struct Event // what a quest says
    {
        int guide = 0;
        std::string target; // a number, most of the time
    };
    static std::optional<Event> getQuestEvent(int quest, QuestStep state);
    void DoGuideByType(const Step& step, int index, engine::Node* host);
    void intoPage(const Step& step);
    void setNowGuideDataNowDoId(int step);

    std::map<int, std::vector<Step>> QuestGuideList;
    int nowQuestId = 0;
    QuestStep states = QuestStep::fresh;
    Event nowGuide_;
    int nowDoId = 0; // the last step that was done
};

QuestGuideManager& questGuides();
