/*
 * Ties the controls of one wave's row to the texts that the wave is stored as. Text fields and the
 * position button hold their own values, while the kind of appearance and the line are kept as
 * texts beside their check boxes. parseData spreads a wave over these, and exportData gathers it
 * again.
 */
#include "game/tools/UIEnemySetting.hpp"

#include "engine/TextField.hpp"

#include <fmt/format.h>

using namespace engine;

static constexpr const char* produceBoxes[]{"chk_scenecreate", "chk_lastwavedead",
                                            "chk_lastwaveappear", "chk_guanghangong"};
static constexpr const char* lineBoxes[]{"chk_enemyline1", "chk_enemyline2", "chk_enemyline3",
                                         "chk_enemyline4", "chk_enemyline5"};
// Where a wave's texts stand, by their place in it.
struct Box
{
    std::size_t index;
    const char* name;
    const char* whole = nullptr; // the title of one that has to hold a whole number
};
// Places 0, 5 and 6 are missing because they belong to the check boxes and the position button,
// which are read and filled separately.
static constexpr Box fields[]{{1, "txt_delay"},
                              {2, "txt_monsterid", "怪"},
                              {3, "txt_count", "×"},
                              {4, "txt_interval"},
                              {7, "txt_pos", "位"}};

// The row and the kind are held by reference and must outlive this object. The callbacks capture
// this, so the object must also stay at its address while the row can be touched.
UIEnemySetting::UIEnemySetting(Widget& row, const LevelEditorKind& kind, int wave)
    : row_(row),
      kind_(kind),
      wave_(wave)
{
    for (int i = 1; i <= 4; ++i) {
        auto& box = row.get<CheckBox>(produceBoxes[i - 1]);
        box.setVisible(i <= kind.produceTypes);
        box.onChange([this, i](bool ticked) {
            if (ticked) setProduceType(i);
        });
    }
    for (int i = 1; i <= 5; ++i) {
        auto& box = row.get<CheckBox>(lineBoxes[i - 1]);
        box.setVisible(i <= kind.enemyLines);
        box.onChange([this, i](bool ticked) {
            if (ticked) setEnemyLine(i);
        });
    }
    row.get("chk_guanghangong_title").setVisible(kind.produceTypes == 4);
    row.get<Button>("btn_usedefault").onTap([this] { place().setTitle("0"); });
    setProduceType(wave == 1 ? 1 : 3);
    setEnemyLine(1);
    setWave(wave);
}

// The ticked one can't be unticked.
void UIEnemySetting::tick(const char* const* boxes, int count, int ticked)
{
    // A number outside the range leaves the boxes unticked and enabled, so that one can be chosen.
    for (int i = 1; i <= count; ++i) {
        auto& box = row_.get<CheckBox>(boxes[i - 1]);
        box.setTicked(i == ticked);
        box.setEnabled(i != ticked);
    }
}

void UIEnemySetting::setProduceType(int type)
{
    tick(produceBoxes, kind_.produceTypes, type);
    if (type >= 1 && type <= kind_.produceTypes) type_ = std::to_string(type);
}

void UIEnemySetting::setEnemyLine(int line)
{
    tick(lineBoxes, kind_.enemyLines, line);
    if (line >= 1 && line <= kind_.enemyLines) line_ = std::to_string(line);
}

void UIEnemySetting::lockFirst()
{
    // In the first wave no box can be touched; in later ones only the first box is locked.
    for (int i = 1; i <= kind_.produceTypes; ++i)
        row_.get<CheckBox>(produceBoxes[i - 1]).setTouchEnabled(wave_ != 1 && i != 1);
}

void UIEnemySetting::setWave(int number)
{
    // Compares with the old number, so it has to come before wave_ changes. A wave that is first
    // already keeps the type it was read with.
    if (number == 1 && wave_ != 1) setProduceType(1);
    wave_ = number;
    row_.get<Button>("btn_wave").setTitle(std::to_string(number));
    lockFirst();
}

void UIEnemySetting::parseData(const WaveTexts& wave)
{
    setProduceType(wholeNumber(wave[0]).value_or(0));
    setEnemyLine(wholeNumber(wave[6]).value_or(0));
    // Stored after the setters, which keep only numbers that have a box. If a kind has 3 types and
    // the wave says 4, no box is ticked, yet 4 is exported again.
    type_ = wave[0];
    line_ = wave[6];
    place().setTitle(wave[5]);
    for (const auto& [index, name, whole] : fields) row_.get<TextField>(name).setText(wave[index]);
}

WaveTexts UIEnemySetting::exportData() const
{
    WaveTexts wave;
    wave[0] = type_;
    wave[5] = place().title();
    wave[6] = line_;
    for (const auto& [index, name, whole] : fields) wave[index] = row_.get<TextField>(name).text();
    return wave;
}

// In the other boxes whatever is no number means at once.
std::string UIEnemySetting::unread() const
{
    std::string boxes;
    for (const auto& [index, name, whole] : fields) {
        const std::string text = row_.get<TextField>(name).text();
        // Text that is no whole number in the count of wave 2 adds a line with 2, × and that text.
        // Fields without a title are passed over.
        if (whole && !wholeNumber(text))
            boxes += fmt::format("\n第{}波 {} “{}”", wave_, whole, text);
    }
    return boxes;
}
