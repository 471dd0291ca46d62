#pragma once

#include "engine/Label.hpp"
#include "engine/TextField.hpp"
#include "game/common/AccountUserDefaults.hpp"
#include "game/scenes/GameScene.hpp"
#include "game/scenes/Screen.hpp"

#include <string>
#include <vector>

namespace pb {
class NetworkLoginResponse;
}

// What the screens before the city have in common: the picture behind them, the line that says what
// is wrong, and the way from one to the next, which always replaces the whole scene.
class LoginScreen : public GameScene
{
protected:
    LoginScreen(const std::string& name, const std::string& layout);

    template <class T = Widget>
    T& get(std::string_view name) const
    {
        return ui_.get<T>(name);
    }
    // The field to write in on a panel.
    TextField& input(std::string_view panel) const;
    std::string text(std::string_view panel) const { return input(panel).text(); }
    // Says next to a field how long its text may be.
    void sayRange(std::string_view panel, const std::string& range);
    Label& error() const;

    void onTap(std::string_view widget, std::function<void()> handler);
    // Tab leads from the field of one panel to the next and round again, Enter sends the form.
    void form(const std::vector<std::string_view>& panels, const std::function<void()>& send);
    // Leads to another scene of this kind.
    template <class T, class... Arguments>
    static void go(Arguments&&... arguments)
    {
        replaceWith(make<T>(std::forward<Arguments>(arguments)...));
    }

    // Asks the server to let an account in. `let` hears only of a yes, which may also mean that
    // there is no such account: see the reply's `is_reg`.
    void logIn(const std::string& name, const std::string& password,
               std::function<void(const pb::NetworkLoginResponse&)> let);
    void signUpGuest();
    // For who can't open the account of this device's guest any more.
    void offerNewGuest(const std::string& lost);
    // Registers an account, keeps it on this device and leads to its log-in.
    void signUp(const std::string& name, const std::string& password);

    Screen& ui() const { return ui_; }

private:
    void finishBinding(const std::string& guest, const AccountUserDefaults::Binding& binding,
                       std::function<void()> unbound);
    static bool isLocked(const std::string& name, const std::string& password, int error);
    static void replaceWith(std::shared_ptr<Scene> scene);

    Screen& ui_;
};
