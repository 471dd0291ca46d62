/*
 * The turns add up to zero (15 - 30 + 30 - 30 + 15), so repeating never leaves the node tilted.
 */
#include "game/city/Shaking.hpp"

using namespace engine;

Action getShake(double pause)
{
    return repeatForever(sequence(rotateBy(0.05, 15), rotateBy(0.1, -30), rotateBy(0.1, 30),
                                  rotateBy(0.1, -30), rotateBy(0.05, 15), delay(pause)));
}
