#include "rehearsal/SamplePlayer.hpp"

#include "server/heroes.hpp"
#include "server/login.hpp"
#include "server/mail.hpp"
#include "server/pet.hpp"
#include "server/player.hpp"

#include <algorithm>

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
    return then([=](Server& server, Player& player) {
        player.mutable_info()->set_level(level);
        server::train(server.rules, *player.mutable_info()->mutable_maincard()->mutable_cardinfo(),
                      level);
    });
}

SamplePlayer& SamplePlayer::withHero(int card_type, int star, int level)
{
    return then([=](Server& server, Player& player) {
        auto& hero = server::addHero(server.rules, player, card_type, star);
        server::train(server.rules, hero, level);
    });
}

SamplePlayer& SamplePlayer::withPet(int pet_id, int star)
{
    return then([=](Server& server, Player& player) {
        server::addPet(server.rules, player, pet_id, star, server.now());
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
        player.mutable_equipment()->rbegin()->set_level(level);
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
        player.mutable_info()->set_accumulatedrecharge(
            static_cast<int>(server.rules.vips.get(level).cash));
    });
}

SamplePlayer& SamplePlayer::withStage(int section_id)
{
    return then([=](Server& server, Player& player) {
        const int type = server.rules.sections.get(section_id).type;
        for (const auto& [id, section] : server.rules.sections)
            if (section.type == type && section.section_id <= section_id) {
                auto& progress = (*player.mutable_sections())[section.section_id];
                progress.set_won(true);
                progress.set_star(3);
            }
    });
}

Player& SamplePlayer::join(Server& server, const std::string& name) const
{
    auto& owner = server::addAccount(server, name, password);
    owner.set_server_id(1);
    auto& player = server::addRole(server, owner, 1, "小满", mainHero_);
    for (const auto& step : steps_) step(server, player);
    return player;
}
