#include "game/guide/GuideHint.hpp"

#include "engine/Image.hpp"
#include "engine/Loop.hpp"
#include "game/scenes/UIRichText.hpp"

#include <fmt/format.h>

using namespace engine;

static constexpr int fontSize = 23;
static constexpr float lineGap = 4;
static constexpr float speakerWidth = 176; // what a speaker takes of the text's place

GuideHint::GuideHint()
{
    add(loop().layouts.load("UIGuide.ExportJson"));
}

void GuideHint::say(const std::vector<std::string>& lines, bool goesOnByTap)
{
    setVisible(true);
    get<Image>("Image_6").setVisible(goesOnByTap);
    std::string text;
    for (const std::string& line : lines) text += fmt::format("<white>{}</><newline/>", line);
    auto& place = get<Widget>("Panel_tex");
    place.removeAllChildren();
    const Size room{place.size().width - 2, place.size().height};
    place.add(make<UIRichText>(text, fontSize, room, lineGap))
        .setPosition(place.size().width / 2, place.size().height / 2 - 5);
}

void GuideHint::showSpeaker(const std::string& speaker)
{
    auto& portrait = get<Image>("Image_3");
    auto& name = get<Image>("Image_5");
    portrait.setPicture(loop().pictures.frame(fmt::format("common_guide_{}.png", speaker)));
    name.setPicture(loop().pictures.frame(fmt::format("common_guide_{}_name.png", speaker)));
    if (!portrait.visible()) {
        auto& place = get<Widget>("Panel_tex");
        place.setPosition(place.x() + speakerWidth, place.y());
        place.setSize({place.size().width - speakerWidth, place.size().height});
    }
    portrait.setVisible(true);
    name.setVisible(true);
}
