// What the client asks the server about pets.

#include "game/pet/PetRequests.hpp"

#include "game/account/Rewards.hpp"
#include "game/net/Ask.hpp"
#include "game/player/Belongings.hpp"
#include "game/player/PetInfo.hpp"
#include "game/player/PlayerInfo.hpp"
#include "rules/Errors.hpp"

void PublicApi::Send_quest_PetList(Then<bool> then)
{
    const auto change = [](const pb::PetListResponse& reply) {
        // A reply without own pets leaves the known ones as they are; the null list and the total
        // are taken over in any case.
        if (!reply.ownpetlist().empty()) app.pets().setOwnPetList(reply.ownpetlist());
        app.pets().setNullPetList(reply.nullpetlist());
        app.pets().summon_total = reply.summon_total();
    };
    ask(api::PetAndItemList, nothing, change, then);
}

void PublicApi::Send_Quest_PetDetail(Then<bool> then)
{
    // Here an empty list does reach the player's pets, unlike in Send_quest_PetList.
    const auto change = [](const pb::PetDetailListResponse& reply) {
        app.pets().setOwnPetList(reply.ownpetlist());
    };
    ask(api::PetDetaile, nothing, change, then);
}

void PublicApi::Send_quest_PetMoodRecovery(int pet, Then<bool> then)
{
    const auto fill = [pet](pb::PetMoodRecoveryRequest& request) { request.set_pet_id(pet); };
    ask(api::PetMoodRecovery, fill, nothing, then);
}

void PublicApi::feedPet(int pet_id, int food, int num, Then<bool> then)
{
    // For a pet that is not in the list, pid and mood stay unset and the request still goes out.
    // fill refers to locals of this call and must run before it returns; change has its own copies
    // for the reply.
    const PlayerPetInfo* const pet = app.pets().getPet(pet_id);
    const auto fill = [&](pb::PetFeedRequest& request) {
        request.set_pet_id(pet_id);
        if (pet) request.set_pid(pet->pid);
        if (pet) request.set_mood(pet->mood);
        request.set_item_id(food);
        request.set_num(num);
    };
    const auto change = [=](const pb::PetFeedResponse& reply) {
        spendItem(food, num);
        // Looked up again by id, since the list may have been set anew while the request was under
        // way. The food is spent even if the pet is no longer found.
        if (PlayerPetInfo* const fed = app.pets().getPet(pet_id)) fed->setMood(reply.mood_after());
    };
    ask(api::PetFeed, fill, change, then);
}

void PublicApi::summonPet(const std::map<int, int>& materials,
                          Then<const pb::PetSummonResponse&> then)
{
    const auto fill = [&materials](pb::PetSummonRequest& request) {
        for (const auto& [item, num] : materials) {
            // A material may be in the map with a count of zero; it is left out of the request.
            if (num <= 0) continue;
            pb::DeltaItemPB& material = *request.add_itemlist();
            material.set_type(Consts::FastGoodsTypeDefine::TYPE_PET_ELF);
            material.set_item_id(item);
            material.set_num(num);
        }
    };
    // Holds its own copy of the materials, as the caller is free to clear its map before the reply
    // comes.
    const auto change = [materials](const pb::PetSummonResponse& reply) {
        // Nobody is left to hear it, and the server has taken nothing.
        if (reply.response().error() == error::allPetsHere) return;
        // Spent before the star is looked at: a failed summon costs its materials too.
        for (const auto& [item, num] : materials) spendItem(item, num);
        // A summon can fail: then there is no pet in the reply.
        const pb::PetPB& pet = reply.pet_info();
        if (pet.star() == 0) return;
        app.pets().addPet(pet);
        // Counted after addPet, so that the number takes in the new pet.
        app.pets().ownPetNum = static_cast<int>(app.pets().ownPetList.size());
        app.pets().nullPetList.erase(pet.pet_id());
        app.pets().summon_Success_petInfo = pet;
    };
    ask(api::PetSummon, fill, change, then);
}

void PublicApi::upgradePetSkill(int pet_id, const SkillData& skill, Then<bool> then)
{
    const PlayerPetInfo* const pet = app.pets().getPet(pet_id);
    const auto fill = [&](pb::PetSkillUpgradeRequest& request) {
        request.set_pet_id(pet_id);
        if (pet) request.set_pid(pet->pid);
        request.set_skill_id(skill.skill_id);
        request.set_index(skill.index);
        request.set_level(skill.level);
        request.set_spend_coin(skill.upgrade_coin);
    };
    const auto change = [pet_id](const pb::PetSkillUpgradeResponse& reply) {
        // What the reply says was spent counts here, not the upgrade_coin that was sent. The coins
        // go even if the pet is no longer in the list.
        app.GameSession->getPlayerInfo().delPlayerCoin(reply.spend_coin());
        PlayerPetInfo* const trained = app.pets().getPet(pet_id);
        if (!trained) return;
        // A pet has one active skill, so its level is enough; a passive one has to be named by its
        // id.
        if (reply.index() == pb::SkillPB::ACTIVE_1)
            trained->addActiveSkillLevel(reply.level_after());
        else
            trained->addPassiveSkillLevel(reply.skill_id(), reply.level_after());
    };
    ask(api::PetUpGrade, fill, change, then);
}
