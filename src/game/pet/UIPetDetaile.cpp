/*
 * Shows a page for each of the player's pets and lets him feed it, open its skills and choose the
 * follower. The pages are built once, when the pets' records have come; after that a Page holds
 * just an id and its view, and the record is looked up anew for each redraw, because every request
 * for details sets the list again. Actions end by redrawing what they may have changed: one page
 * for mood and skills, all pages for food and follower. A tick each second shows the time to the
 * next point of mood and asks the server when one is due.
 */
#include "game/pet/UIPetDetaile.hpp"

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
#include "game/pet/UIPetSkillUp.hpp"
#include "game/pieces/HeroCell.hpp"
#include "game/pieces/NumberText.hpp"
#include "game/pieces/TimeText.hpp"
#include "game/player/Follower.hpp"
#include "game/player/PetInfo.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/scenes/Opening.hpp"
#include "game/shop/UIShopBuyWin.hpp"
#include "rules/Pet.hpp"

#include <fmt/format.h>

#include <algorithm>

static constexpr int feedGuide = 125;
static constexpr int longestPause = 5;

struct Food
{
    int item;
    const char* button;
    const char* icon;
};
static constexpr Food foods[]{{pet::foods[0], "Button_add20", "cuichongfei_xiao.png"},
                              {pet::foods[1], "Button_add50", "cuichongfei_zhong.png"},
                              {pet::foods[2], "Button_add80", "cuichongfei_da.png"}};

void openPetPages(Screen& opener, int pet_id)
{
    auto screen = make<UIPetDetaile>(pet_id);
    // The details are requested on opening, and ReceivePetDetaileInfo builds the pages from them.
    // The guides are left for when the screen is shown.
    openOver(opener, screen, PublicApi::Send_Quest_PetDetail, &UIPetDetaile::ReceivePetDetaileInfo,
             {.shown = [&pages = *screen] { pages.guide(); }});
}

// An id that begins with its star loses it: 59003 % 10000 is 9003, and 9003 stays as it is. view_
// is declared before paging_ in the class and must stay so, since paging_ is built on it.
UIPetDetaile::UIPetDetaile(int pet_id)
    : Screen("Uipet_detaile.ExportJson"),
      first_(pet_id % 10000),
      template_(takeTemplate<Widget>("Panel_page01")),
      view_(get<PageView>("PageView_82")),
      paging_(view_, get<Widget>("paging"))
{
    paging_.onTurn([this] { showName(); });
    get<Button>("Button_back").onTap([this] { exit(); });
    get<Button>("Button_close").onTap([this] { exitAll(); });
}

void UIPetDetaile::guide()
{
    toGuide("Pet_Des", 1, {.Layer = this});
    QuestGuideDo(feedGuide, 3, *this);
    QuestGuideDo(trainGuide, 3, *this);
}

void UIPetDetaile::ReceivePetDetaileInfo()
{
    template_->setVisible(true);
    // Meant to run once: it adds pages without removing earlier ones, and starts the timer at its
    // end. Their order is that of the pet list.
    for (const auto& [id, pet] : app.pets().getPetList()) addPage(id);
    paging_.update();
    // If the pet asked for is not in the list, the view stays on the page it has.
    const auto first = std::ranges::find(pages_, first_, &Page::pet_id);
    if (first != pages_.end()) view_.setPage(static_cast<int>(first - pages_.begin()));
    showName();
    showFollower();
    showFood();
    // Started after the pages are there, as countDown goes through them.
    every(1, [this] { countDown(); });
}

PlayerPetInfo& UIPetDetaile::petOf(const Page& page)
{
    // The pet must still be in the player's list, since the pointer is not checked. The reference
    // is good until the list is set again, so callers fetch it anew and do not keep it over a
    // request.
    return *app.pets().getPet(page.pet_id);
}

UIPetDetaile::Page& UIPetDetaile::pageOf(int pet_id)
{
    // There must be a page for this pet, as the end of the list is not checked for. The callers
    // pass ids that addPage put into their own callbacks.
    return *std::ranges::find(pages_, pet_id, &Page::pet_id);
}

void UIPetDetaile::addPage(int pet_id)
{
    auto& view = view_.push(copy(*template_));
    // Pushed to both in step, so that an index in pages_ is also the page number in view_;
    // showName and the jump to the first pet rely on this.
    pages_.push_back({pet_id, &view});
    for (const Food& food : foods) {
        auto& button = view.get<Button>(food.button);
        button.get<Image>("food_icon").setPicture(loop().pictures.frame(food.icon));
        button.onPress([&button](Press press, const Touch&) {
            button.get("Image_focus").setVisible(press == Press::began);
        });
        // The callbacks keep the pet's id and not its Page, because pages_ may move its entries
        // when the next one is added.
        button.onTap([this, pet_id, item = food.item] { feed(pet_id, item); });
    }
    for (int place = 1; place <= petSkills; ++place)
        view.get<Widget>(fmt::format("Image_skill_{}", place)).onTap([this, pet_id, place] {
            openSkill(pet_id, place);
        });
    view.get<Button>("Button_pet_follow_state").onTap([this, pet_id] { follow(pet_id); });
    showWorth(pages_.back());
    showMood(pages_.back());
    showSkills(pages_.back());
}

void UIPetDetaile::showName()
{
    const auto now = static_cast<std::size_t>(view_.currentPage());
    // A page number outside the list, as when there are no pets, gives an empty name.
    const define::Pet* const row = now < pages_.size() ? petOf(pages_[now]).define : nullptr;
    get<Label>("Label_petName").setText(row ? row->pet_name : "");
}

// --- What it is worth

void UIPetDetaile::showWorth(const Page& page)
{
    constexpr double longestBar = 20'000; // where they are full
    const PlayerPetInfo& pet = petOf(page);
    Widget& view = *page.view;
    view.get<Label>("Label_level").setText(fmt::format("{}级", pet.level));
    showStars(view, pet.star, "Image_ystar_#");
    // Level and stars come from the pet's own record; everything below needs its row and is left
    // as it was without one.
    if (!pet.define) return;
    const define::Pet& row = *pet.define;
    // Type 1 attacks with the pa values, the others with ma. Each value grows with the level: 12.5
    // a level on a base of 100 makes 137.5 at level 3.
    const bool strong = row.pet_type == 1;
    const struct
    {
        const char* label;
        const char* bar;
        double value;
    } lines[]{
        {"Label_attack", "ProgressBar_atk",
         strong ? row.multi_pa * pet.level + row.base_pa : row.multi_ma * pet.level + row.base_ma},
        {"Label_def", "ProgressBar_def",
         (row.multi_arm + row.multi_mr) * pet.level + row.base_arm + row.base_mr},
        {"Labe_hp", "ProgressBar_hp", row.multi_hp * pet.level + row.base_hp}};
    for (const auto& line : lines) {
        // The fraction is cut off for the label, so 137.5 reads 137, while the bar takes the whole
        // value against 20000.
        view.get<Label>(line.label).setText(addStringSpace(static_cast<std::int64_t>(line.value)));
        view.get<ProgressBar>(line.bar).setPercent(line.value, longestBar);
    }
    view.get<Image>("Image_petIcon").setPicture(loop().pictures.file(petPicture(row, true)));
    showPetType(view.get<Image>("Image_petType"), row.pet_type);
}

// --- How it feels

void UIPetDetaile::showMood(const Page& page)
{
    constexpr Color white{255, 255, 255, 255};
    constexpr Color red{255, 138, 120, 255}; // on slate
    const PlayerPetInfo& pet = petOf(page);
    Widget& view = *page.view;
    // Sulking comes before fighting in the status below: the main pet, too, is shown as unable to
    // fight while its mood is under the minimum.
    const bool sulks = pet.mood < Consts::petMinMood;
    view.get("feeling_under_XX").setVisible(sulks);
    view.get<Label>("Label_txt").setText(fmt::format("心情低于{}", Consts::petMinMood));
    const PlayerPetInfo* const fighting = app.GameSession->getMainPet();
    auto& status = view.get<Label>("Label_status");
    status.setText(sulks                                        ? "无法出战"
                   : fighting && fighting->pet_id == pet.pet_id ? "出战"
                                                                : "未出战");
    status.setColor(sulks ? red : white);
    view.get<Label>("Label_feeling_num").setText(std::to_string(pet.mood));
    view.get<ProgressBar>("ProgressBar_feeling").setPercent(pet.mood, Consts::petMaxMood);
    showTime(page);
}

void UIPetDetaile::showTime(const Page& page)
{
    // A full mood has nothing to wait for, so the clock and its picture go.
    const bool recovers = petOf(page).mood < Consts::petMaxMood;
    page.view->get("Image_169").setVisible(recovers);
    page.view->get("Label_timer").setVisible(recovers);
    constexpr int hour = 3600;
    // Just the part within the hour is shown: 3725 seconds would show as 125.
    page.view->get<Label>("Label_timer")
        .setText(minutesText(petOf(page).recover_mood_next_time % hour));
}

void UIPetDetaile::countDown()
{
    bool due = false;
    for (Page& page : pages_) {
        PlayerPetInfo& pet = petOf(page);
        // A pet in full mood is passed over; its timer was hidden when the mood was drawn.
        if (pet.mood >= Consts::petMaxMood) continue;
        showTime(page);
        if (pet.recover_mood_next_time > 0) continue;
        // Only the last point is added here. With a maximum of 100, a pet at 99 is set to 100
        // without a request, while one at 98 needs the server's new mood and time.
        if (pet.mood + 1 < Consts::petMaxMood) {
            due = true;
        } else {
            pet.setMood(Consts::petMaxMood);
            showMood(page);
        }
    }
    // Counted down before the check: after a refusal that set wait_ to 2, the next tick leaves 1,
    // and the one after it asks again.
    if (wait_ > 0) --wait_;
    if (due && !asking_ && wait_ == 0) askForMoods();
}

// One question for all who have waited long enough. After a refusal it takes longer each time until
// the next.
void UIPetDetaile::askForMoods()
{
    // Keeps the ticks from sending a second request while this one is open.
    asking_ = true;
    PublicApi::Send_Quest_PetDetail({this, [this](bool agreed) {
                                         asking_ = false;
                                         // Refusals in a row wait 1, 2, 3, 4 and then 5 seconds
                                         // each time; one good reply brings the pause back to 0.
                                         pause_ = agreed ? 0 : std::min(pause_ + 1, longestPause);
                                         wait_ = pause_;
                                         if (!agreed) return;
                                         // The reply brings the records of all pets, so every page
                                         // is redrawn and not just those that were due.
                                         for (const Page& page : pages_) showMood(page);
                                     }});
}

// --- Its food

void UIPetDetaile::showFood()
{
    // The stock belongs to the player and not to a pet, so each page shows the same numbers and
    // all have to follow a change.
    for (const Page& page : pages_)
        for (const Food& food : foods)
            page.view->get<Button>(food.button)
                .get<Label>("Label_itemNum")
                .setText(std::to_string(app.GameSession->getPlayerInfo().itemNum(food.item)));
}

void UIPetDetaile::feed(int pet_id, int food)
{
    const PlayerPetInfo& pet = petOf(pageOf(pet_id));
    if (food == foods[0].item) toGuide("Pet_Des", 2, {.Layer = this});
    // Mood is checked before the stock, so a pet that needs no food does not lead the player to
    // the shop. The limit for feeding is petItemMaxMood, apart from the petMaxMood up to which the
    // bar and the timer go.
    if (pet.mood >= Consts::petItemMaxMood)
        return PublicApi::setErrorNoticeMessage(
            (pet.define ? pet.define->pet_name : "") + "现在的心情很好，时刻准备出击！", "#WHEAT");
    // Without any of this food the tap opens the window to buy it, and nothing is fed.
    if (app.GameSession->getPlayerInfo().itemNum(food) == 0) return buy(food);
    // One piece for each tap. The reply finds the page again by id and does not use the reference
    // from above, which may be out of date by then.
    PublicApi::feedPet(pet_id, food, 1, {this, [this, pet_id](bool fed) {
                                             if (!fed) return;
                                             showMood(pageOf(pet_id));
                                             showFood();
                                             QuestGuideDo(feedGuide, 4, *this);
                                         }});
}

void UIPetDetaile::buy(int food)
{
    auto window = make<UIShopBuyWin>(shopMessage(food));
    // Buying changes the stock, so the numbers on the pages are drawn again.
    window->setCallback([this] { showFood(); });
    openOver(*this, window, {.hidesOpener = false});
}

// --- Who follows the hero

void UIPetDetaile::showFollower()
{
    const PlayerPetInfo* const follower = followingPet();
    for (const Page& page : pages_) {
        // With no follower at all, every page gets gs.png.
        const bool follows = follower && follower->pet_id == page.pet_id;
        page.view->get<Image>("Image_text")
            .setPicture(loop().pictures.frame(follows ? "fy.png" : "gs.png"));
    }
}

void UIPetDetaile::follow(int pet_id)
{
    const PlayerPetInfo* const before = followingPet();
    // A tap on the pet that already follows sets 0, so that none does; a tap on another puts it in
    // place of the former.
    setFollowingPet(before && before->pet_id == pet_id ? 0 : pet_id);
    // All pages are redrawn, because the former follower's button changes as well.
    showFollower();
}

// --- What it can do

void UIPetDetaile::showSkills(const Page& page)
{
    for (int place = 1; place <= petSkills; ++place) {
        auto& slot = page.view->get<Widget>(fmt::format("Image_skill_{}", place));
        // A pet may lack a passive skill; its slot is hidden then, and shown again if a later
        // redraw finds one.
        const SkillData* const skill = petSkill(petOf(page), place);
        slot.setVisible(skill != nullptr);
        if (!skill) continue;
        const bool known = skill->is_unlocked == 1;
        auto& icon = slot.get<Image>("Image_skill");
        icon.setPicture(known ? loop().pictures.frame(skill->skillIconPath())
                              : loop().pictures.file(skill->skillunlockIconPath()));
        // The sign for training needs both: a skill still locked does not show it, even if coins
        // could raise it.
        slot.get("Image_promote").setVisible(known && skill->can_upgrade_by_coin == 1);
        slot.get<Label>("Label_skillLV").setText(fmt::format("{}级", skill->level));
        slot.get<Label>("Label_skillname").setText(skill->getSkillName());
    }
}

void UIPetDetaile::openSkill(int pet_id, int place)
{
    QuestGuideDo(*this);
    const SkillData* const skill = petSkill(petOf(pageOf(pet_id)), place);
    // Checked before the popup is made, so that it opens just for a skill that is there and
    // unlocked.
    if (!skill || skill->is_unlocked != 1) return PublicApi::setErrorNoticeMessage("暂未解锁");
    // The popup gets ids and not the pointer, which leads into the pet's record: the request below
    // sets those records anew. Its callback redraws the skills of this one page.
    auto popup =
        make<UIPetSkillUp>(pet_id, skill->skill_id, [this, pet_id] { showSkills(pageOf(pet_id)); });
    // Other lists know pets without what their lessons cost.
    openOver(
        *this, popup, PublicApi::Send_Quest_PetDetail, &UIPetSkillUp::initSkillPromote,
        {.hidesOpener = false, .shown = [&popup = *popup] { QuestGuideDo(trainGuide, 4, popup); }});
}
