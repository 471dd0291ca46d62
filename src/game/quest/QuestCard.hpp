#pragma once

namespace engine {
class Widget;
}
class QuestInfo;

// Fills a copy of the fragment "bounty": what the quest is, how far it is, and what can be done
// with it.
void showQuestCard(engine::Widget& card, const QuestInfo& quest);
