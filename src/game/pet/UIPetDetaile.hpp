#pragma once

#include "game/pieces/Paging.hpp"
#include "game/scenes/Screen.hpp"

#include <vector>

class PlayerPetInfo;

// A page for each of the player's pets: what it is worth, what it can do and how it feels. Here it
// is fed and trained, and chosen to follow the hero through the city.
class UIPetDetaile : public Screen
{
public:
    // Opens at this pet; an id may begin with its star.
    explicit UIPetDetaile(int pet_id);

    // The pets' records have come.
    void ReceivePetDetaileInfo();
    void guide();

private:
    struct Page
    {
        int pet_id = 0;
        Widget* view = nullptr;
    };

    static PlayerPetInfo& petOf(const Page& page);
    Page& pageOf(int pet_id);
    void addPage(int pet_id);
    void showName();
    static void showWorth(const Page& page);
    static void showMood(const Page& page);
    static void showTime(const Page& page);
    static void showSkills(const Page& page);
    void showFood();
    void showFollower();

    void countDown();
    void askForMoods();

    void feed(int pet_id, int food);
    void buy(int food);
    void follow(int pet_id);
    void openSkill(int pet_id, int place);

    const int first_;
    const std::shared_ptr<Widget> template_;
    PageView& view_;
    Paging paging_;
    std::vector<Page> pages_;
    bool asking_ = false; // for moods that have grown
    int wait_ = 0;        // seconds until they are asked for again, after a refusal
    int pause_ = 0;
};

void openPetPages(Screen& opener, int pet_id);
