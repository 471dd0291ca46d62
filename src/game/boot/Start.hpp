#pragma once

// The way from Play to the first scene.

// Play was pressed: looks for an update, then loads the game and shows its first scene.
void pressPlay();

// Leads the player through the log-in again.
void restart();

// Another window has this player's files. Here nobody can play, and is told why.
void showSecondWindow();
