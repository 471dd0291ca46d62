#include "engine/Display.hpp"

#include "engine/Loop.hpp"

#include <SDL.h>
#include <SDL_image.h>
#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <string_view>
#include <thread>

#ifdef __linux__
#include <dlfcn.h>
#include <link.h>
#include <malloc.h>
#endif

namespace engine {

// The design area, or as much smaller as the screen asks for.
static Size windowSize(Display::Kind kind)
{
    constexpr float titleBar = 40;
    SDL_Rect screen;
    if (kind == Display::Kind::unseen || SDL_GetDisplayUsableBounds(0, &screen) != 0) return design;
    const float across = static_cast<float>(screen.w) / design.width;
    const float up = (static_cast<float>(screen.h) - titleBar) / design.height;
    const float scale = std::clamp(std::min(across, up), 0.25f, 1.f);
    return {design.width * scale, design.height * scale};
}

static std::shared_ptr<SDL_Window> openWindow(Display::Kind kind, const std::string& title)
{
    if (kind == Display::Kind::unseen) {
        // A machine without a screen still has a graphics library that can draw. It needs no
        // threads for it: they would fight with those of other tests for the processor.
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
        SDL_setenv("LP_NUM_THREADS", "0", 0);
    }
    SDL_SetHint(SDL_HINT_RENDER_DRIVER, "opengl,opengles2");
    SDL_SetHint(SDL_HINT_RENDER_BATCHING, "1");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
        throw Error(fmt::format("no picture can be shown: {}", SDL_GetError()));
    // Without a screen the library would go on where nobody sees it, unless it was told to.
    const bool isSeen = SDL_GetCurrentVideoDriver() != std::string_view("offscreen");
    if (kind == Display::Kind::window && !isSeen && !SDL_getenv("SDL_VIDEODRIVER")) {
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        throw Error("there is no screen to show a window on");
    }
    const Size size = windowSize(kind);
    SDL_Window* const window =
        SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                         static_cast<int>(size.width), static_cast<int>(size.height),
                         SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI | SDL_WINDOW_OPENGL);
    if (!window) throw Error(fmt::format("no window can be opened: {}", SDL_GetError()));
    return {window, [](SDL_Window* one) {
                SDL_DestroyWindow(one);
                SDL_QuitSubSystem(SDL_INIT_VIDEO);
            }};
}

// Graphics drivers keep memory for the run, and lose it each time they are unloaded with a window.
// Once loaded they stay, which also makes the next window open faster.
static void keepDriversLoaded()
{
#ifdef __linux__
    std::vector<std::string> modules;
    const auto note = [](dl_phdr_info* module, std::size_t, void* names) {
        static_cast<std::vector<std::string>*>(names)->emplace_back(module->dlpi_name);
        return 0;
    };
    dl_iterate_phdr(note, &modules);
    for (const std::string& name : modules)
        if (void* const module = dlopen(name.c_str(), RTLD_LAZY | RTLD_NOLOAD | RTLD_NODELETE))
            dlclose(module);
#endif
}

// Pictures come and go by the megabyte. A heap that has grown with them would keep what they leave,
// in ever smaller pieces: what is larger than this gets memory of its own, which goes back at once.
static void returnMemoryOfPictures()
{
#ifdef __GLIBC__
    constexpr int large = 128 * 1024;
    mallopt(M_MMAP_THRESHOLD, large);
#endif
}

static std::shared_ptr<SDL_Renderer> makeRenderer(const std::shared_ptr<SDL_Window>& window,
                                                  Display::Kind kind)
{
    const Uint32 pace = kind == Display::Kind::window ? SDL_RENDERER_PRESENTVSYNC : 0;
    SDL_Renderer* const renderer = SDL_CreateRenderer(
        window.get(), -1, SDL_RENDERER_ACCELERATED | SDL_RENDERER_TARGETTEXTURE | pace);
    if (!renderer) throw Error(fmt::format("nothing can be drawn: {}", SDL_GetError()));
    keepDriversLoaded();
    return {renderer, [window](SDL_Renderer* one) { SDL_DestroyRenderer(one); }};
}

// Without a graphics card a library draws, and says so in its name.
static bool drawsInSoftware()
{
    constexpr unsigned nameOfRenderer = 0x1F01;
    using GetString = const char* (*)(unsigned);
    const auto get = reinterpret_cast<GetString>(SDL_GL_GetProcAddress("glGetString"));
    const char* const answer = get ? get(nameOfRenderer) : nullptr;
    const std::string_view name = answer ? answer : "";
    return std::ranges::any_of(std::array{"llvmpipe", "softpipe", "swrast", "SwiftShader"},
                               [&](const char* one) { return name.find(one) != name.npos; });
}

Display::Display(Kind kind, const std::string& title)
    : window_(openWindow(kind, title)),
      painter_(makeRenderer(window_, kind)),
      canvas_(painter_.renderer()),
      kind_(kind),
      sparing_(kind == Kind::window && drawsInSoftware())
{
    returnMemoryOfPictures();
    // Such a window has no screen to wait for.
    if (sparing_) SDL_RenderSetVSync(painter_.renderer().get(), 0);
}

Display::~Display() = default;

// From the design area, whose origin lies at the bottom, to the pixels of the window.
Affine Display::placement(int width, int height) const
{
    const float across = static_cast<float>(width) / design.width;
    const float up = static_cast<float>(height) / design.height;
    const float scale = fitWidth_ ? across : std::min(across, up);
    const float x = (static_cast<float>(width) - design.width * scale) / 2;
    const float y = fitWidth_ ? 0 : (static_cast<float>(height) - design.height * scale) / 2;
    return {scale, 0, 0, -scale, x, static_cast<float>(height) - y - lift_ * scale};
}

Vec2 Display::toDesign(int x, int y) const
{
    int width = 0;
    int height = 0;
    SDL_GetWindowSize(window_.get(), &width, &height);
    return placement(width, height).inverse()({static_cast<float>(x), static_cast<float>(y)});
}

static Key keyOf(SDL_Keycode code)
{
    switch (code) {
    case SDLK_ESCAPE:
    case SDLK_AC_BACK: return Key::back;
    case SDLK_MENU: return Key::menu;
    case SDLK_RETURN:
    case SDLK_KP_ENTER: return Key::enter;
    case SDLK_BACKSPACE: return Key::backspace;
    case SDLK_DELETE: return Key::erase;
    case SDLK_LEFT: return Key::left;
    case SDLK_RIGHT: return Key::right;
    case SDLK_HOME: return Key::home;
    case SDLK_END: return Key::end;
    case SDLK_EQUALS: return Key::equals;
    case SDLK_MINUS: return Key::minus;
    case SDLK_SPACE: return Key::space;
    default: return Key::other;
    }
}

static std::string clipboard()
{
    const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), SDL_free);
    return text ? text.get() : "";
}

static void pressKey(Keys& keys, const SDL_Keysym& key)
{
    const bool pastes = key.sym == SDLK_v && (key.mod & (KMOD_CTRL | KMOD_GUI));
    if (Writing* const writing = keys.writing(); writing && pastes)
        guard([&] { writing->type(clipboard()); });
    else if (writing && key.sym == SDLK_TAB)
        guard([&] { writing->type("\t"); }); // the system doesn't count it as a letter
    else
        keys.pressed(keyOf(key.sym));
}

// The system's keyboard, and its choice of letters, are open while a text is written.
void Display::followWriting(const Loop& loop)
{
    constexpr float keyboardHeight = design.height * 0.6f;
    constexpr float liftsPerSecond = 12;
    const Writing* const writing = loop.keys.writing();
    const Rect caret = writing ? writing->caretOnScreen() : Rect{};
    const bool covered = writing && onPhone(loop.device);
    const float lift = covered ? std::max(0.f, keyboardHeight - caret.y) : 0;
    const auto passed = static_cast<float>(loop.clock().realFrame());
    lift_ += (lift - lift_) * std::min(1.f, liftsPerSecond * passed);

    if (!writing && SDL_IsTextInputActive()) SDL_StopTextInput();
    if (!writing) return;
    int width = 0;
    int height = 0;
    SDL_GetWindowSize(window_.get(), &width, &height);
    const Vec2 top = placement(width, height)({caret.x, caret.y + caret.height});
    const Vec2 bottom = placement(width, height)({caret.x + caret.width, caret.y});
    const SDL_Rect place{static_cast<int>(top.x), static_cast<int>(top.y),
                         static_cast<int>(bottom.x - top.x) + 1,
                         static_cast<int>(bottom.y - top.y) + 1};
    SDL_SetTextInputRect(&place);
    if (!SDL_IsTextInputActive()) SDL_StartTextInput();
}

// A notch away from the player goes towards the top.
void Display::roll(Touches& touches, const SDL_MouseWheelEvent& wheel) const
{
    constexpr float notch = 90;
    int x = 0;
    int y = 0;
    SDL_GetMouseState(&x, &y);
    touches.rolled(toDesign(x, y), {-wheel.preciseX * notch, -wheel.preciseY * notch});
}

// Nobody says so when a window is dragged or a laptop is closed, and all that time would pass in a
// single frame.
void Display::noticeStandstill(Loop& loop)
{
    constexpr std::uint64_t longest = 500;
    const std::uint64_t now = SDL_GetTicks64();
    if (now - std::exchange(pumped_, now) > longest) loop.clock().skip();
}

// The game goes on sixty times a second, whether anything is drawn or not. What has been drawn has
// waited for the screen already.
void Display::awaitFrame()
{
    using namespace std::chrono;
    constexpr auto frame = duration_cast<steady_clock::duration>(duration<double>(1 / 60.0));
    if (!std::exchange(paced_, false)) std::this_thread::sleep_until(due_);
    const auto now = steady_clock::now();
    due_ = std::clamp(due_, now - frame, now) + frame; // what was missed is not made up for
}

bool Display::pump(Loop& loop)
{
    if (kind_ == Kind::window) awaitFrame();
    followWriting(loop);
    // Desktops turn a finger's touches into the mouse's, so one road serves both.
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        switch (event.type) {
        case SDL_QUIT: return false;
        case SDL_MOUSEBUTTONDOWN:
            if (event.button.button == SDL_BUTTON_LEFT)
                loop.touches.began(0, toDesign(event.button.x, event.button.y));
            break;
        case SDL_MOUSEMOTION:
            loop.touches.moved(0, toDesign(event.motion.x, event.motion.y));
            break;
        case SDL_MOUSEBUTTONUP:
            if (event.button.button == SDL_BUTTON_LEFT)
                loop.touches.ended(0, toDesign(event.button.x, event.button.y));
            break;
        case SDL_MOUSEWHEEL: roll(loop.touches, event.wheel); break;
        case SDL_KEYUP: loop.keys.released(keyOf(event.key.keysym.sym)); break;
        case SDL_KEYDOWN: pressKey(loop.keys, event.key.keysym); break;
        case SDL_TEXTINPUT:
            if (Writing* const writing = loop.keys.writing())
                guard([&] { writing->type(event.text.text); });
            break;
        case SDL_TEXTEDITING:
            if (Writing* const writing = loop.keys.writing())
                guard([&] { writing->compose(event.edit.text); });
            break;
        case SDL_WINDOWEVENT: uncovered_ = true; break;
        case SDL_RENDER_TARGETS_RESET:
        case SDL_RENDER_DEVICE_RESET: canvas_.forget(); break;
        case SDL_APP_DIDENTERBACKGROUND: loop.enterBackground(); break;
        case SDL_APP_WILLENTERFOREGROUND: loop.enterForeground(); break;
        default: break;
        }
    }
    noticeStandstill(loop);
    return true;
}

void Display::draw(Node& scene)
{
    if (sparing_ && (skipped_ = !skipped_)) return;
    int width = 0;
    int height = 0;
    SDL_GetRendererOutputSize(painter_.renderer().get(), &width, &height);
    painter_.begin(width, height);
    painter_.enter(placement(width, height), 1);
    const float top = fitWidth_ ? painter_.seen().height : design.height;
    painter_.clip({0, 0, design.width, top});
    scene.visit(painter_);
    if (!canvas_.update(painter_.list()) && !uncovered_) return;
    canvas_.show();
    uncovered_ = false;
    paced_ = !sparing_;
}

std::shared_ptr<SDL_Surface> Display::shoot(Node& scene, float scale)
{
    SDL_Renderer* const renderer = painter_.renderer().get();
    const int width = static_cast<int>(design.width * scale);
    const int height = static_cast<int>(design.height * scale);
    const std::shared_ptr<SDL_Texture> target(SDL_CreateTexture(renderer, SDL_PIXELFORMAT_RGBA32,
                                                                SDL_TEXTUREACCESS_TARGET, width,
                                                                height),
                                              SDL_DestroyTexture);
    painter_.begin(width, height);
    painter_.enter({scale, 0, 0, -scale, 0, static_cast<float>(height)}, 1);
    scene.visit(painter_);
    canvas_.draw(painter_.list(), target.get());
    const std::shared_ptr<SDL_Surface> picture(
        SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_RGBA32),
        SDL_FreeSurface);
    SDL_SetRenderTarget(renderer, target.get());
    SDL_RenderReadPixels(renderer, nullptr, SDL_PIXELFORMAT_RGBA32, picture->pixels,
                         picture->pitch);
    SDL_SetRenderTarget(renderer, nullptr);
    return picture;
}

void Display::save(Node& scene, const std::filesystem::path& path)
{
    if (IMG_SavePNG(shoot(scene, 1).get(), path.c_str()) != 0)
        throw Error(fmt::format("{}: {}", path.string(), IMG_GetError()));
}

} // namespace engine
