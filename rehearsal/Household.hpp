#pragma once

#include "game/App.hpp"
#include "game/net/Proto.hpp"
#include "rehearsal/Client.hpp"

#include <optional>
#include <vector>

// What a player does between his fights: he takes what waits for him, and makes the best of what he
// owns. The server is asked without a screen, so the client has to log in anew to know of it.
class Household
{
public:
    explicit Household(Client& client) : client_(client) {}

    // Everything, until there is nothing left to do with what is there.
    void keep();

    // For yuan: the pack for one, the first two of diamonds, and the month's card.
    void payOnce();
    // Eats what is in the bag, or else buys it for so many diamonds at most. Returns whether there
    // was something.
    bool eat(int diamonds);
    bool buy(int goods, int num = 1, int spare = 0); // leaves so many diamonds

    // The main hero's card type, and those of his line-up.
    std::vector<int> company() const;
    const pb::CardPB& hero(int card_type) const;
    // How far the main hero's skills are.
    struct Skills
    {
        int levels = 0;  // all six together
        int missing = 0; // books, for the next step
    };
    Skills skills() const;
    int helpers() const;    // levels of his mercenaries' skills
    int friends() const;    // pets, and levels of goddesses and of their runes
    int wantedBook() const; // that the next step lacks, or else always takes
    // How many of the main hero's books he has had so far.
    int books() const;

private:
    struct Step // of a skill
    {
        pb::SkillPB skill;
        define::SkillUpgrade price;
    };
    // What a hero could learn at his level, the cheapest first.
    std::vector<Step> stepsOf(int card_type) const;
    int missingFor(const Step& step) const; // books

    // What the server answers, unless it refuses.
    template <class Request, class Reply, class Fill>
    std::optional<Reply> ask(const api::Entry<Request, Reply>& entry, Fill fill)
    {
        Request request = app.Proto->buildRequest(entry);
        fill(request);
        const auto answer =
            client_.server().handle(std::string(entry.path), request.SerializePartialAsString());
        Reply reply;
        if (!reply.ParsePartialFromString(answer.body) || reply.response().result() != 1) return {};
        return reply;
    }
    int count(int item) const;

    void makeRoom();
    void collect();
    void open();
    void drink();
    void recruit();
    void lineUp();
    void dress(int hero);
    bool learn(int hero);
    void raiseStar(int hero);
    void strengthen();
    void draw();
    void redeemScore();
    void callPets();
    void pleaseGoddesses();
    void growRunes();
    int goddessLevel(int type) const; // 0 until she has come
    bool canSpare(int diamonds) const;
    void buyBooks(int hero);
    void buyClothes(int hero);
    void buyTreats();
    void fetchQuests();

    Client& client_;
};
