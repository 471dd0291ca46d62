#pragma once

class PlayerPetInfo;

// The pet that follows the hero through the city. Which one it is, the device remembers; a pet that
// the role doesn't own follows nobody.
PlayerPetInfo* followingPet();
void setFollowingPet(int pet_id); // 0 for none
