#pragma once

#include "engine/Then.hpp"

// Tells the server of work on a quest's task that only the client can see. The task's number is one
// of rules/Tasks.hpp. `then` hears whether it was taken.
void sendTaskDo(int quest, int task, int count, engine::Then<bool> then = {});

// Asks how far a quest is. The city's tracker follows by itself.
void sendQuestDetail(int quest, engine::Then<bool> then = {});
