#include "game/overlay/Toasts.hpp"
#include "game/tools/RunEditor.hpp"

#include "engine/Display.hpp"
#include "engine/Loop.hpp"
#include "game/boot/Loader.hpp"
#include "game/boot/StartScene.hpp"
#include "game/scenes/Shown.hpp"
#include "game/tools/CardEditor.hpp"
#include "game/tools/MapEditor.hpp"

// The first closing only warns of what would be lost.
struct Closing
{
    bool warned = false;
    int reading = 0; // pictures for which a fast fight slows down, or nobody could read the warning

    bool allowed(const MapEditor* editor)
    {
        if (warned || !editor) return true;
        if (auto* const cards = shownOn<CardEditor>(*loop().scenes.current())) cards->store();
        if (!editor->changed()) return true;
        PublicApi::setErrorNoticeMessage("还有没保存的修改，再关一次就退出");
        warned = true;
        reading = 240;
        return false;
    }
};

void runEditor(Display& display, ManualClock& clock, const std::filesystem::path& folder, bool old)
{
    constexpr double tick = 1 / 60.0; // however fast a test battle goes, or others would win it
    display.fitWidth(old);
    Bookshelf shelf(folder);
    std::shared_ptr<Scene> scene; // stays, with fights and the card editor over it
    MapEditor* editor = nullptr;
    loop().scenes.replace(make<StartScene>([] {}));
    loop().frame();
    const Loader loader(app.build(), [&] {
        scene = MapEditor::createScene(shelf, old);
        editor = shownOn<MapEditor>(*scene);
        loop().scenes.replace(scene);
    });
    for (Closing closing; display.pump(loop()) || !closing.allowed(editor);) {
        if (closing.warned && !editor->changed()) closing.warned = false; // saved since
        const bool slow = !editor || (closing.reading > 0 && closing.reading-- > 0);
        const int ticks = slow ? 1 : editor->speed();
        for (int i = 0; i < ticks; ++i) {
            clock.advance(tick);
            loop().frame();
        }
        display.draw(*loop().scenes.current());
    }
    loop().scenes.clear();
}
