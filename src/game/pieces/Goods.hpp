#pragma once

#include "engine/Image.hpp"

#include <optional>
#include <string>

struct RewardRow;

// Something that can be owned, won or bought, as every screen shows it: a frame in the colour of
// its quality, an icon, and how many there are. The soul of a hero shows that hero with a mark over
// it.
struct Goods
{
    std::string name = {};
    std::string description = {};
    std::string icon = {};
    int quality = 0; // of equipment, 1 to 5
    int type = 0;    // of an item, see Consts::FastGoodsTypeDefine
    bool soul = false;
    int count = 1;

    // Kinds are those of pb::DefineRewardItem. What has no definition has no name.
    static Goods reward(int kind, int id, int count = 1);
    static Goods item(int id, int count = 1);
    static Goods equip(int id);
    static Goods of(const RewardRow& row);

    // Pages of skill books count as well.
    bool isSkillBook() const;
};

// For layouts that have parts of their own.
void showFrame(engine::Image& frame, const Goods& goods);
void showIcon(engine::Image& icon, const Goods& goods);

// Fills a copy of the fragment "cell". A single piece has no number, and skill books have a frame
// of their own.
void showGoods(engine::Widget& cell, const Goods& goods);

// An icon for something in the bag. Souls of heroes show the hero, with a mark over it.
struct GoodsIcon
{
    std::string picture;
    bool soul = false;
};

namespace PublicApi {

// Kinds are Consts::RewardType's.
std::string getRewardName(int kind, int id);
GoodsIcon getItemIcon(int item, const std::string& icon);
std::optional<GoodsIcon> getItemIconByIdAndType(int id, int kind);

} // namespace PublicApi
