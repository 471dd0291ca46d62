#pragma once

#include <string>
#include <vector>

// For the pace of the whole game. Three players live with it for a month, each in a process of his
// own (rehearsal/Resident): one for a quarter of an hour a day, one for an hour, and one who also
// pays 67 yuan on his first day. Each evening has its row in a table.
//     --month [FOLDER [DAYS]]
// In the FOLDER each leaves a record for every level that he reaches, and --balance plays with
// them: --balance FOLDER/hour campaign
void playMonth(const std::vector<std::string>& asked);
