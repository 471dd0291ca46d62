#pragma once

#include "game/scenes/Screen.hpp"

#include <functional>
#include <memory>
#include <string>
#include <vector>

// Somebody speaks to the player, page by page, and may have an offer at the end.
class dialog : public Screen
{
public:
    enum class Type
    {
        talk = 1,
        errand = 2, // leads to where there is something to do
        reward = 3
    };
    struct Configuration
    {
        std::function<void()> callback; // takes up the offer
        struct
        {
            std::string tx; // the portrait's file
            std::string name;
            Type type = Type::talk;
        } info;
        std::vector<std::string> content; // the pages
    };

    static std::shared_ptr<dialog> create() { return make<dialog>(); }
    dialog();

    void creat_logUI(Configuration configuration);
    void Enter() { show(); }

private:
    void showPage();
    void turn();

    Configuration configuration_;
    std::size_t page_ = 0;
};
