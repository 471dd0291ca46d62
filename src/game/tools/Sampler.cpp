#include "game/tools/Sampler.hpp"

#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "engine/PageView.hpp"
#include "engine/ProgressBar.hpp"
#include "engine/Slider.hpp"
#include "engine/TableView.hpp"
#include "game/tools/DrawingSamples.hpp"

#include <fmt/format.h>

#include <algorithm>

static constexpr int pages = 3;
static constexpr const char* tabTitles[pages] = {"部件", "文字", "绘图"};

Sampler::Sampler(int page) : Screen("Sampler.ExportJson")
{
    get<Button>("button_exit").onTap([this] { exit(); });
    for (int i = 1; i <= pages; ++i) {
        auto& tab = get<Button>(fmt::format("tab_{}", i));
        tab.setTitle(tabTitles[i - 1]);
        tab.onTap([this, i] { showPage(i); });
    }
    setUpMails();
    setUpHeroes();
    setUpGoods();
    addDrawingSamples(get<Widget>("page_3"));
    showPage(page);
}

void Sampler::showPage(int page)
{
    for (int i = 1; i <= pages; ++i) {
        get(fmt::format("page_{}", i)).setVisible(i == page);
        get<Button>(fmt::format("tab_{}", i)).setBright(i == page);
    }
}

void Sampler::setUpMails()
{
    auto& list = get<ListView>("mail_list");
    joinHandle(list, get<Widget>("mail_handle"));
    list.onSelect([&list](int mail) {
        list.get(fmt::format("mail_new_{}", mail + 1)).setVisible(false);
        for (int i = 0; i < list.count(); ++i)
            dynamic_cast<Image&>(list.item(i))
                .setPicture(loop().pictures.frame(i == mail ? "row_on.png" : "row.png"));
    });
}

void Sampler::setUpHeroes()
{
    auto& heroes = get<PageView>("hero_pages");
    const auto mark = [this, &heroes] {
        get("page_now")
            .setPosition(get(fmt::format("page_dot_{}", heroes.currentPage() + 1)).position());
        get<Button>("previous").setBright(heroes.currentPage() > 0);
        get<Button>("next").setBright(heroes.currentPage() < heroes.count() - 1);
    };
    heroes.onTurn(mark);
    get<Button>("previous").onTap([&heroes] { heroes.scrollToPage(heroes.currentPage() - 1); });
    get<Button>("next").onTap([&heroes] { heroes.scrollToPage(heroes.currentPage() + 1); });
    mark();
}

void Sampler::setUpGoods()
{
    const auto cell = std::static_pointer_cast<Widget>(get("quality_1").remove());
    auto& goods = get<TableView>("goods_table");
    goods.setCells(
        {100, 100}, [cell] { return copy(*cell); },
        [](Widget& good, int index) {
            dynamic_cast<Image&>(good).setPicture(
                loop().pictures.frame(fmt::format("cell_{}.png", index % 5 + 1)));
            good.get<Label>("cell_count").setText(std::to_string(3 * index + 1));
        });
    goods.reload(200);

    auto& number = get<Label>("count_label");
    const auto change = [&number](int step) {
        const int count = std::stoi(number.text()) + step;
        if (count < 1 || count > 99) return false;
        number.setText(std::to_string(count));
        return true;
    };
    get<Button>("plus").onHold(0.1, [change] { return change(1); });
    get<Button>("minus").onHold(0.1, [change] { return change(-1); });
}
