#pragma once

#include "engine/Widget.hpp"

class PlayerChapterInfo;

// What the map says about the chapter on it: its title and the stars won there, and whether there
// is an elite side to it.
class ChapterHeader
{
public:
    // The map's frame, which outlives this.
    explicit ChapterHeader(engine::Widget& frame) : frame_(frame) {}

    // What is left of the stars in hell, only the server knows.
    void updateStageSelect(const PlayerChapterInfo& chapter, int hellStars = 0);

private:
    void showStarsInfo(const PlayerChapterInfo& chapter, int hellStars);
    void checkIfEliteBtnShow(int type);

    engine::Widget& frame_;
};

// Tells what the stages of a type of chapters are about, in a box over the map.
void openChapterInfo(class Screen& map, int type);
