#pragma once

#include "game/quest/QuestInfo.hpp"
#include "server/Belongings.hpp"
#include "server/Server.hpp"

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

// A player who has come some way already, for tests and pictures to begin with:
//     Client client(player().withLevel(20).withHero(1003).withMail("你好"));
class SamplePlayer
{
public:
    explicit SamplePlayer(int mainHero) : mainHero_(mainHero) {}

    // The main hero's level. It has learnt what it can at that level.
    SamplePlayer& withLevel(int level);
    SamplePlayer& withStar(int star); // of the main hero
    SamplePlayer& withHero(int card_type, int star = 1, int level = 1);
    // How far a hero, or else the main hero, has brought the skill in a slot (pb::SkillPB::Index).
    // 0 has yet to be learnt.
    SamplePlayer& withSkill(int slot, int level, int card_type = 0);
    // Whoever is there by now has brought each skill as far as this share of what his level allows.
    SamplePlayer& withSkillsUpTo(double share);
    SamplePlayer& withPet(int pet_id, int star = 1);
    // She was called, and woken up to this level without a rune or a toy.
    SamplePlayer& withGoddess(int type, int level = 1, int love = 0);
    SamplePlayer& withRune(int rune_id, int star = 1, int level = 0);
    SamplePlayer& withCoins(int coins);
    SamplePlayer& withDiamonds(int diamonds);
    SamplePlayer& withEnergy(int energy);
    SamplePlayer& withItem(int id, int num = 1);
    SamplePlayer& withEquipment(int id, int level = 1);
    // Worn by the main hero, or by one of its own. It takes the place of a piece of its kind.
    SamplePlayer& withWorn(int equip_id, int level = 1, int card_type = 0);
    // Weapon, robe and boots of the best kind for its level, strengthened as far as this.
    SamplePlayer& withClothes(int strength, int card_type = 0);
    // Who fights beside the main hero in the campaign, in the arena and in hell, from the first
    // place on. Whoever is not there yet joins.
    SamplePlayer& withLineUp(std::vector<int> card_types, int pet_id = 0);
    SamplePlayer& withMail(const std::string& title, std::vector<define::Reward> rewards = {});
    SamplePlayer& withVip(int level);
    // Every stage of its type up to this one was won with all stars.
    SamplePlayer& withStage(int section_id);

    // Goes on where another player was saved, as rehearse --month does it.
    SamplePlayer& withRecord(const std::filesystem::path& file);

    // How far a quest is. Those of the story before it were rewarded.
    SamplePlayer& withQuest(int quest_id, QuestState state);

    // Registers the account and makes the player.
    server::Player& join(server::Server& server, const std::string& name = account) const;

    static constexpr const char* account = "sample";
    static constexpr const char* password = "pillows";

private:
    using Step = std::function<void(server::Server&, server::Player&)>;
    SamplePlayer& then(Step step);

    int mainHero_;
    std::vector<Step> steps_;
};

inline SamplePlayer player(int mainHero = 1)
{
    return SamplePlayer(mainHero);
}
