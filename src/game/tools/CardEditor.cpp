/*
 * An editor for cards and their skills. Cards are read from one workbook for each kind into
 * cards_; listed_ points to those that pass the current filter, and showing_ to the one in the
 * text fields. Typed text lives only in the fields until storeRole or storeSkill takes it, so
 * these must run before other content is shown. storeRole writes to the record, the workbook and
 * the game's definitions, storeSkill to the definitions alone. What the definitions can't read
 * gathers in unread_, which tellUnread reports. Only save writes to disk; going to battle just
 * stores.
 */
#include "game/tools/CardEditor.hpp"

#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/player/GameData.hpp"
#include "game/scenes/GameScene.hpp"

#include <fmt/format.h>

#include <algorithm>

static constexpr Color yellow{255, 255, 0};
static constexpr int level = 1; // of the skills that are shown
static constexpr const char* categories[]{"Button_hero", "Button_soldier", "Button_monster",
                                          "Button_all"};
// Each name finds both a text field on the screen and a column of the definition, so the two have
// to agree.
static constexpr const char* skillFields[]{
    "level",       "ani",          "player_level", "cd",       "cost_ap",  "aim_type",
    "target_type", "target_range", "affect_range", "hit_type", "hit_force"};
static constexpr const char* effectFields[]{"effect_id", "probability", "percent", "value",
                                            "duration"};
// Fields that only the workbooks have, not the game's definitions.
static constexpr std::pair<const char*, const char*> ascension[]{{"jinjie_tar", "jinjiemubiao"},
                                                                 {"jinjie_mat", "jinjiecailiao"}};

std::shared_ptr<Scene> CardEditor::createScene(Bookshelf& shelf)
{
    auto scene = make<GameScene>("CardEditor");
    scene->add(make<CardEditor>(shelf));
    return scene;
}

CardEditor::CardEditor(Bookshelf& shelf)
    : Screen("CardEditor/CardEditor.ExportJson"),
      shelf_(shelf),
      slots_{{&get<Button>("Button_normal_attack"), "attack"},
             {&get<Button>("Button_active_skill1"), "skill1"},
             {&get<Button>("Button_active_skill2"), "skill2"},
             {&get<Button>("Button_active_skill3"), "skill3"},
             {&get<Button>("Button_active_skill4"), "skill4"},
             {&get<Button>("Button_auto_skill1"), "autoskill1"},
             {&get<Button>("Button_auto_skill2"), "autoskill2"},
             {&get<Button>("Button_passive_skill1"), "beidongskill1"},
             {&get<Button>("Button_passive_skill2"), "beidongskill2"}},
      effect_(takeTemplate<Widget>("Panel_effect"))
{
    // A kind whose workbook can't be opened is left out, and the others still load.
    for (const CardKind kind : cardKinds)
        if (const Sheet* const sheet = sheetOf(cardWorkbook(kind))) readCards(*sheet, kind, cards_);
    // Has to come before fillList, which at once selects the first card and shows the name of its
    // skill.
    importSkills();
    auto& list = get<TableView>("RoleIDListView");
    const auto entry = takeTemplate<Button>("Button_RoleItem");
    // The closure holds the template itself, since cells are copied from it after the constructor
    // has ended.
    list.setCells(
        {entry->size().width, entry->size().height + 4}, [entry] { return copy(*entry); },
        [this](Widget& cell, int index) {
            const CardRow& card = *listed_[static_cast<std::size_t>(index)];
            static_cast<Button&>(cell).setTitle(
                fmt::format("{}-{}{}", card.star, card.card_type, text(card.record, "card_name")));
            cell.setTint(index == selected_ ? yellow : white);
            cell.onTap([this, index] { selectRole(index); });
        });
    fillList([](const CardRow&) { return true; });
    listen();
    // Looks again and again, as another program may write to a workbook at any time.
    every(1, [this] { get<Label>("Label_outdated").setText(shelf_.outdated()); });
}

// --- The workbooks

Sheet* CardEditor::sheetOf(const char* workbook)
{
    std::string problem;
    Workbook* const book = shelf_.open(workbook, problem);
    if (book && book->sheetCount() > 0) return &book->sheet(0);
    auto& missing = get<Label>("Label_missing");
    // storeRole comes here for each card it stores, so a problem that already stands in the label
    // isn't added again.
    if (missing.text().find(problem) == std::string::npos)
        missing.setText(missing.text() + problem + "\n");
    return nullptr;
}

void CardEditor::importSkills()
{
    const Sheet* const sheet = sheetOf(skillWorkbook);
    if (!sheet) return;
    constexpr int idColumn = 1, nameColumn = 3;
    // The first row without an id ends the list, so nothing below a gap is read. Of two rows with
    // the same id the later name wins.
    for (int row = firstRow;; ++row) {
        const std::string id = textOf(sheet->read(row, idColumn));
        if (id.empty()) return;
        skillNames_[id] = textOf(sheet->read(row, nameColumn));
    }
}

CardRow* CardEditor::find(int role)
{
    // The kind follows from the last four digits: role 31234 is looked up under kindOf(1234).
    // listed_ and showing_ keep pointers to the cards, so taking one out of cards_ would leave
    // them dangling.
    const auto found = cards_.find({kindOf(role % 10000), role});
    return found == cards_.end() ? nullptr : &found->second;
}

// --- The list

void CardEditor::listen()
{
    for (const char* const category : categories)
        get<Button>(category).onTap([this, category] { choose(category); });
    get<Button>("Button_search").onTap([this] { search(); });
    get<Button>("Button_save_0").onTap([this] { save(); });
    get<Button>("Button_battle").onTap([this] {
        // Stored while the screen and its fields still exist. The notice comes two frames later
        // and so appears on the scene that the pop leads to.
        store();
        tellUnread();
        loop().scenes.pop();
    });
    // The handlers point into slots_, which must keep its size from here on.
    for (Slot& slot : slots_) slot.button->onTap([this, &slot] { selectSkill(slot); });
    const auto marks = [this](TextField& one) {
        one.onPress([this, &one](Press press, const Touch&) {
            if (press == Press::began) markField(&one);
        });
    };
    // Columns with an empty definition name have no field of that name to mark.
    for (const CardColumn& column : cardColumns())
        if (*column.definition) marks(field(column.definition));
    for (const char* const name : skillFields) marks(field(name));
}

void CardEditor::fillList(const Wanted& wanted)
{
    listed_.clear();
    for (const auto& [key, card] : cards_)
        if (wanted(card)) listed_.push_back(&card);
    // Stable, so cards of the same type keep the order they have in cards_.
    std::ranges::stable_sort(listed_, {}, &CardRow::card_type);
    // An index into the former list means nothing in the new one. If nothing matches, it stays -1
    // and no card is selected.
    selected_ = -1;
    get<TableView>("RoleIDListView").reload(static_cast<int>(listed_.size()));
    if (!listed_.empty()) selectRole(0);
}

void CardEditor::choose(const char* category)
{
    // Compares pointers, not text. That works because listen passes the very pointers of this
    // array; an equal string from elsewhere might tint no button.
    for (const char* const one : categories)
        get<Button>(one).setTint(one == category ? yellow : white);
    const std::string_view name = category;
    fillList([name](const CardRow& card) {
        return name == "Button_all" ||
               card.kind == (name == "Button_hero"      ? CardKind::hero
                             : name == "Button_soldier" ? CardKind::npc
                                                        : CardKind::monster);
    });
}

void CardEditor::search()
{
    const auto star = wholeNumber(field("starid").text());
    const auto type = wholeNumber(get<TextField>("cardtype_textfield").text());
    if (!star || !type) return;
    fillList([&](const CardRow& card) {
        // Type 0 stands for any type, and star 0 beside it for any star: 3 and 0 list all cards of
        // star 3, 0 and 0 list everything. With a type given, star 0 finds only cards whose star
        // is 0. Text that gives no number leaves the list alone.
        if (*type == 0) return *star == 0 || card.star == *star;
        return card.star == *star && card.card_type == *type;
    });
}

// --- The card

void CardEditor::selectRole(int index)
{
    // The old card is taken from the fields before showRole overwrites them.
    if (selected_ >= 0) storeRole();
    const int role = listed_[static_cast<std::size_t>(index)]->role();
    if (find(role)) {
        selected_ = index;
        showRole(role);
    }
    tellUnread();
    // Draws the cells again, so that the yellow moves to the new row.
    get<TableView>("RoleIDListView").refill();
}

void CardEditor::showRole(int role)
{
    static const std::map<CardKind, const char*> names{
        {CardKind::hero, "主角"}, {CardKind::npc, "佣兵"}, {CardKind::monster, "怪物"}};
    showing_ = find(role);
    const Record& record = showing_->record;
    get<Label>("Label_lead_type").setText(names.at(showing_->kind));
    get<Label>("Label_Name").setText(text(record, "card_name"));
    get<Label>("Label_card_type").setText(std::to_string(showing_->card_type));
    field("star").setText(text(record, "star"));
    for (const CardColumn& column : cardColumns())
        if (*column.definition) field(column.definition).setText(text(record, column.field));
    for (const auto& [name, column] : ascension) field(name).setText(text(record, column));
    // The skill fields still show the skill of the former card, and are stored under skill_ before
    // selectSkill fills them anew.
    storeSkill();
    for (Slot& slot : slots_) {
        slot.skill = text(record, slot.field);
        slot.button->setTitle(slot.skill);
    }
    selectSkill(slots_.front());
}

void CardEditor::storeRole()
{
    if (!showing_) return;
    // Null if the workbook is missing; the record and the definition still take the changes.
    Sheet* const sheet = sheetOf(cardWorkbook(showing_->kind));
    define::Card* const define = app.GameData->cards.find(showing_->role());
    for (const CardColumn& column : cardColumns()) {
        // The ascension columns go by another name on the screen: the column jinjiemubiao is read
        // from the field jinjie_tar. Columns that have neither a definition nor such a field are
        // skipped.
        const auto shown = std::ranges::find(ascension, std::string_view(column.field),
                                             [](const auto& one) { return one.second; });
        const bool ascends = shown != std::end(ascension);
        if (!*column.definition && !ascends) continue;
        const std::string typedText = field(ascends ? shown->first : column.definition).text();
        Cell& cell = showing_->record[column.field];
        cell = typed(typedText, cell);
        // The ascension fields of a monster stay in its record and are not written to the
        // workbook.
        const bool written = !ascends || showing_->kind != CardKind::monster;
        if (sheet && written) sheet->write(showing_->row, column.in(showing_->kind), cell);
        // The workbook has the typed text by now, even if the definition can't read it. In that
        // case note remembers it for the player.
        if (define && !ascends)
            note(setColumn(*define, column.definition, typedText), column.title, typedText);
    }
}

// --- Its skills

static define::Skill* skillOf(const std::string& id)
{
    auto* const levels = app.GameData->skills.find(id);
    return levels ? levels->find(level) : nullptr;
}

void CardEditor::selectSkill(Slot& slot)
{
    // An empty slot, or a skill without the level shown here, can't be selected, and the skill
    // shown before stays. showSkill relies on this, as it uses the result of skillOf unchecked.
    if (slot.skill.empty() || !skillOf(slot.skill)) return;
    if (slot_ && slot_ != &slot) {
        slot_->button->setTint(white);
        // Has to happen while skill_ still names the old skill, because storeSkill writes the
        // fields to whatever skill_ names.
        storeSkill();
        tellUnread();
    }
    slot_ = &slot;
    slot.button->setTint(yellow);
    skill_ = slot.skill;
    showSkill();
}

// What the skill lacks keeps what it showed.
void CardEditor::showSkill()
{
    const define::Skill& skill = *skillOf(skill_);
    get<Label>("Label_skill").setText(skillNames_[skill_]);
    for (const char* const name : skillFields)
        if (const auto value = columnOf(skill, name); !value.is_null())
            field(name).setText(define::readText(value));
    // The rows of the skill before may stay on screen. They do no harm, since storeSkill reads
    // only as many rows as the skill has effects, here none.
    if (skill.effects.empty()) return;
    auto& list = get<ListView>("ListView_effect");
    list.clear();
    for (const define::SkillEffect& effect : skill.effects) {
        Widget& row = list.push(copy(*effect_));
        for (const char* const name : effectFields) {
            const auto value = columnOf(effect, name);
            row.get<TextField>(std::string("TextField_") + name)
                .setText(value.is_null() ? "" : define::readText(value));
        }
    }
}

void CardEditor::storeSkill()
{
    define::Skill* const skill = skill_.empty() ? nullptr : skillOf(skill_);
    if (!skill) return;
    const auto take = [this](auto& row, const char* name, const TextField& shown) {
        note(setColumn(row, name, shown.text()), name, shown.text());
    };
    // Skips the same empty columns as showSkill, whose fields may still hold the text of another
    // skill.
    for (const char* const name : skillFields)
        if (!columnOf(*skill, name).is_null()) take(*skill, name, field(name));
    auto& list = get<ListView>("ListView_effect");
    // Row i was made from effect i, so the list must keep that order and length while the skill is
    // shown.
    for (std::size_t i = 0; i < skill->effects.size(); ++i)
        for (const char* const name : effectFields)
            take(skill->effects[i], name,
                 list.item(static_cast<int>(i)).get<TextField>(std::string("TextField_") + name));
}

void CardEditor::note(Taken taken, const char* name, const std::string& text)
{
    if (taken == Taken::changed) shelf_.definitionsChanged = true;
    if (taken == Taken::no) unread_ += fmt::format("\n{}: {}", name, text);
}

// On whichever scene is next.
void CardEditor::tellUnread()
{
    if (unread_.empty()) return;
    // Emptied as it is read, so each problem is told once. The timer's function has its own copy
    // of the text, as this screen may be gone by then.
    const std::string text = "战斗读不懂，仍用原值" + std::exchange(unread_, "");
    loop().timers.afterFrames(nullptr, 2, [text] { PublicApi::setErrorNoticeMessage(text); });
}

void CardEditor::markField(TextField* field)
{
    const auto paint = [](TextField& one, Color back, Color letters) {
        TextStyle style = one.style();
        style.color = letters;
        one.setStyle(style);
        one.setTint(back);
    };
    const TextStyle plain = loop().layouts.style("body");
    // The old field is restored first. If the same field is touched twice, it is reset and then
    // marked again; the other way round it would lose its mark.
    if (marked_) paint(*marked_, white, plain.color);
    marked_ = field;
    paint(*field, black, white);
}

// --- Saving

void CardEditor::store()
{
    if (selected_ >= 0) storeRole();
    storeSkill();
}

void CardEditor::save()
{
    store();
    // Problems with the workbooks don't keep the definitions from being saved; both kinds end up
    // in one message.
    std::string problem = shelf_.save({cardWorkbook(CardKind::hero), cardWorkbook(CardKind::npc),
                                       cardWorkbook(CardKind::monster)});
    try {
        app.GameData->saveRoleDefine();
        app.GameData->saveSkillDefine();
        // Reached only if neither save has thrown. Otherwise the flag stays, and the shelf goes on
        // reporting unsaved changes.
        shelf_.definitionsChanged = false;
    } catch (const Error& error) {
        problem += (problem.empty() ? "" : "\n") + std::string(error.what());
    }
    PublicApi::setErrorNoticeMessage(problem.empty() ? "已保存" : problem,
                                     problem.empty() ? "#GREEN" : "#RED");
    // After a failure the unread values wait in unread_ for the next call, and the error is the
    // only notice.
    if (problem.empty()) tellUnread();
}
