/*
 * Holds the single set of tower records, made on first use.
 */
#include "game/tower/HeavenRushTower.hpp"

HeavenRushTower& towerRecords()
{
    static HeavenRushTower records;
    return records;
}
