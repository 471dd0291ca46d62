#pragma once

#include "engine/Node.hpp"

#include <string>
#include <vector>

class BattleScene;

// What the goddess says while monsters press on her: beside her when they are close, and on the
// strip of the whole field when the player is too far away to see her.
class GoddessCalls
{
public:
    // The strip is the HUD's, which outlives this.
    GoddessCalls(engine::Node& strip, BattleScene& fight);

    void onNearEntry();
    void onWave();

private:
    struct Bubble
    {
        const char* picture;
        engine::Vec2 at;
        engine::Vec2 anchor;
        engine::Rect text;
        int size;
    };
    void say(engine::Node& where, const Bubble& bubble, const std::string& text);
    std::string getGoddessDialog() const;
    bool isInView() const;

    engine::Node& _strip;
    BattleScene& _fight;
    engine::Node* _goddess = nullptr; // where there is one to be defended
    std::vector<std::string> _lines;
    double _nextVoice = 0;
    int _voices = 0; // heard so far
};
