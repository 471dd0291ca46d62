/*
 * Maps the fields that the tools work with to the columns of the designers' workbooks. The tables
 * are constant and handed out as spans, so readers and editors loop over them instead of knowing
 * positions themselves. Cards have one table for three workbooks, and CardColumn::in picks the
 * column for a kind; skills and sections have a plain number for each field. When a workbook's
 * columns move, its table here has to follow.
 */
#include "game/tools/Columns.hpp"

// A field that the record lacks gives an empty text, so callers needn't check first, but they
// can't tell it from a cell whose text is empty.
std::string text(const Record& record, std::string_view field)
{
    const auto found = record.find(field);
    return found == record.end() ? "" : textOf(found->second);
}

// Takes the type without its star, as CardRow::card_type holds it. 0 to 999 are heroes, 1000 to
// 1999 mercenaries and 2001 to 9999 monsters; 2000 itself belongs to none. A whole role such as
// 30012 is out of range and gives none as well.
CardKind kindOf(int card_type)
{
    if (card_type < 0 || card_type == 2000 || card_type > 9999) return CardKind::none;
    return card_type <= 999 ? CardKind::hero : card_type < 2000 ? CardKind::npc : CardKind::monster;
}

// Turns the letters for that kind into a column number that counts from 1, so "B" is 2. Callers
// take 0 for a field that the kind doesn't have and must not read a cell with it.
int CardColumn::in(CardKind kind) const
{
    switch (kind) {
    case CardKind::hero: return columnOf(hero);
    case CardKind::npc: return columnOf(npc);
    case CardKind::monster: return columnOf(monster);
    default: return 0;
    }
}

// CardKind::none gets the monsters' workbook too, so callers sort it out beforehand.
const char* cardWorkbook(CardKind kind)
{
    switch (kind) {
    case CardKind::hero: return "主角 define_main_card.xlsx";
    case CardKind::npc: return "佣兵 define_npc_card.xlsx";
    default: return "怪物 define_monster_card.xlsx";
    }
}

// Field, title, its columns for main heroes, mercenaries and monsters, definition.
static constexpr CardColumn cards[]{
    {"card_name", "名称", "A", "A", "A"},
    {"hero_ID", "编号", "B", "B", "B"},
    {"head_icon", "头像", "C", "C", "C"},
    {"mianbanID", "面板", "D", "D", "D"},
    {"model_icon", "模型", "E", "E", "E"},
    {"style_ID", "样式", "", "", "F"},
    {"destory_sex", "破坏", "", "", "G"},
    {"carrer", "职业", "F", "", ""},
    {"monster_carrer", "职业", "", "F", "H"},
    {"sex", "性别", "G", "G", "I"},
    {"star", "星级", "H", "H", "J"},
    {"jinjiemubiao", "进阶目标", "I", "J", "L"},
    {"jinjiecailiao", "进阶材料", "J", "I", "K"},
    {"level", "等级", "K", "K", "M"},
    {"attack", "普通攻击", "L", "L", "N"},
    {"autoskill1", "自动技能1", "M", "M", "O"},
    {"autoskill2", "自动技能2", "N", "N", "P"},
    {"skill1", "主动技能1", "O", "", ""},
    {"skill2", "主动技能2", "P", "", ""},
    {"skill3", "主动技能3", "Q", "", ""},
    {"skill4", "主动技能4", "R", "", ""},
    {"beidongskill1", "被动技能1", "AT", "AP", ""},
    {"beidongskill2", "被动技能2", "AU", "AQ", ""},
    {"shuoming", "说明", "AS", "", ""},
    {"foundation_diaoluo", "掉落", "", "AO", "AQ"},
    {"attack_speed", "攻击间隔", "S", "O", "Q", "base_as"},
    {"move_speed", "移动速度", "T", "P", "R", "base_ms"},
    {"life_zizhi", "生命成长", "U", "Q", "S", "multi_hp"},
    {"attack_zizhi", "物攻成长", "V", "R", "T", "multi_pa"},
    {"mogongzihzi", "魔攻成长", "W", "S", "U", "multi_ma"},
    {"hujia_zizhi", "护甲成长", "X", "T", "V", "multi_arm"},
    {"mokang_zizhi", "魔抗成长", "Y", "U", "W", "multi_mr"},
    {"life", "生命", "Z", "V", "X", "base_hp"},
    {"py_attack", "物理攻击", "AA", "W", "Y", "base_pa"},
    {"magic_attack", "魔法攻击", "AB", "X", "Z", "base_ma"},
    {"hujia", "护甲", "AC", "Y", "AA", "base_arm"},
    {"mokang", "魔抗", "AD", "Z", "AB", "base_mr"},
    {"foundation_baoji", "暴击", "AE", "AA", "AC", "base_cs"},
    {"foundation_renxin", "韧性", "AF", "AB", "AD", "base_tgs"},
    {"foundation_mingzhong", "命中", "AG", "AC", "AE", "base_hit"},
    {"foundation_shanbi", "闪避", "AH", "AD", "AF", "base_avo"},
    {"foundation_pojia", "破甲", "AI", "AE", "AG", "base_arp"},
    {"foundation_pomo", "破魔", "AJ", "AF", "AH", "base_mrp"},
    {"foundation_huixue", "回血", "AK", "AG", "AI", "base_hp5"},
    {"foundation_xixue", "吸血", "AL", "AH", "AJ", "base_ld"},
    {"foundation_wumian", "物免", "AM", "AI", "AK", "base_pdr"},
    {"foundation_momian", "魔免", "AN", "AJ", "AL", "base_mdr"},
    {"foundation_wuchuan", "物穿", "AO", "AK", "AM", "base_pdrp"},
    {"foundation_mochuan", "魔穿", "AP", "AL", "AN", "base_mdrp"},
    {"foundation_bisha", "必杀", "AQ", "AM", "AO", "base_csb"},
    {"foundation_shouhu", "守护", "AR", "AN", "AP", "base_csr"},
};

// The numbers count from 1, and gaps such as 5 and 6 are columns that the table leaves out. A
// field is tied to its number, not to its place in this list.
static constexpr Column skills[]{
    {1, "skill_id", "编号"},
    {2, "level", "等级"},
    {3, "cname", "名称"},
    {4, "description", "说明"},
    {7, "player_level", "等级要求"},
    {8, "upgrade_cond", "升级条件"},
    {9, "cost_ap", "消耗"},
    {10, "cd", "冷却"},
};

// Nearly the same fields as in oldSections, but at other numbers: timesPerDay is 8 here and 6
// there. Each table fits only its own workbook.
static constexpr Column sections[]{
    {1, "section_id", "编号"},
    {2, "type", "类型"},
    {3, "chapter_id", "章节"},
    {4, "section_name", "名称"},
    {5, "map", "场景"},
    {6, "tmx_id", "地图"},
    {7, "goddess_id", "女神"},
    {8, "timesPerDay", "每日次数"},
    {9, "lvRequire", "等级要求"},
    {10, "energyRequire", "体力消耗"},
    {11, "remark", "备注"},
    {12, "drawType", "关卡大小"},
    {13, "winType", "胜利方式"},
    {15, "playSecond", "时限"},
    {16, "displayReward", "奖励"},
    {17, "dialog", "剧情"},
    {18, "hqInfo", "我方基地"},
    {19, "enemyHqInfo", "敌方基地"},
    {20, "heroBirthPosition", "主角出生点"},
    {21, "enemySetting", "怪物波次"},
    {22, "enemyLine", "怪物路线"},
    {23, "xpReward", "经验"},
};

// Has no tmx_id, goddess_id or heroBirthPosition, but a coinReward that the other table lacks. The
// distance between the two isn't constant, so one can't be computed from the other: winType is one
// column further left here, enemySetting three.
static constexpr Column oldSections[]{
    {1, "section_id", "编号"},
    {2, "type", "类型"},
    {3, "chapter_id", "章节"},
    {4, "section_name", "名称"},
    {5, "map", "场景"},
    {6, "timesPerDay", "每日次数"},
    {7, "lvRequire", "等级要求"},
    {8, "energyRequire", "体力消耗"},
    {9, "remark", "备注"},
    {10, "drawType", "关卡大小"},
    {12, "winType", "胜利方式"},
    {13, "playSecond", "时限"},
    {14, "displayReward", "奖励"},
    {15, "dialog", "剧情"},
    {16, "hqInfo", "我方基地"},
    {17, "enemyHqInfo", "敌方基地"},
    {18, "enemySetting", "怪物波次"},
    {19, "enemyLine", "怪物路线"},
    {20, "xpReward", "经验"},
    {21, "coinReward", "金币"},
};

// The table lives as long as the program, so the span and the texts in it may be kept. Columns
// with an empty definition are for the workbook alone; useCards passes over them.
std::span<const CardColumn> cardColumns()
{
    return cards;
}
std::span<const Column> skillColumns()
{
    return skills;
}
std::span<const Column> sectionColumns()
{
    return sections;
}
std::span<const Column> oldSectionColumns()
{
    return oldSections;
}
