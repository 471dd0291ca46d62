#pragma once

#include "game/scenes/Screen.hpp"

// The palace of the goddesses who have come, each on her pedestal. Those of the others wait.
class UIGoddessPalace : public Screen
{
public:
    UIGoddessPalace();

    void updateGoddesses();
    void show() override;

private:
    void showGoddess(int type);
    void visit(int type);
};
