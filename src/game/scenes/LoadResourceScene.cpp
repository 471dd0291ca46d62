#include "game/scenes/LoadResourceScene.hpp"

#include "engine/Guard.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "engine/Particles.hpp"
#include "engine/ProgressBar.hpp"
#include "game/App.hpp"
#include "game/common/Random.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/scenes/AssetManager.hpp"
#include "game/scenes/LoginScene.hpp"
#include "game/scenes/networkconnections.hpp"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <cmath>

// How long a question may stay without an answer before the player is asked, and how often.
static constexpr double patienceSeconds = 15;
static constexpr int mostRetries = 3;
static constexpr int retryTag = 5;
static constexpr float glowAhead = 25;

std::shared_ptr<LoadResourceScene> LoadResourceScene::create(const std::string& sceneType,
                                                             ResourceTable table,
                                                             std::function<void()> finished)
{
    return make<LoadResourceScene>(sceneType, std::move(table), std::move(finished));
}

LoadResourceScene::LoadResourceScene(std::string sceneType, ResourceTable table,
                                     std::function<void()> finished)
    : GameScene("LoadResourceScene"),
      layout_(add(make<Screen>("ui/LoadResBar/LoadResBar_1.json"))),
      sparks_(layout_.get("LOAD_BAR").add(make<Particles>("ui/LoadResBar/loading.plist"))),
      type_(std::move(sceneType)),
      finished_(std::move(finished))
{
    layout_.get<ProgressBar>("LOAD_BAR").setPercent(0);
    showTip();
    plan(table);
    updates_ = everyFrame([this] { update(); });
}

// The way into the city after a log-in is plain; all others have a picture and a tip for the
// player's level.
void LoadResourceScene::showTip()
{
    using namespace Consts::BackToMainScene;
    const auto way = app.GameSession->getEnterMainScentype();
    const bool fromFight =
        way == PVP || way == WorldBoss || way == MainScenEnterStage || way == NextSection;
    const bool tip =
        !app.MapEditor && !app.isGuideBattle && (type_ != Consts::SceneType::Main || fromFight);
    layout_.get("Image_loading_text").setVisible(tip);
    layout_.get("LRB_NAME").setVisible(tip);
    if (!tip) return;

    // A small bar over the tip, in place of the long one at the lower edge.
    auto& number = layout_.get<Label>("LOAD_NUM");
    TextStyle style = number.style();
    style.size = 22;
    number.setStyle(style);
    number.setPosition(861, 210);
    Node& bar = layout_.get("Panel_7");
    bar.setPosition(400, 165);
    bar.setScale(0.42f, 0.7f);

    static constexpr const char* pictures[]{"ui/LoadResBar/background_all.png",
                                            "ui/LoadResBar/background_panda.png",
                                            "ui/LoadResBar/background_snowqueen.png"};
    layout_.get<Image>("LRB_BG").setPicture(loop().pictures.file(pictures[Random::between(0, 2)]));
    const int level = app.GameSession->getPlayerInfo().level;
    const char* const band = level >= 1 && level <= 5     ? "1-5"
                             : level >= 6 && level <= 10  ? "6-10"
                             : level >= 11 && level <= 15 ? "11-15"
                                                          : "16-35";
    const auto& tips = loop().layouts.document("tips.json").at(band);
    const int drawn = Random::between(0, static_cast<int>(tips.size()) - 1);
    layout_.get<Label>("LRB_NAME").setText(tips.at(static_cast<std::size_t>(drawn)));
}

// The scene before has gone by now, and its pictures with it.
void LoadResourceScene::clearRes()
{
    loop().armatures.releaseAll();
    loop().pictures.releaseAll();
    loop().pictures.loadSheet("ui/common.plist"); // for boxes that open over this scene
}

void LoadResourceScene::plan(const ResourceTable& table)
{
    // Every kind takes its frames; one without anything takes a single one. What can't be loaded is
    // said on the console, and the game goes on without it.
    const auto each = [this](const auto& items, const auto& load) {
        for (const auto& item : items)
            steps_.push_back([this, load, item] {
                const std::size_t reading = reading_.size();
                guard([&] { load(item); });
                if (reading_.size() == reading) loadingCallBack();
            });
        if (items.empty()) steps_.emplace_back();
        total_ += items.size();
    };
    const auto texture = [this](const std::string& path) { addTexture(path); };
    const auto armature = [this](const ResourceTable::Armature& one) {
        loop().armatures.load(one.json);
        if (!one.png.empty()) addTexture(one.png);
    };
    const auto sheet = [this](const std::string& base) {
        loop().pictures.loadSheet(base + ".plist");
        addTexture(base + ".png");
    };
    const auto sound = [](const std::string& path) { loop().sound.preload(path); };
    each(table.image, texture);
    each(table.audio, [](const std::string&) {}); // music is read while it plays
    each(table.effect, sound);
    each(table.armature, armature);
    each(table.api, [this](const ResourceTable::Api& api) { ask(api); });
    each(table.plist, sheet);
    each(table.armaturex, armature);
    each(table.plistx, sheet);
    each(table.effectaudio, sound);
}

void LoadResourceScene::addTexture(const std::string& path)
{
    app.AssetManager->add(type_, path);
    loop().pictures.preload(path);
    if (loop().pictures.reading(path)) reading_.push_back(path);
}

void LoadResourceScene::update()
{
    if (next_ == 0) clearRes();
    countPictures();
    if (waiting_) return;
    if (loaded_ >= total_)
        loadFinished();
    else if (next_ < steps_.size())
        if (const auto& step = steps_[next_++]) step();
}

void LoadResourceScene::countPictures()
{
    const auto read = std::erase_if(
        reading_, [](const std::string& path) { return !loop().pictures.reading(path); });
    for (std::size_t i = 0; i < read; ++i) loadingCallBack();
}

// A refusal or a lost answer is heard of by nobody, so the scene waits only so long before it asks
// the player.
void LoadResourceScene::ask(const ResourceTable::Api& api)
{
    waiting_ = true;
    patience_.cancel();
    patience_ = after(patienceSeconds, [this, api] { offerRetry(api); });
    // A question that was asked again may be answered twice; by then it is another one's turn.
    const Then<> answered{this, [this, step = next_] {
                              if (step != next_) return;
                              waiting_ = false;
                              retries_ = 0;
                              patience_.cancel();
                              removeChild(retryTag);
                          }};
    api([answered] { answered(); });
}

void LoadResourceScene::offerRetry(const ResourceTable::Api& api)
{
    if (++retries_ > mostRetries) return loop().scenes.replace(createLoginScene());
    constexpr int aboveAll = 100;
    removeChild(retryTag);
    add(networkconnections::itemTip("加载失败", "服务器没有回应，再试一次？",
                                    [this, api] { ask(api); }),
        aboveAll, retryTag);
    // A box that is closed without an answer opens again.
    patience_ = after(patienceSeconds, [this, api] { offerRetry(api); });
}

void LoadResourceScene::loadingCallBack()
{
    const float percent =
        std::min(100.f * static_cast<float>(++loaded_) / static_cast<float>(total_), 100.f);
    layout_.get<Label>("LOAD_NUM")
        .setText(std::to_string(static_cast<int>(std::ceil(percent))) + "%");
    auto& bar = layout_.get<ProgressBar>("LOAD_BAR");
    bar.setPercent(percent - 2);
    const float end = bar.size().width * percent / 100;
    Node& light = layout_.get("guangying");
    light.setPosition(end - light.size().width / 2 + glowAhead, light.y());
    sparks_.setPosition(end, bar.size().height / 2);
}

void LoadResourceScene::loadFinished()
{
    updates_.cancel();
    std::exchange(finished_, {})();
}
