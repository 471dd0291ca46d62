/*
 * Plays a conversation line by line, the player on the left and everybody else on the right. A tap
 * on the layer or on the button calls step(), which has loadSpeaking() redraw names, pictures and
 * text, or closes the dialog after the last line and calls _ended.
 */
#include "game/hud/UIDialog.hpp"

#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/Portraits.hpp"
#include "game/scenes/UIRichText.hpp"

#include <fmt/format.h>

#include <cstdlib>
#include <utility>

static constexpr std::string_view hero = "main";
static constexpr std::string_view figure = "hero_"; // and the number of its model

UIDialog::UIDialog(define::Dialog lines, std::string playerName, Then<> ended)
    : Screen("Quest_Dialog_Layer.ExportJson"),
      dialogarray(std::move(lines)),
      _playerName(std::move(playerName)),
      _ended(std::move(ended))
{
    get<Widget>("Quest_Dialog_Layer").onTap([this] { step(); });
    get<Button>("nextBtn").onTap([this] { step(); });
    // The first line is read without a check, so the dialog needs at least one.
    loadSpeaking();
}

void UIDialog::setTitleName(const std::string& title)
{
    get<Label>("dialog_title_left").setText(title);
    get<Label>("dialog_title_right").setText(title);
}

void UIDialog::step()
{
    if (++presentnum < dialogarray.size()) return loadSpeaking();
    remove();
    _ended();
}

static int modelOf(std::string_view speaker)
{
    // Cuts off five characters without comparing them, so hero_027 gives 27. The player's own
    // "main" is too short and would make substr() throw, which is why callers sort it out first.
    return std::atoi(std::string(speaker.substr(figure.size())).c_str());
}

void UIDialog::loadSpeaking()
{
    const define::DialogLine& line = dialogarray[presentnum];
    const bool left = line.dialog_rolename == hero;
    setName(line.dialog_rolename);

    // The player's picture follows his main card, while others are found by model number, padded
    // to three digits: 27 becomes 027.
    const CardInfo& main = app.GameSession->getPlayerInfo().getMainCard();
    get<Image>(left ? "hero_speaking_image" : "monsterSpeaking_image")
        .setPicture(loop().pictures.file(
            left ? getHeroIconPath(main.getID(), heroIconType::half)
                 : getHeroIconPath(fmt::format("{:03}", modelOf(line.dialog_rolename)),
                                   heroIconType::half)));
    // The stage's name stands where nobody does.
    for (const char* const name : {"hero_speaking_image", "roleBgLeft", "dialog_title_right"})
        get(name).setVisible(left);
    for (const char* const name : {"monsterSpeaking_image", "roleBgRight", "dialog_title_left"})
        get(name).setVisible(!left);

    auto& place = get("dialog_info_label");
    // Without this each line would be laid over the one before.
    place.removeAllChildren();
    auto& text =
        place.add(make<UIRichText>("<white>" + line.dialog_info + "</>", 26, place.size(), 18));
    text.setPosition(place.size().width / 2, place.size().height / 2);
}

// Some figures go by a name that no card has.
static std::string nameOf(int model)
{
    static const std::map<int, const char*> known{
        {25, "嫦娥"}, {27, "貂蝉"}, {29, "辉夜姬"}, {38, "斯巴达"}, {999, "热心路人"}};
    // These names win over any card of the same model. Otherwise the first card with that model
    // gives its name, and the name stays empty if there is none.
    if (const auto name = known.find(model); name != known.end()) return name->second;
    for (const auto& [id, card] : app.GameData->cards)
        if (card.model_icon == model) return card.card_name;
    return "";
}

void UIDialog::setName(const std::string& speaker)
{
    if (speaker == hero)
        get<Label>("hero_nameleft").setText(_playerName);
    else
        get<Label>("hero_nameright").setText(nameOf(modelOf(speaker)));
}
