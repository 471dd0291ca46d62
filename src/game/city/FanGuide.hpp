#pragma once

class MainScene;

// Shows a new player what the fans of buttons hold, one after the other, and from which level on.
// The tutorial hears when it is over.
void doNewHandBtnGuide(MainScene& city);
