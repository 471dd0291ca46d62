#pragma once

class CardInfo;
class PlayerPetInfo;

// How strong one of the player's heroes or pets is, by the rules that the server has as well.
double getfightPower(const CardInfo& card);
double getfightPower(const PlayerPetInfo& pet);
