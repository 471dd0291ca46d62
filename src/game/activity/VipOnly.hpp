#pragma once

class Screen;

// Tells somebody who isn't a VIP how to become one.
void askForVip(Screen& opener);
