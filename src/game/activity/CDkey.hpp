#pragma once

#include "game/scenes/Screen.hpp"

#include <string>

namespace engine {
class TextField;
}

// Where a gift code is typed in. What it brings is shown when it closes.
class CDkey : public Screen
{
public:
    CDkey();

private:
    void sure();

    engine::TextField& cd_key;
};
