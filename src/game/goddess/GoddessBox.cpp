/*
 * Fills the common layout of a box: a shelf of things, two lines of text, a price and a confirm
 * button. A derived box calls the helpers from its constructor and sends its request on confirm
 * with answer() as the receiver. A yes closes the box and then tells the opener; a no leaves it
 * open, so the player can try again.
 */
#include "game/goddess/GoddessBox.hpp"

#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/pieces/NumberText.hpp"

GoddessBox::GoddessBox(const char* title)
    : Screen("UIGoddessUnlock.ExportJson"),
      shelf_(get<Widget>("list"), "listview_main", takeTemplate<Widget>("panel_toy"))
{
    get<Image>("image_title").setPicture(loop().pictures.frame(title));
    get<Button>("button_close").onTap([this] { exit(); });
}

void GoddessBox::showThings(const std::vector<Thing>& things)
{
    // The list is only borrowed, so the cells have to be filled before show returns, as the shelf
    // does.
    shelf_.show(static_cast<int>(things.size()), [&things](Widget& cell, int index) {
        const Thing& thing = things.at(static_cast<std::size_t>(index));
        cell.get<Image>("image_toy").setPicture(loop().pictures.any(thing.icon));
        cell.get<Label>("label_name").setText(thing.name);
        cell.get<Label>("label_num").setText(thing.count);
        // With 0 stars the whole row is hidden, which suits things that have no grade.
        cell.get("stars").setVisible(thing.stars > 0);
        lightStars(cell, thing.stars);
        cell.onTap(thing.onTap);
    });
}

void GoddessBox::say(const std::string& what, const std::string& question)
{
    get<Label>("label_des_1").setText(what);
    get<Label>("label_des_2").setText(question);
}

void GoddessBox::showPrice(int price, const char* icon)
{
    get("image_confirm").setVisible(false);
    get("price").setVisible(true);
    get<Image>("image_cost").setPicture(loop().pictures.frame(icon));
    get<Label>("label_cost").setText(addStringSpace(price));
}

void GoddessBox::onConfirm(std::function<void()> act)
{
    get<Button>("button_confirm").onTap(std::move(act));
}

// Told last: whoever asked may close the box in the answer.
Then<bool> GoddessBox::answer()
{
    return {this, [this](bool yes) {
                if (!yes) return;
                // Copied first, because the box and its done_ may be gone after exit().
                const auto done = done_;
                exit();
                done();
            }};
}
