#pragma once

#include "ItemRecords.pb.h"

#include <utility>
#include <vector>

class Client;

// From now on every draw of the lottery brings these: the type and the id of each.
void winAlways(Client& client, std::vector<std::pair<pb::DefineItemPB::TYPE, int>> prizes);
