#include "game/bulletin/BulletinMessageBox.hpp"

#include "engine/Actions.hpp"
#include "engine/ScrollView.hpp"
#include "game/App.hpp"
#include "game/bulletin/BulletinManager.hpp"
#include "game/pieces/UIRichText.hpp"

static constexpr double stepSeconds = 5;
static constexpr float textSize = 26;
static constexpr float start = 1150;
static constexpr float way = 1022;

BulletinMessageBox::BulletinMessageBox() : Screen("ui/UIBulletin/UIBulletin_1.json")
{
    setVisible(false);
}

void BulletinMessageBox::starRunAction()
{
    if (steps_.active()) return;
    steps_ = every(stepSeconds, [this] { updateRunAction(); });
    updateRunAction();
}

void BulletinMessageBox::closeRunAction()
{
    steps_.cancel();
    setVisible(false);
}

void BulletinMessageBox::updateRunAction()
{
    const auto message = app.BulletinManager->getFirstGongGao();
    if (!message) return closeRunAction();
    setVisible(true);
    auto& panel = get<ScrollView>("pan");
    if (text_) text_->remove();
    auto& text = panel.add(make<UIRichText>(message->str, textSize, Size{980, 100}));
    text_ = &text;
    text.setAnchor({0, 0.5f});
    text.setPosition(start, message->posY);
    text.run(moveBy(stepSeconds, {-way, 0}));
}
