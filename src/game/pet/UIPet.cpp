/*
 * Runs the meadow screen, where the player spends five materials to summon a pet and opens the
 * pages of those he has. Holding a material button fills fiveCostItemNum through addMaterial until
 * the total that the server asks for is reached; nothing leaves the player's bag before the server
 * has answered. summon sends the choice, and heard sorts the reply into refusal, failure and
 * success, clears the choice and redraws. The pets, the total and the stock are read afresh from
 * the player's data at each redraw, so they must have been loaded before enter.
 */
#include "game/pet/UIPet.hpp"

#include "Pet.pb.h"
#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "engine/ProgressBar.hpp"
#include "game/App.hpp"
#include "game/guide/Guides.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pet/PetRequests.hpp"
#include "game/pet/Pets.hpp"
#include "game/pet/UIPetDetaile.hpp"
#include "game/pieces/Congratulations.hpp"
#include "game/pieces/Help.hpp"
#include "game/pieces/HeroCell.hpp"
#include "game/pieces/Looks.hpp"
#include "game/player/Follower.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PetInfo.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/scenes/Opening.hpp"
#include "rules/Errors.hpp"
#include "rules/Pet.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <array>

static constexpr double holdInterval = 0.1;

struct Element
{
    int item;
    const char* icon;
};
static constexpr std::array<Element, 5> elements{{{pet::elements[0], "cailiaojin.png"},
                                                  {pet::elements[1], "cailiaomu.png"},
                                                  {pet::elements[2], "cailiaoshui.png"},
                                                  {pet::elements[3], "cailiaohuo.png"},
                                                  {pet::elements[4], "cailiaotu.png"}}};

// The number of a button is the distance of its material from the first: with 500 as the first id,
// 502 gives Button_3. So the ids in elements must follow one another without a gap, in the order
// of the buttons.
static Button& buttonOf(UIPet& screen, int material)
{
    return screen.get<Button>(fmt::format("Button_{}", material - elements[0].item + 1));
}

void openPets(Screen& opener)
{
    auto screen = make<UIPet>();
    openOver(opener, screen, PublicApi::Send_quest_PetList, &UIPet::enter,
             {.shown = [&pets = *screen] { pets.guide(); }});
}

UIPet::UIPet() : Screen("Uipet.ExportJson")
{
    for (const Element& element : elements) {
        Button& button = buttonOf(*this, element.item);
        button.get<Image>("icon").setPicture(loop().pictures.frame(element.icon));
        button.onPress([this, &button](Press press, const Touch&) {
            button.get("glow").setVisible(press == Press::began);
            if (press != Press::began) return;
            // Each press starts again with steps of one; addMaterial raises the step while the
            // button is held.
            step_ = 1;
            QuestGuideDo(*this);
        });
        button.onHold(holdInterval, [this, item = element.item] { return addMaterial(item); });
    }
    for (int pet = pet::first; pet < pet::first + pet::all; ++pet)
        get<Button>(fmt::format("btn_pet_{}", pet)).onTap([this, pet] { openPet(pet); });
    get<Button>("Button_reset").onTap([this] { reset(); });
    get<Button>("Button_summon").onTap([this] { summon(); });
    get<Button>("Button_getpet").onTap([this] { get("Panel_success").setVisible(false); });
    get<Button>("Button_closefailed").onTap([this] { get("Panel_failed").setVisible(false); });
    get<Button>("Button_help").onTap([this] { openHelp(*this, "pets"); });
    get<Button>("Button_close").onTap([this] { exit(); });
}

void UIPet::enter()
{
    // reset comes last, because its refresh fills in the counts and sets the summon and reset
    // buttons by the choice, which is empty by then.
    showPets();
    checkComplete();
    reset();
}

void UIPet::guide()
{
    // What there is most of is what he can begin with.
    const auto most = std::ranges::max_element(
        elements, {}, [this](const Element& one) { return itemNum(one.item); });
    // With equal stocks the first in the table wins. The table is never empty, so there is always
    // an element to point at.
    const Rect material = placeOn(*this, buttonOf(*this, most->item));
    QuestGuideDo(123, 2, *this, material);
    toGuide("main_pet_icon", 1,
            {.Layer = this,
             .pos = Vec2{material.x + material.width / 2, material.y + material.height},
             .upOrDown = 2});
    // The guides from here on point at a pet that has come, so they need at least one.
    if (app.pets().getPetList().empty()) return;
    const int first = app.pets().getPetList().begin()->first;
    const Rect pet = placeOn(*this, get(fmt::format("btn_pet_{}", first)));
    QuestGuideDo(125, 2, *this, pet);
    QuestGuideDo(126, 2, *this, pet);
}

// --- Who is there

void UIPet::showPets()
{
    constexpr float middle = 86; // of a pet that is as high as its place
    for (int id = pet::first; id < pet::first + pet::all; ++id) {
        const PlayerPetInfo* const pet = app.pets().getPet(id);
        // The row for one star is used whatever star the pet has; an id without such a row keeps
        // its button as it was.
        const define::Pet* const row = app.GameData->pets.find(define::Pet::key(1, id));
        if (!row) continue;
        auto& button = get<Button>(fmt::format("btn_pet_{}", id));
        const Picture picture = loop().pictures.file(petPicture(*row, pet != nullptr));
        button.setPictures(picture);
        // A low one stands on its shadow as well.
        button.setPosition(button.x(), middle - picture.within(button.size()).y);
        button.setLook(pet ? Look::plain : Look::grey);
    }
}

// With all nine of them there is nobody left to call.
void UIPet::checkComplete()
{
    // Goes by ownPetNum and not by the size of the list, so that number has to be up to date
    // before this is called, as summonPet leaves it.
    const bool complete = app.pets().ownPetNum >= pet::all;
    for (const char* const part : {"Image_26", "Button_reset", "Button_summon"})
        get(part).setVisible(!complete);
    get("Image_26_0").setVisible(complete);
    for (const Element& element : elements)
        PublicApi::setButtonState(buttonOf(*this, element.item), !complete);
}

// --- What is to call the next one

int UIPet::itemNum(int material) const
{
    return app.GameSession->getPlayerInfo().itemNum(material);
}

int UIPet::summon_total_cost() const
{
    int total = 0;
    for (const auto& [material, num] : fiveCostItemNum) total += num;
    return total;
}

// The longer a button is held, the more each step adds.
bool UIPet::addMaterial(int material)
{
    // The first touch of a material puts it into the map with zero, and it may stay at zero if
    // there is no room. summonPet leaves such entries out.
    int& chosen = fiveCostItemNum[material];
    // Room is the smaller of what is left of the material and what the summon still takes: with 10
    // owned and 4 of them chosen, and 97 of 100 filled, it is min(6, 3) = 3.
    const int room =
        std::min(itemNum(material) - chosen, app.pets().summon_total - summon_total_cost());
    if (room > 0) {
        // Steps of a held button run 1, 2, 3, 4, which makes 10 after four of them; the last is
        // cut to the room, so neither the stock nor the total is exceeded.
        chosen += std::min(step_++, room);
        refresh();
    }
    if (room <= 0 || summon_total_cost() >= app.pets().summon_total) guideToSummon();
    return room > 0;
}

void UIPet::refresh()
{
    const int chosen = summon_total_cost();
    const int needed = app.pets().summon_total;
    for (const Element& element : elements) {
        const int owned = itemNum(element.item);
        // Shows what would be left beside what is owned: 3 chosen out of 10 read 7/10.
        buttonOf(*this, element.item)
            .get<Label>("count")
            .setText(fmt::format("{}/{}", owned - fiveCostItemNum[element.item], owned));
    }
    get<ProgressBar>("ProgressBar_summon").setPercent(chosen, needed);
    get<Label>("Label_summon").setText(fmt::format("{}/{}", chosen, needed));
    // Without the check for zero, a total that is not known yet would count as filled, since 0 >=
    // 0, and the button would be enabled.
    PublicApi::setButtonState(get<Button>("Button_summon"), needed > 0 && chosen >= needed);
    PublicApi::setButtonState(get<Button>("Button_reset"), chosen > 0);
}

void UIPet::reset()
{
    // step_ can stay as it is, because the next press sets it to 1.
    fiveCostItemNum.clear();
    refresh();
}

void UIPet::guideToSummon()
{
    if (std::exchange(guided_, true)) return;
    if (summon_total_cost() >= app.pets().summon_total) QuestGuideDo(123, 3, *this);
}

// --- The call

void UIPet::summon()
{
    // The choice stays on the screen while the request is under way; heard clears it.
    PublicApi::summonPet(fiveCostItemNum,
                         {this, [this](const pb::PetSummonResponse& reply) { heard(reply); }});
}

void UIPet::heard(const pb::PetSummonResponse& reply)
{
    // Taken out before agreed sees the reply. Nothing was spent in this case, so clearing the
    // choice brings the counts back to the full stock.
    if (reply.response().error() == error::allPetsHere) return reset();
    if (!agreed(reply)) return;
    // From here on the materials are gone whether or not a pet came, so the choice is dropped
    // before the outcome is looked at.
    reset();
    if (reply.pet_info().star() == 0) return showFailure(reply.pet_id());
    // A new pet becomes the follower at once, in place of the one before.
    setFollowingPet(reply.pet_info().pet_id());
    showPets();
    checkComplete();
    showSuccess(reply.pet_info());
}

void UIPet::showSuccess(const pb::PetPB& pet)
{
    auto& panel = get<Widget>("Panel_success");
    // Looked up by the star it came with. Without a row the picture and name stay as they were,
    // and the panel opens all the same.
    if (const define::Pet* const row =
            app.GameData->pets.find(define::Pet::key(pet.star(), pet.pet_id()))) {
        panel.get<Image>("Image_pet").setPicture(loop().pictures.file(petPicture(*row, true)));
        panel.get<Label>("Label_petName").setText(row->pet_name);
    }
    showStars(panel.get("stars"), pet.star());
    GameData::addCapBlurEffect(panel, [&panel] {
        panel.setVisible(true);
        congratulate(panel.get("Image_light"), panel.get("Image_word"));
    });
}

void UIPet::showFailure(int pet_id)
{
    constexpr int somebody = 9002;
    auto& panel = get<Widget>("Panel_failed");
    // A reply that names no pet, with id 0, shows pet 9002. The picture is the one for a pet that
    // is not owned.
    const define::Pet* const row =
        app.GameData->pets.find(define::Pet::key(1, pet_id ? pet_id : somebody));
    if (row)
        panel.get<Image>("Image_pet").setPicture(loop().pictures.file(petPicture(*row, false)));
    panel.setVisible(true);
}

void UIPet::openPet(int pet_id)
{
    QuestGuideDo(*this);
    // A pet that is not owned has no record for the pages to show, so the tap ends in a toast.
    if (app.pets().getPet(pet_id))
        openPetPages(*this, pet_id);
    else
        PublicApi::setErrorNoticeMessage("还没有得到本宠物");
}
