/*
 * Builds a player out of a list of steps: a with-method stores a function that holds its
 * arguments, and join() makes the account and the role and then runs the functions on them in the
 * order of the calls. A step therefore sees what the ones before it did, and of two that set the
 * same value the later wins. withRecord() replaces the whole player, so it belongs before the
 * steps that are to change the saved one. The list stays as it is after join(), which is const.
 */
#include "rehearsal/SamplePlayer.hpp"

#include "server/goddess.hpp"
#include "server/heroes.hpp"
#include "server/login.hpp"
#include "server/mail.hpp"
#include "server/pet.hpp"
#include "server/player.hpp"

#include <algorithm>
#include <fstream>
#include <stdexcept>

using server::Belongings;
using server::Player;
using server::Server;
using Reward = pb::DefineRewardItem;

SamplePlayer& SamplePlayer::then(Step step)
{
    steps_.push_back(std::move(step));
    return *this;
}

SamplePlayer& SamplePlayer::withLevel(int level)
{
    // The arguments are captured by value, for the step runs in join(), long after this call has
    // returned.
    return then([=](Server& server, Player& player) {
        player.mutable_info()->set_level(level);
        // The level in the player's info and the card of the main hero are separate records. Both
        // are brought to the same number in one step, so that they agree.
        server::train(server.rules, *player.mutable_info()->mutable_maincard()->mutable_cardinfo(),
                      level);
    });
}

SamplePlayer& SamplePlayer::withStar(int star)
{
    return then([=](Server&, Player& player) {
        player.mutable_info()->mutable_maincard()->mutable_cardinfo()->set_star(star);
    });
}

SamplePlayer& SamplePlayer::withHero(int card_type, int star, int level)
{
    return then([=](Server& server, Player& player) {
        // A hero that is there already is taken as it is instead of being added twice. addHero()
        // gets the star for a new one, and set_star() below brings an old one to it as well.
        auto& hero = server::ownsHero(player, card_type)
                         ? server::heroOf(player, card_type)
                         : server::addHero(server.rules, player, card_type, star);
        hero.set_star(star);
        server::train(server.rules, hero, level);
    });
}

SamplePlayer& SamplePlayer::withSkill(int slot, int level, int card_type)
{
    // The main hero's number is copied into the step. Reading mainHero_ in there would hold on to
    // this object, and the steps in a copy of it would still look at the first one. A card_type of
    // 0 falls back on that number.
    return then([=, main = mainHero_](Server&, Player& player) {
        auto& hero = server::heroOf(player, card_type ? card_type : main);
        for (auto* const skills : {hero.mutable_active_skills(), hero.mutable_auto_skills()})
            for (auto& skill : *skills) {
                // The slot is looked for among the active and the automatic skills. If neither
                // list has it, the step changes nothing and reports nothing.
                if (skill.index() != slot) continue;
                skill.set_level(level);
                skill.set_is_unlocked(level > 0);
            }
    });
}

SamplePlayer& SamplePlayer::withSkillsUpTo(double share)
{
    const auto hold = [share](pb::CardPB& hero) {
        constexpr int easy = 3; // everybody finds the books for so many steps
        for (auto* const skills : {hero.mutable_active_skills(), hero.mutable_auto_skills()})
            for (auto& skill : *skills) {
                // With a share of 0.5 a skill at 20 comes to 10, one at 9 to 4, as the cast cuts
                // the fraction off, and one at 4 to 3, as easy is the floor. The min below keeps a
                // skill at 2 where it is, so that no skill is raised.
                const int reached = std::max(easy, static_cast<int>(share * skill.level()));
                skill.set_level(std::min(skill.level(), reached));
            }
    };
    return then([=](Server&, Player& player) {
        hold(*player.mutable_info()->mutable_maincard()->mutable_cardinfo());
        for (auto& hero : *player.mutable_info()->mutable_slavelist())
            hold(*hero.mutable_cardinfo());
    });
}

SamplePlayer& SamplePlayer::withPet(int pet_id, int star)
{
    return then([=](Server& server, Player& player) {
        server::addPet(server.rules, player, pet_id, star, server.now());
    });
}

SamplePlayer& SamplePlayer::withGoddess(int type, int level, int love)
{
    return then([=](Server&, Player& player) {
        auto& goddess = server::goddessOf(player, type);
        goddess.set_states(pb::GoddessInfo::Unlock);
        goddess.set_form(1);
        goddess.set_level(level);
        goddess.set_love(love);
    });
}

SamplePlayer& SamplePlayer::withRune(int rune_id, int star, int level)
{
    return then([=](Server& server, Player& player) {
        Belongings(server.rules, player).addRune(rune_id, star).set_level(level);
    });
}

SamplePlayer& SamplePlayer::withCoins(int coins)
{
    return then([=](Server&, Player& player) { player.mutable_info()->set_coin(coins); });
}

SamplePlayer& SamplePlayer::withDiamonds(int diamonds)
{
    return then([=](Server&, Player& player) { player.mutable_info()->set_cash(diamonds); });
}

SamplePlayer& SamplePlayer::withEnergy(int energy)
{
    return then([=](Server&, Player& player) { player.mutable_info()->set_energy(energy); });
}

SamplePlayer& SamplePlayer::withItem(int id, int num)
{
    return then([=](Server& server, Player& player) {
        Belongings(server.rules, player).give(Reward::PROP, id, num);
    });
}

SamplePlayer& SamplePlayer::withEquipment(int id, int level)
{
    return then([=](Server& server, Player& player) {
        Belongings(server.rules, player).give(Reward::EQPT, id, 1);
        // The level goes to the last piece in the list, so this counts on give() having just put
        // the new one there.
        player.mutable_equipment()->rbegin()->set_level(level);
    });
}

SamplePlayer& SamplePlayer::withWorn(int equip_id, int level, int card_type)
{
    return then([=, main = mainHero_](Server& server, Player& player) {
        server::putOn(server.rules, player, server::heroOf(player, card_type ? card_type : main),
                      equip_id, level);
    });
}

SamplePlayer& SamplePlayer::withClothes(int strength, int card_type)
{
    return then([=, main = mainHero_](Server& server, Player& player) {
        server::dress(server.rules, player, server::heroOf(player, card_type ? card_type : main),
                      strength);
    });
}

SamplePlayer& SamplePlayer::withLineUp(std::vector<int> card_types, int pet_id)
{
    return then([=](Server& server, Player& player) {
        pb::FormationPB lineUp;
        for (const int type : card_types) {
            // A hero who joins for the line-up has one star. One who is there keeps what earlier
            // steps gave him.
            if (!server::ownsHero(player, type)) server::addHero(server.rules, player, type, 1);
            auto& place = *lineUp.add_formation();
            // add_formation() has already made the list longer, so places count from 1: of two
            // heroes the first stands at 1, the second at 2.
            place.set_position(lineUp.formation_size());
            place.set_id(std::to_string(type));
        }
        const auto& pets = player.info().petlist();
        // A pet_id of 0 means no pet: none is added, but the 0 is still written below, which takes
        // out a pet that an earlier step had set. A pet that he has isn't added twice.
        if (pet_id && !std::ranges::count(pets, pet_id, &pb::PetPB::pet_id))
            server::addPet(server.rules, player, pet_id, 1, server.now());
        lineUp.set_pet_id(pet_id);
        player.mutable_info()->set_normal_def_pet_id(pet_id);
        auto& lineUps = *player.mutable_formation();
        for (auto* one :
             {lineUps.mutable_normal(), lineUps.mutable_arena(), lineUps.mutable_hell()})
            *one = lineUp;
    });
}

SamplePlayer& SamplePlayer::withMail(const std::string& title, std::vector<define::Reward> rewards)
{
    return then([=](Server& server, Player& player) {
        pb::MailInfo mail;
        mail.set_title(title);
        mail.set_content(title);
        for (const auto& reward : rewards) {
            auto& line = *mail.add_reward_list();
            line.set_type(reward.type);
            line.set_id(std::to_string(reward.id));
            line.set_num(reward.num);
        }
        server::sendMail(player, mail, server.now());
    });
}

SamplePlayer& SamplePlayer::withVip(int level)
{
    return then([=](Server& server, Player& player) {
        player.mutable_info()->set_vip(level);
        // The sum paid so far is set to what the rules ask for this rank, so that rank and sum fit
        // together.
        player.mutable_info()->set_accumulatedrecharge(
            static_cast<int>(server.rules.vips.get(level).cash));
    });
}

SamplePlayer& SamplePlayer::withStage(int section_id)
{
    return then([=](Server& server, Player& player) {
        const int type = server.rules.sections.get(section_id).type;
        // Up to this one means by number: stages of the same type with a smaller or equal
        // section_id, whatever their order in the table. Those of other types are left alone.
        for (const auto& [id, section] : server.rules.sections)
            if (section.type == type && section.section_id <= section_id) {
                auto& progress = (*player.mutable_sections())[section.section_id];
                progress.set_won(true);
                progress.set_star(3);
            }
    });
}

SamplePlayer& SamplePlayer::withRecord(const std::filesystem::path& file)
{
    Player saved;
    std::ifstream record(file, std::ios::binary);
    // The file is read now and not in join(), so a file that can't be opened or parsed throws
    // where it was named. The step carries the parsed player with it.
    if (!saved.ParseFromIstream(&record))
        throw std::runtime_error(file.string() + " holds no player");
    return then([saved](Server& server, Player& player) {
        // The new player is copied before he is overwritten, because his ids, ticket and name have
        // to survive. Without them the saved player's identity would stand in this account.
        const Player fresh = player;
        player = saved;
        player.set_server_id(fresh.server_id());
        player.set_ticket(fresh.ticket());
        // A fight that was open when the player was saved isn't carried over.
        player.clear_fight();
        player.mutable_info()->set_user_id(fresh.info().user_id());
        player.mutable_info()->set_player_id(fresh.info().player_id());
        player.mutable_info()->set_nickname(fresh.info().nickname());
        // Energy time and last visit begin at this server's now, not at the time of the save, so
        // the time between the two doesn't count as time away.
        player.mutable_info()->set_energy_update_time(static_cast<int>(server.now()));
        player.set_seen(server.now());
    });
}

SamplePlayer& SamplePlayer::withQuest(int quest_id, QuestState state)
{
    return then([=](Server& server, Player& player) {
        auto& quests = *player.mutable_quests();
        const auto& row = server.rules.quests.get(quest_id);
        // Follows passed_quest_id backwards until a quest has none. If 3 needs 2 and 2 needs 1,
        // asking for 3 marks 2 and then 1 as accepted and rewarded. A ring in the table would keep
        // this going for ever.
        for (int before = row.passed_quest_id.value_or(0); before;
             before = server.rules.quests.get(before).passed_quest_id.value_or(0)) {
            quests[before].set_accepted(true);
            quests[before].set_rewarded(true);
        }
        // The comparisons with > lean on the order in which QuestState lists its values, so a
        // change of that order changes what is accepted and paid here. INPROCESS, for one, isn't
        // above itself and leaves the quest unpaid.
        quests[quest_id].set_unlocked(state != QuestState::ISUNLOCK);
        quests[quest_id].set_accepted(state > QuestState::CANACCEPT);
        quests[quest_id].set_paid(state > QuestState::INPROCESS);
        quests[quest_id].set_rewarded(state == QuestState::NOTEXECUT);
    });
}

Player& SamplePlayer::join(Server& server, const std::string& name) const
{
    constexpr int featureGuides = 16; // see featureGuides.json
    auto& owner = server::addAccount(server, name, password);
    owner.set_server_id(1);
    auto& player = server::addRole(server, owner, 1, "小满", mainHero_);
    constexpr int tutorialIsOver = 1000;
    // Tutorial and guides are marked as done before the steps run. withRecord() therefore puts the
    // saved player's own marks in their place.
    player.mutable_info()->set_tutorialstep(tutorialIsOver);
    for (int id = 1; id <= featureGuides; ++id) player.mutable_info()->add_guiderecord(id);
    for (const auto& step : steps_) step(server, player);
    return player;
}
