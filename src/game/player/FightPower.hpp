#pragma once

class CardInfo;
class PlayerPetInfo;

// How strong a hero or a pet is, as one number that players compare. It is always the same for the
// same record, so that only a step forward ever changes it.
double getfightPower(const CardInfo& card);
double getfightPower(const PlayerPetInfo& pet);
