#pragma once

#include "engine/Button.hpp"
#include "engine/ListView.hpp"
#include "engine/Scene.hpp"
#include "engine/TableView.hpp"
#include "engine/TextField.hpp"
#include "game/scenes/Screen.hpp"
#include "game/tools/Cards.hpp"
#include "game/tools/Edit.hpp"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

// Where designers change what cards and skills can do. What they change is in the next test battle
// at once, and in the files when they save.
class CardEditor : public Screen
{
public:
    static std::shared_ptr<Scene> createScene(Bookshelf& shelf);

    explicit CardEditor(Bookshelf& shelf);

    // Takes over what the fields hold, as every way out of them does.
    void store();

private:
    using Wanted = std::function<bool(const CardRow&)>;
    struct Slot
    {
        Button* button;
        const char* field;
        std::string skill = {};
    };

    void importSkills();
    void listen();
    CardRow* find(int role);
    Sheet* sheetOf(const char* workbook);
    TextField& field(const std::string& name) { return get<TextField>("TextField_" + name); }

    void fillList(const Wanted& wanted);
    void choose(const char* category);
    void search();
    void selectRole(int index);
    void showRole(int role);
    void storeRole();
    void selectSkill(Slot& slot);
    void showSkill();
    void storeSkill();
    void markField(TextField* field);
    void note(Taken taken, const char* name, const std::string& text);
    void tellUnread();
    void save();

    Bookshelf& shelf_;
    CardRows cards_;
    std::map<std::string, std::string> skillNames_; // by their ids
    std::vector<const CardRow*> listed_;
    int selected_ = -1; // in the list
    CardRow* showing_ = nullptr;

    std::vector<Slot> slots_;
    Slot* slot_ = nullptr;
    std::string skill_; // that the panel shows
    std::shared_ptr<Widget> effect_;
    TextField* marked_ = nullptr;
    std::string unread_; // what was typed that a fight can't use
};
