/*
 * Shows one hero at a time out of a fixed table and asks the server to make a role of the one on
 * show. The table's rows and the animated figures built from them share one order, so nowPage is
 * an index into both. Buttons and swipes go through turn, which moves nowPage and then has setPage
 * change the pictures; start sends the card type of that page with the name in the field. An
 * agreed reply leads into the city through RoleEntry, a refused one leaves the screen open for
 * another try.
 */
#include "game/login/MenuCharacterSelection.hpp"

#include "engine/Image.hpp"
#include "engine/Loop.hpp"
#include "game/common/PublicApi.hpp"
#include "game/common/RandName.hpp"
#include "game/common/Utils.hpp"
#include "game/login/LoginCommon.hpp"
#include "game/login/RoleEntry.hpp"
#include "game/login/ServerList.hpp"
#include "game/net/Ask.hpp"
#include "game/player/PlayerInfo.hpp"
#include "mox/Mox.hpp"

#include <fmt/format.h>

namespace {

// One hero to choose. The armature's number names both folder and file, so "008" is loaded from
// hero/008/hero_008.ExportJson and made as hero_008.
struct Page
{
    int card_type; // as the server knows the hero
    const char* armature;
    Vec2 offset;
    const char* card; // of its pictures
    Consts::Occupation::Value job;
};
// The mage has to stay last, because addFigures and shoot find the mage's figure through
// figures_.back().
constexpr Page pages[]{{1, "008", {15, 20}, "nz", Consts::Occupation::Warrior},
                       {4, "044", {0, 20}, "nl", Consts::Occupation::Hunter},
                       {5, "045", {-20, 20}, "nf", Consts::Occupation::Magic}};
constexpr int pageNum = static_cast<int>(std::size(pages));

// Marks a flying shot among the mage's children, so that setPage can take it away when another
// hero is shown.
constexpr int shotTag = 10001;
constexpr float swipeLength = 50;
constexpr float slide = 100;
constexpr double slideSeconds = 0.1;
constexpr int roleCreated = 1001; // for the channel's report

Picture picture(const char* folder, const char* card, const char* ending = "")
{
    return loop().pictures.file(fmt::format("selectHero/{}/{}{}.png", folder, card, ending));
}

} // namespace

MenuCharacterSelection::MenuCharacterSelection()
    : LoginScreen("MenuCharacterSelection", "RoleSelect.ExportJson")
{
    if (app.PlatformType != Consts::PlatformType::OWN)
        mox().RData->setNRegisterWithAccountID(
            {std::to_string(app.GameSession->getPlayerInfo().user_id), "unknown", "unknown",
             "unknown", loop().settings.text("servername")});
    // The figures have to exist before the page changes, since the change in setPage goes through
    // them. Direction 0 makes a slide of no length, so the first hero appears in place.
    addFigures();
    setPage(0);
    rollName();
    onTap("RollNameBtn", [this] { rollName(); });
    onTap("startGame", [this] { start(); });
    get<TextField>("rollName").onSubmit([this] { start(); });
    onTap("Button_17", [] { go<ServerList>(); });
    onTap("Button_pre", [this] { turn(-1); });
    onTap("Button_next", [this] { turn(1); });
    get("Panel_Layer").setTouchEnabled(true);
    get("Panel_Layer").onPress([this](Press press, const Touch& touch) { swipe(press, touch); });
}

void MenuCharacterSelection::addFigures()
{
    constexpr float size = 1.2f;
    Widget& holder = get("Image_hero_small");
    for (const Page& page : pages) {
        loop().armatures.load(fmt::format("hero/{0}/hero_{0}.ExportJson", page.armature));
        auto& figure = holder.add(make<Armature>(std::string("hero_") + page.armature));
        figure.setPosition(page.offset);
        // The negative width mirrors the figure; it is 1.2 times its size both ways.
        figure.setScale(-size, size);
        figure.setVisible(false);
        figure.play("idle", false);
        figures_.push_back(&figure);
        // The one that is shown does its best trick now and then; the others wait.
        figure.onMovement([this, &figure](MovementEvent event, const std::string& movement) {
            // Playing a movement starts one, so starts are passed over here. On other events the
            // shown hero goes from idle to skill_1 and from skill_1 back to idle, while a hidden
            // one goes on with idle.
            if (event == MovementEvent::start) return;
            const bool shown = figures_[static_cast<std::size_t>(nowPage)] == &figure;
            figure.play(shown && movement == "idle" ? "skill_1" : "idle", false);
        });
    }
    figures_.back()->onFrame([this](const FrameEvent& event) { shoot(event); });
}

// The mage's trick sends something flying: "fire=what,kind,from which bone".
void MenuCharacterSelection::shoot(const FrameEvent& event)
{
    constexpr int shockWave = 8;
    const std::string mark = "attack_mark";
    Armature& mage = *figures_.back();
    for (const std::string& entry : split(event.text, ";")) {
        if (!entry.starts_with("fire")) continue;
        // For "fire=ball,8,2" the fields are ball, 8 and 2, and the shot leaves from
        // attack_mark_2. Without a third field it leaves from attack_mark. A kind other than 8 is
        // skipped.
        const auto fields = split(entry.substr(entry.find('=') + 1), ",");
        if (fields.size() < 2 || fields[1] != std::to_string(shockWave)) continue;
        std::string from = fields.size() > 2 ? fields[2] : mark;
        if (!from.starts_with(mark)) from = mark + "_" + from;
        const Bone* const bone = mage.findBone(from);
        auto& shot = mage.add(make<Armature>(fields[0]), 999, shotTag);
        if (bone) shot.setPosition(bone->position());
        shot.onMovement([&shot](MovementEvent what, const std::string&) {
            if (what != MovementEvent::start) shot.remove();
        });
        shot.play(std::size_t{0});
    }
}

void MenuCharacterSelection::turn(int direction)
{
    // Adding pageNum keeps the sum from falling below zero, where % would give a negative index:
    // from page 0 a step of -1 gives (0 - 1 + 3) % 3 = 2, and from page 2 a step of 1 gives 0.
    nowPage = (nowPage + direction + pageNum) % pageNum;
    setPage(direction);
}

void MenuCharacterSelection::setPage(int direction)
{
    const Page& page = pages[nowPage];
    get<Image>("Image_hero_big").setPicture(picture("big_card", page.card));
    get<Image>("Image_hero_name").setPicture(picture("name_info", page.card));
    get<Image>("Image_hero_info").setPicture(picture("name_info", page.card, "-z"));
    // Runs halfway through the slide, when the holder is furthest out. The figure is looked up by
    // nowPage only then, so after two quick turns it is that of the later page. The reference to
    // page stays good, since the table lives as long as the program.
    const auto change = [this, &page] {
        for (Armature* const figure : figures_) {
            const bool shown = figure == figures_[static_cast<std::size_t>(nowPage)];
            figure->setVisible(shown);
            figure->play("idle", false);
            if (!shown) figure->removeChild(shotTag);
        }
        get<Image>("Image_hero_job")
            .setPicture(loop().pictures.frame(fmt::format("common_job_type{}.png", int{page.job})));
    };
    // Out by 100 in the direction of the step and back by the same, so the holder ends where it
    // began.
    const Vec2 way{slide * static_cast<float>(direction), 0};
    get("Image_hero_small")
        .run(sequence(moveBy(slideSeconds, way), call(change), moveBy(slideSeconds, way * -1)));
}

void MenuCharacterSelection::swipe(Press press, const Touch& touch)
{
    // A swipe is measured once, at its end, from where the touch began. Moving right by more than
    // 50 goes back a page, moving left by more than 50 goes forward, and anything shorter does
    // nothing.
    if (press != Press::ended && press != Press::cancelled) return;
    const float way = touch.at.x - touch.start.x;
    if (way > swipeLength) turn(-1);
    if (way < -swipeLength) turn(1);
}

void MenuCharacterSelection::rollName()
{
    get<TextField>("rollName").setText(RandName().rand());
}

void MenuCharacterSelection::start()
{
    // A second press or Enter while the request is out does nothing. The reply sets the flag anew:
    // a refusal clears it, an agreement leaves it set, so no second role is asked for while the
    // city opens.
    if (std::exchange(underWay_, true)) return;
    auto request = app.Proto->buildRequest(api::RegisterRole);
    request.set_server_id(app.GameSession->getServerID().value_or(0));
    request.set_nickname(get<TextField>("rollName").text());
    request.set_card_type(pages[nowPage].card_type);
    app.Proto->send(api::RegisterRole, request,
                    {this, [this](const pb::PlayerLoginResponse& reply) {
                         underWay_ = agreed(reply);
                         if (!underWay_) return;
                         const PlayerInfo& role = app.GameSession->getPlayerInfo();
                         LoginCommon::reportRole(role.user_id, role.level);
                         if (app.PlatformType == Consts::PlatformType::Tumo)
                             LoginCommon::reportTumo();
                         if (app.PlatformType == Consts::PlatformType::Rilv)
                             role.setPlayerExtDataRilv(roleCreated);
                         RoleEntry::openCity();
                     }});
}
