/*
 * Keeps the following pet's id as text in the device settings and looks the pet up in the session
 * at each call.
 */
#include "game/player/Follower.hpp"

#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/player/PetInfo.hpp"

#include <cstdlib>
#include <string>

static constexpr const char* key = "followPetID";

PlayerPetInfo* followingPet()
{
    const std::string chosen = engine::loop().settings.text(key, "");
    return app.GameSession->getPetInfo().getPet(std::atoi(chosen.c_str()));
}

void setFollowingPet(int pet_id)
{
    engine::loop().settings.set(key, pet_id ? std::to_string(pet_id) : "");
}
