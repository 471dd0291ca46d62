#pragma once

#include "engine/Button.hpp"
#include "engine/CheckBox.hpp"
#include "game/tools/LevelColumns.hpp"

#include <functional>

// The controls of one wave in the level editor. What a wave was read with stays until its control
// is touched, also where there is no box for it.
class UIEnemySetting
{
public:
    UIEnemySetting(engine::Widget& row, const LevelEditorKind& kind, int wave);

    void parseData(const WaveTexts& wave);
    WaveTexts exportData() const;
    // The boxes whose texts a fight can't read, a line for each.
    std::string unread() const;

    void setProduceType(int type);
    void setEnemyLine(int line);
    // Its place among the waves. The first always comes with the start of the fight.
    void setWave(int number);

    engine::Widget& widget() const { return row_; }
    engine::Button& place() const { return row_.get<engine::Button>("btn_setposition"); }

private:
    void tick(const char* const* boxes, int count, int ticked);
    void lockFirst();

    engine::Widget& row_;
    const LevelEditorKind& kind_;
    int wave_;
    std::string type_;
    std::string line_ = "1";
};
