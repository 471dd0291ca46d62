#pragma once

#include "engine/Loop.hpp"
#include "engine/TextField.hpp"
#include "engine/Widget.hpp"
#include "game/Ways.hpp"
#include "game/scenes/Shown.hpp"
#include "rehearsal/RecordingMox.hpp"
#include "rehearsal/SamplePlayer.hpp"
#include "server/Server.hpp"

#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>

// The real client, played without a window against the server in the same process and on the same
// clock, as fast as the machine can. Tests look at what the player sees and at what the server
// holds; pictures of all screens are taken on the same way.
class Client
{
public:
    struct Setup
    {
        std::filesystem::path folder =
            {}; // the device's memory: with the same one, the client starts again
        server::Server* server = nullptr; // one that is there already
        std::string url = {};             // reached over HTTP, at this address
        std::string zone = {};            // where the server stands; none for where the client is
        bool opening = false;             // the battle before the first log-in is still due
    };
    // Play has been pressed, and the first scene is there.
    Client() : Client(Setup{}) {}
    explicit Client(Setup setup);
    // The player stands in the city.
    explicit Client(const SamplePlayer& player);
    ~Client();
    Client(const Client&) = delete;

    void pass(double seconds);
    // Passes time until something holds, for a minute at most. Throws if it never does.
    void passUntil(const std::function<bool()>& holds);
    void passUntilScene(std::string_view name);
    // Until nothing that was asked over the network is under way any more.
    void passUntilAnswered();

    // What is on the running scene.
    engine::Scene& scene() const { return *loop_.scenes.current(); }
    template <class T = engine::Widget>
    T& get(std::string_view name) const
    {
        return scene().template get<T>(name);
    }
    std::string toast() const; // what floats over it, or nothing

    // Opens a screen from the city, as the button there does, and waits until it is seen:
    //     auto& mailbox = client.open<UIMail>();
    template <class T>
    T& open(const Errand& errand = {})
    {
        openFromCity(typeid(T), errand);
        return awaitScreen<T>();
    }
    // What a tap opens may take a while to come. The topmost of its kind.
    template <class T>
    T& awaitScreen()
    {
        T* there = nullptr;
        passUntil([&] { return (there = shown<T>()) != nullptr; });
        return *there;
    }
    template <class T>
    T* shown() const
    {
        return shownOn<T>(scene());
    }

    // As a finger would. A widget that something else covers is not reached.
    void tap(const engine::Node& widget);
    void tap(std::string_view name) { tap(get<engine::Node>(name)); }
    void tap(engine::Vec2 screen);
    // Writes into the field on a panel, in place of what it holds.
    void write(std::string_view panel, const std::string& text);

    // Registers a new player with the mage and goes as far as the city.
    void enterCity(const std::string& account = "rehearsal", const std::string& nickname = "小满");

    // Makes this player, and goes to the city as him.
    void enterCity(const SamplePlayer& player);

    // Goes from the log-in to the city, as a player who has a hero there.
    void returnToCity();

    server::Server& server() { return server_; }
    // What the server holds of the player.
    server::Player& player();
    engine::RecordingMox& device() { return mox_; }
    engine::ManualClock& clock() { return clock_; }
    engine::Loop& loop() { return loop_; }
    const std::filesystem::path& folder() const { return folder_; }

private:
    void awaitAnswers();
    void openFromCity(const std::type_info& screen, const Errand& errand);

    std::unique_ptr<engine::ManualClock> ownClock_;
    engine::ManualClock& clock_;
    engine::Loop loop_;
    std::filesystem::path folder_;
    bool ownFolder_;
    bool http_;
    std::unique_ptr<server::Server> ownServer_;
    server::Server& server_;
    engine::RecordingMox mox_;
    int players_ = 0; // made so far
};
