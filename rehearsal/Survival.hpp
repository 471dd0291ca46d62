#pragma once

#include <cstdint>

// Real clients play guests on a real server, over HTTP and on real files, while all of them are
// killed at random, so many times. Afterwards everybody logs in once more, and what he owns has to
// be what he has earned: nothing that he could rely on is lost, and nothing came twice. Tells what
// is wrong, and whether nothing is. The programs "gameserver" and "rehearse" are needed.
bool survives(std::uint32_t seed, int kills);
