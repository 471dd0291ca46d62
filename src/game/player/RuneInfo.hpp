#pragma once

#include "GoddessRecords.pb.h"

#include <string>

// A rune that lies in the bag or is worn by a goddess.
struct RuneInfo
{
    int rune_id = 0;
    std::string sid; // this very rune
    int level = 0;
    int star = 0;
    int num = 1;

    void update(const pb::RuneInfo& source)
    {
        rune_id = source.rune_id();
        sid = source.sid();
        level = source.level();
        star = source.star();
    }
};
