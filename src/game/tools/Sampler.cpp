/*
 * Builds a screen of five pages that show widgets, texts, drawings, shared pieces and heroes with
 * fixed sample values. The constructor fills the pages once, and the tabs afterwards only switch
 * which one is visible. Pieces that need widgets from the layout are held in optionals and made
 * during that setup, so callbacks may use them only after it.
 */
#include "game/tools/Sampler.hpp"

#include "engine/Armature.hpp"
#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "engine/Slider.hpp"
#include "engine/TableView.hpp"
#include "game/App.hpp"
#include "game/pieces/Goods.hpp"
#include "game/pieces/HeroCell.hpp"
#include "game/pieces/dataBar.hpp"
#include "game/player/GameData.hpp"
#include "game/scenes/UIRichText.hpp"
#include "game/tools/DrawingSamples.hpp"

#include <fmt/format.h>

#include <algorithm>

static constexpr int samplePages = 5;
static constexpr const char* tabTitles[samplePages] = {"部件", "文字", "绘图", "共用", "英雄"};

struct Hero
{
    const char* model;
    const char* name;
};
static constexpr Hero sampleHeroes[] = {
    {"045", "半吊子法师"}, {"101", "锅铲阿福"}, {"105", "青叶"}};

static constexpr const char* goods[] = {"item_40001.png", "equip_1201.png",  "item_70015.png",
                                        "equip_2102.png", "item_160005.png", "item_100021.png",
                                        "equip_3104.png", "item_150001.png"};

Sampler::Sampler(int page) : Screen("Sampler.ExportJson")
{
    get<Button>("button_exit").onTap([this] { exit(); });
    for (int i = 1; i <= samplePages; ++i) {
        auto& tab = get<Button>(fmt::format("tab_{}", i));
        tab.setTitle(tabTitles[i - 1]);
        tab.onTap([this, i] { showPage(i); });
    }
    setUpTexts();
    setUpMails();
    setUpHeroes();
    setUpGoods();
    setUpShared();
    addDrawingSamples(get<Widget>("page_3"));
    pieces_.emplace(get<Widget>("page_5"));
    showPage(page);
}

// With a number outside 1 to 5 nothing matches, so no page is visible and no tab is bright.
void Sampler::showPage(int page)
{
    for (int i = 1; i <= samplePages; ++i) {
        get(fmt::format("page_{}", i)).setVisible(i == page);
        get<Button>(fmt::format("tab_{}", i)).setBright(i == page);
    }
}

void Sampler::setUpTexts()
{
    constexpr Size room{300, 64};
    get("rich_back")
        .add(make<UIRichText>("<white>每天</><guildorange>4:00</><white>送</><blue>200钻石</>"
                              "<newline/><img>bulletin_time</><cyan>记得来领取</>",
                              22, room, 8))
        .setPosition(165, 46);
}

void Sampler::setUpMails()
{
    auto& list = get<ListView>("mail_list");
    joinHandle(list, get<Widget>("mail_handle"));
    list.onSelect([&list](int mail) {
        // The index of a mail starts at 0, the names of the marks at 1: choosing mail 0 hides
        // mail_new_1.
        list.get(fmt::format("mail_new_{}", mail + 1)).setVisible(false);
        // Going through the whole list sets the row chosen before back to plain without having to
        // remember it. A row that is no Image makes the cast throw.
        for (int i = 0; i < list.count(); ++i)
            dynamic_cast<Image&>(list.item(i))
                .setPicture(loop().pictures.frame(i == mail ? "row_on.png" : "row.png"));
    });
}

static std::shared_ptr<Armature> figure(const Hero& hero)
{
    // The file is loaded first, as the figure is then made by name alone: model 045 loads
    // hero/045/hero_045.ExportJson and makes hero_045.
    loop().armatures.load(fmt::format("hero/{0}/hero_{0}.ExportJson", hero.model));
    auto figure = make<Armature>(std::string("hero_") + hero.model);
    figure->play("idle");
    return figure;
}

void Sampler::setUpHeroes()
{
    // i numbers the places in the layout from 1, so another sample hero also needs its own
    // hero_place and hero_name there.
    for (int i = 1; const Hero& hero : sampleHeroes) {
        get(fmt::format("hero_place_{}", i)).add(figure(hero)).setScale(1.2f);
        get<Label>(fmt::format("hero_name_{}", i)).setText(hero.name);
        ++i;
    }
    paging_.emplace(get<PageView>("hero_pages"), get<Widget>("hero_signs"), 28);
}

void Sampler::setUpGoods()
{
    // A copy serves as the pattern for the cells, so quality_1 itself stays on the screen
    // untouched.
    const auto cell = copy(get<Widget>("quality_1"));
    auto& table = get<TableView>("goods_table");
    table.setCells(
        {100, 100}, [cell] { return copy(*cell); },
        [](Widget& good, int index) {
            // What a cell shows depends on its index alone: index 13 gets cell_4.png, the sixth of
            // the goods and the count 40.
            dynamic_cast<Image&>(good).setPicture(
                loop().pictures.frame(fmt::format("cell_{}.png", index % 5 + 1)));
            const auto kind = static_cast<std::size_t>(index) % std::size(goods);
            good.get<Image>("cell_icon").setPicture(loop().pictures.frame(goods[kind]));
            good.get<Label>("cell_count").setText(std::to_string(3 * index + 1));
        });
    table.reload(200);

    count_.emplace(get<Widget>("potions"));
    count_->setRange(1, 99);
}

static std::vector<Goods> someOfEverything()
{
    std::vector<Goods> all;
    for (const int kind : {Consts::RewardType::COIN, Consts::RewardType::CASH,
                           Consts::RewardType::EXP, Consts::RewardType::ENERGY})
        all.push_back(Goods::reward(kind, 0, 1500));
    for (const int soul : {100001, 100012, 100023, 100033}) all.push_back(Goods::item(soul, 5));
    for (const auto& [key, equip] : app.GameData->equips) {
        // Four rewards and four souls are already in, so at most 12 pieces of equipment follow.
        // The items after them have no such limit.
        if (all.size() >= 20) break;
        all.push_back(Goods::equip(equip.equip_id));
    }
    for (const auto& [key, item] : app.GameData->items) all.push_back(Goods::item(item.item_id, 2));
    return all;
}

// The pieces that screens are made of, filled with what the game has.
void Sampler::setUpShared()
{
    const auto all = someOfEverything();
    // The pattern leaves the page here, so it isn't seen beside the cells of the grid.
    const auto cell = std::static_pointer_cast<Widget>(get("shared_cell").remove());
    goods_.emplace(get<ScrollView>("shared_goods"), cell, 4, Size{122, 122});
    // The list is captured by value because the local one ends with this function, while goods_
    // stays with the screen.
    goods_->build(static_cast<int>(all.size()), [all](Widget& good, int index) {
        showGoods(good, all.at(static_cast<std::size_t>(index)));
    });

    int place = 0;
    // Hands out the places in the order of the calls: the five heroes take shared_hero_1 to 5, the
    // three pets 6 to 8.
    const auto next = [&]() -> Widget& {
        return get<Widget>(fmt::format("shared_hero_{}", ++place));
    };
    for (const int hero : {40001, 61005, 21012, 31023, 51030}) showHero(next(), hero, 28);
    for (const int pet : {9001, 9004, 9007}) showPet(next(), 3, pet, 12);

    // The callback looks up experience_ when it runs, not now; the bar is made only a few lines
    // below.
    auto& energy = get("page_4").add(dataBar::create("common_energy.png", "fill_orange.png",
                                                     [this] { experience_->grow(900); }));
    energy.setPosition(830, 68);
    energy.setMaxNumber(120);
    energy.setNowNumber(86);

    experience_.emplace(get<Widget>("shared_exp"), &get<Label>("shared_level"));
    experience_->show(40001, 12, 300);
    get<Button>("shared_grow").onTap([this] { experience_->grow(900); });
    // The text and the number for the bar are passed separately, so another value has to be
    // changed in both.
    showBar(get<Widget>("shared_attack"), "2180", Consts::AttPercent::one_atk(2180));
    showBar(get<Widget>("shared_health"), "61400", Consts::AttPercent::one_hp(61400));
}
