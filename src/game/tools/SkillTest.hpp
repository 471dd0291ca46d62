#pragma once

class BattleScene;

// A button for each blow and each skill of the hero, so that a designer can see them one by one.
void createSkillBtn(BattleScene& fight);
