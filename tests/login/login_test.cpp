/*
 * Walks through logging in, registering, guest accounts, phone codes and partner accounts on a
 * driven client, and checks which screen, message and stored data each path leaves behind. Most
 * cases share a fixture that runs one server behind a local network port and gives each named
 * device a folder of its own. Opening a second Client with the same name therefore acts as a
 * restart of that device, while another name is another device. The first client has to be gone
 * before the restart, so blocks and resets mark where one ends. Some cases reach into the server
 * to forge replies or edit accounts that no screen could change that way.
 */
#include "engine/Label.hpp"
#include "game/App.hpp"
#include "game/account/PlayerRequests.hpp"
#include "game/boot/Start.hpp"
#include "game/common/AccountUserDefaults.hpp"
#include "game/login/LoginCommon.hpp"
#include "game/login/MenuCharacterSelection.hpp"
#include "game/login/ServerList.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/scenes/LoginScene.hpp"
#include "rehearsal/Client.hpp"
#include "rules/Api.hpp"
#include "server/Host.hpp"
#include "server/login.hpp"

#include <gtest/gtest.h>

#include <algorithm>
#include <ctime>
#include <fstream>
#include <unistd.h>

using namespace engine;

namespace {

// A hidden label counts as no error, so text left over from an earlier message isn't taken for a
// new one.
std::string error(const Client& client)
{
    const Label& label = client.get<Label>("Label_error_message");
    return label.visible() ? label.text() : "";
}

// Fills in the whole form each time, so nothing from an earlier attempt is left in it, and then
// gives the answer half a second to appear.
void registerAs(Client& client, const std::string& name, const std::string& password,
                const std::string& again)
{
    client.write("Panel_account", name);
    client.write("Panel_password", password);
    client.write("Panel_confirm_password", again);
    client.tap("Button_register");
    client.pass(0.5);
}

// A server on the network, with its players on the disk.
class Login : public testing::Test
{
protected:
    // The members exist by the time this body runs, so the folder is known. It is cleared before
    // as well as after, because a run that was broken off may have left files under the same
    // process id.
    Login() { std::filesystem::remove_all(folder); }
    ~Login() override { std::filesystem::remove_all(folder); }

    // The name picks the folder and nothing else. Each device talks to the same server, through
    // the port that the host really got.
    Client::Setup device(const char* name)
    {
        return {.folder = folder / name,
                .server = &server,
                .url = "http://127.0.0.1:" + std::to_string(host.port())};
    }

    // The process id keeps runs that go on side by side out of each other's files.
    std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("login-" + std::to_string(getpid()));
    server::Server server{{.rules = server::readRules(builtResources()),
                           .clock = [] { return engine::ManualClock().seconds(); },
                           .folder = {},
                           .passwordCost = 16}};
    // Port 0 lets the system choose a free one. The host refers to the server, so it is declared
    // after it and is destroyed first.
    server::Host host{server, 0};
};

} // namespace

TEST_F(Login, LeadsANewPlayerToTheGateAndBackWithOneTap)
{
    {
        // Nothing is stored in this folder yet, so the game opens with the login form.
        Client client(device("phone"));
        ASSERT_EQ(client.scene().name(), "MenuLogin");
        client.tap("Button_register");
        client.passUntilScene("Register");

        struct Refusal
        {
            const char *name, *password, *again, *message;
        };
        // Each row breaks one rule, and no two messages are alike, so a message that stayed from
        // the row before would fail the next one. "moo" has three letters and "pillo" five, while
        // the seven of "pillows" are accepted.
        for (const Refusal& one :
             {Refusal{"moo", "pillows", "pillows", "新账号长度无效"},
              {"moon light", "pillows", "pillows",
               "无效字符，新账号只能由26个英文字母，数字或者_-两个符号组成"},
              {"13912345678", "pillows", "pillows", "新账号不能为手机号"},
              {"guest_moon", "pillows", "pillows", "不能使用临时账号作为新账号"},
              {"moonlight", "pillo", "pillo", "密码长度无效"},
              {"moonlight", "pillows", "pillow", "两次填写的密码不一致"}}) {
            registerAs(client, one.name, one.password, one.again);
            EXPECT_EQ(error(client), one.message);
        }
        registerAs(client, "moonlight", "pillows", "pillows");
        client.passUntilScene("LoginConfirm");
        client.tap("Button_login");
        client.passUntilScene("StartGame");

        client.tap("Image_switch_district");
        client.passUntilScene("ServerList");
        // The list is filled after its screen has opened, so the case waits for the row that it is
        // going to tap.
        client.passUntil([&] {
            return client.get<Widget>("Panel_server_list").get("Label_server_2").visible();
        });
        // Starting without a choice is refused and stays on the list, where the choice can still
        // be made.
        client.tap("Button_start_game");
        EXPECT_EQ(error(client), "请选择服务器");
        client.tap(client.get<Widget>("Panel_server_list").get("Label_server_2"));
        client.tap("Button_start_game");
        client.passUntilScene("MenuCharacterSelection");
        client.write("rollName", "小满");
        client.tap("startGame");
        client.passUntilScene("MainScene");
        EXPECT_EQ(app.GameSession->getPlayerInfo().nickname, "小满");
    }
    {
        // The same folder again: the account is remembered, so the start skips the form. Server 2
        // and the hero are found again as well, without the list or the creation screen.
        Client client(device("phone"));
        ASSERT_EQ(client.scene().name(), "LoginConfirm");
        client.tap("Button_login");
        client.passUntilScene("StartGame");
        // Two quick taps enter once.
        client.tap("Button_start_game");
        client.tap("Button_start_game");
        client.passUntilScene("MainScene");
        EXPECT_EQ(app.GameSession->getPlayerInfo().nickname, "小满");
        EXPECT_EQ(app.GameSession->getServerID(), 2);
    }
    // The name of the account is taken, and so is that of the hero.
    Client other(device("tablet"));
    other.tap("Button_register");
    other.passUntilScene("Register");
    // The name is refused whatever the password is. The form stays open, so the next name can be
    // tried there.
    registerAs(other, "moonlight", "blanket", "blanket");
    other.passUntil([&] { return !other.toast().empty(); });
    EXPECT_EQ(other.scene().name(), "Register");
    registerAs(other, "starlight", "blanket", "blanket");
    other.passUntilScene("LoginConfirm");
    other.tap("Button_login");
    other.passUntilScene("StartGame");
    other.tap("Image_switch_district");
    other.passUntilScene("ServerList");
    other.passUntil(
        [&] { return other.get<Widget>("Panel_server_list").get("Label_server_2").visible(); });
    other.tap(other.get<Widget>("Panel_server_list").get("Label_server_2"));
    other.tap("Button_start_game");
    other.passUntilScene("MenuCharacterSelection");
    // Names of heroes are unique on a server, even between accounts. That is why this device
    // chooses server 2 as well.
    other.write("rollName", "小满");
    other.tap("startGame");
    other.passUntil([&] { return !other.toast().empty(); });
    EXPECT_EQ(other.scene().name(), "MenuCharacterSelection");
    other.write("rollName", "大满");
    other.tap("startGame");
    other.passUntilScene("MainScene");
}

TEST_F(Login, TheSecondDeviceThrowsTheFirstOut)
{
    {
        Client phone(device("phone"));
        phone.enterCity("moonlight");
        // Somebody logs in elsewhere.
        pb::NetworkLoginRequest request;
        request.mutable_api()->set_s(1);
        request.mutable_api()->set_snid(1);
        request.set_uin("moonlight");
        request.set_password("pillows");
        request.set_sessionid(build::sessionId);
        server.handle("/network/networkLogin.php", request.SerializeAsString());
        // The phone hears of the other login only when it asks for something itself, so one
        // request is sent to find out.
        PublicApi::Send_Player_Info();
        phone.passUntilScene("MenuLogin");
    }
    Client phone(device("phone"));
    phone.tap("Image_switch_account");
    phone.passUntilScene("MenuLogin");
    // Only the password is written: the name of the account is still in the form after the switch.
    phone.write("Panel_password", "blanket");
    phone.tap("Button_login");
    phone.passUntil([&] { return phone.toast() == "密码错误！"; });
    EXPECT_EQ(phone.scene().name(), "MenuLogin") << "where it can be mended";
}

// With the keyboard alone: Tab leads on, Enter sends.
TEST_F(Login, AFormIsFilledInWithoutTheMouse)
{
    // The account is put on the server directly, so the case can begin at the form.
    server::addAccount(server, "moonlight", "pillows");
    Client client(device("phone"));
    const auto field = [&client](const char* panel) -> TextField& {
        return client.get<Widget>(panel).get<TextField>("TextField_input_box");
    };
    // A key needs both its press and its release, and then a moment for the game to act on it.
    const auto press = [&client](Key key) {
        client.loop().keys.pressed(key);
        client.loop().keys.released(key);
        client.pass(0.1);
    };
    client.tap(field("Panel_account"));
    // The field that takes the writing is asked for anew each time, because Tab moves it from the
    // account to the password. Kept in a variable, it would still be the first one.
    client.loop().keys.writing()->type("moonlight");
    client.loop().keys.writing()->type("\t");
    client.loop().keys.writing()->type("pillow");
    EXPECT_EQ(field("Panel_account").text(), "moonlight");
    EXPECT_EQ(field("Panel_password").text(), "pillow");
    press(Key::enter);
    client.passUntil([&] { return client.toast() == "密码错误！"; });
    client.tap(field("Panel_password"));
    // The tap may have set the cursor anywhere in the text. End moves it behind the last letter,
    // so the "s" turns "pillow" into "pillows".
    press(Key::end);
    client.loop().keys.writing()->type("s");
    press(Key::enter);
    client.passUntilScene("LoginConfirm");
}

TEST_F(Login, AGuestKeepsItsHeroesUnderANewName)
{
    Client client(device("phone"));
    client.tap("Button_guest_login");
    client.passUntilScene("LoginConfirm");
    // The name is made by the game and is 16 characters long, like "guest_0123456789" with its 6 +
    // 10.
    const std::string guest = client.loop().settings.text("username");
    EXPECT_EQ(guest.size(), 16u);
    // The name lies in the settings and the password in the secrets, and one must not give the
    // other away.
    EXPECT_NE(client.loop().secrets.text("password"), guest)
        << "whoever reads the name could log in";
    client.tap("Button_login");
    client.passUntilScene("StartGame");
    client.tap("Button_start_game");
    client.passUntilScene("MenuCharacterSelection");
    client.write("rollName", "云朵");
    client.tap("startGame");
    client.passUntilScene("MainScene");

    // Goes back to the login screen without a restart, with the guest still stored on the device.
    client.loop().scenes.replace(createLoginScene());
    client.passUntilScene("MenuLogin");
    client.tap("Image_bind_account");
    client.passUntilScene("BindAccount");
    client.write("Panel_new_account", "cloudy");
    client.write("Panel_password", "pillows");
    client.tap("Button_bind");
    client.passUntilScene("MenuLogin");
    client.tap("Button_login");
    client.returnToCity();
    // The hero made by the guest is found under "cloudy", so the account was renamed and not
    // replaced by a new one.
    EXPECT_EQ(app.GameSession->getPlayerInfo().nickname, "云朵");
}

TEST_F(Login, AGuestWhoseNewNameWasNeverAnsweredGetsInByIt)
{
    Client client(device("phone"));
    client.tap("Button_guest_login");
    client.passUntilScene("LoginConfirm");
    client.loop().scenes.replace(createLoginScene());
    client.passUntilScene("MenuLogin");
    client.tap("Image_bind_account");
    client.passUntilScene("BindAccount");
    client.write("Panel_new_account", "cloudy");
    client.write("Panel_password", "pillows");
    // The reply is spoiled only once the server has renamed the account. The binding is done
    // there, but the phone can't read that it was.
    server.trouble.forge = [this](std::string& reply) {
        if (server.accounts.all().begin()->second.name() == "cloudy") reply = "?";
    };
    client.tap("Button_bind");
    client.pass(1);
    server.trouble.forge = {};
    client.loop().scenes.replace(createLoginScene());
    client.passUntilScene("MenuLogin");
    // The phone still knows only the old name, which no longer exists on the server.
    client.tap("Button_guest_login");
    client.passUntilScene("LoginConfirm");
    // Counts the replies from here on and spoils only the second. The counter lives in the lambda,
    // which is why that is mutable.
    server.trouble.forge = [asked = 0](std::string& reply) mutable {
        if (++asked == 2) reply = "?"; // whether the new name is his
    };
    client.tap("Button_login");
    client.pass(1);
    // An unreadable answer is not a no. Offering a new start here would part the guest from an
    // account that still exists.
    EXPECT_FALSE(client.scene().find("confirmBtn")) << "he needs no new start";
    server.trouble.forge = {};
    client.loop().scenes.replace(createLoginScene());
    client.passUntilScene("MenuLogin");
    client.tap("Button_guest_login");
    client.passUntilScene("LoginConfirm");
    client.tap("Button_login");
    // With readable answers the phone learns that its guest is now "cloudy" and takes over that
    // name. The login is then tapped once more under it.
    client.passUntil([] { return AccountUserDefaults::username() == "cloudy"; });
    client.pass(0.5);
    client.tap("Button_login");
    client.passUntilScene("StartGame");
    EXPECT_EQ(AccountUserDefaults::guest(), "");
}

// No player knows a guest's password, so the device must not lose it.
TEST_F(Login, TheGuestOfADeviceStaysWhoeverLogsInAfterIt)
{
    // Returns the name that the confirm screen shows. It is read before the tap, because the tap
    // leads away from that screen.
    const auto guestButton = [](Client& client) {
        client.passUntilScene("MenuLogin");
        client.tap("Button_guest_login");
        client.passUntilScene("LoginConfirm");
        const std::string name =
            client.get<Widget>("Panel_account").get<Label>("Label_text").text();
        client.tap("Button_login");
        return name;
    };
    Client client(device("phone"));
    const std::string guest = guestButton(client);
    client.passUntilScene("StartGame");
    client.tap("Image_switch_account");
    client.passUntilScene("MenuLogin");
    // The guest's own name is typed with a wrong password. The failed try must not replace the
    // stored one, which the guest button needs right afterwards.
    client.write("Panel_account", guest);
    client.write("Panel_password", "one letter wrong");
    client.tap("Button_login");
    client.passUntil([&] { return client.toast() == "密码错误！"; });
    EXPECT_EQ(guestButton(client), guest);
    client.passUntilScene("StartGame");

    // Taken while the guest is the only account. Once "cloudy" is added, the first entry could be
    // either of them.
    const auto id = server.accounts.all().begin()->first;
    server::addAccount(server, "cloudy", "pillows"); // he had it before he was a guest here
    client.tap("Image_switch_account");
    client.passUntilScene("MenuLogin");
    client.tap("Image_bind_account");
    client.passUntilScene("BindAccount");
    client.write("Panel_new_account", "cloudy");
    client.write("Panel_password", "pillows");
    client.tap("Button_bind");
    // The name belongs to somebody else, so the binding is refused and the guest stays as he was.
    client.passUntil([&] { return client.toast() == "新账号已被绑定"; });
    client.tap("Button_back");

    // Renaming the account behind the game's back makes this server answer that it doesn't know
    // the guest.
    server.accounts.edit(id).set_name("forgotten");
    EXPECT_EQ(guestButton(client), guest);
    client.passUntil([&] { return client.scene().find("confirmBtn") != nullptr; });
    // Read before the new start is confirmed, so that it can be compared afterwards. The start
    // makes the account again under the same name and password.
    const std::string password = AccountUserDefaults::guestPassword(guest);
    client.tap("confirmBtn");
    client.pass(1);
    client.tap("Button_login");
    client.passUntilScene("StartGame");
    EXPECT_EQ(AccountUserDefaults::guest(), guest) << "another server may know him";
    EXPECT_EQ(AccountUserDefaults::guestPassword(guest), password);
}

TEST_F(Login, ADamagedFileDoesNotPartAGuestFromHisAccount)
{
    // Opening with ios::in keeps the content, so only the first byte is overwritten. Without it
    // the stream would empty the file.
    const auto damage = [this](const char* file) {
        std::ofstream(folder / "phone" / file, std::ios::in | std::ios::binary) << '?';
    };
    // Kept outside the blocks, because it is compared across restarts. Each client is gone before
    // its files are damaged, so it can't write them again afterwards.
    std::string guest;
    {
        Client client(device("phone"));
        client.tap("Button_guest_login");
        client.passUntilScene("LoginConfirm");
        guest = AccountUserDefaults::username();
    }
    // The name survives the loss of the settings, so the start still leads to the confirm screen
    // and the login works.
    damage("settings.json");
    {
        Client client(device("phone"));
        EXPECT_EQ(client.scene().name(), "LoginConfirm");
        EXPECT_EQ(AccountUserDefaults::username(), guest);
        EXPECT_EQ(AccountUserDefaults::guest(), guest);
        client.tap("Button_login");
        client.passUntilScene("StartGame");
    }
    // One damaged file of secrets isn't enough to lose the password, since a copy lies beside it.
    damage("secrets.bin");
    {
        Client client(device("phone"));
        EXPECT_NE(AccountUserDefaults::guestPassword(guest), "");
    }
    // Now the file and its copy are both spoiled, and the password can't be recovered.
    damage("secrets.bin");
    damage("secrets.bin.copy");
    Client client(device("phone"));
    client.passUntilScene("MenuLogin");
    client.tap("Button_guest_login");
    // A new guest isn't made silently: the player has to agree first, since the old one is out of
    // reach.
    client.tap("confirmBtn");
    client.passUntilScene("LoginConfirm");
    EXPECT_NE(AccountUserDefaults::username(), guest) << "he may begin anew";
    client.tap("Button_login");
    client.passUntilScene("StartGame");
}

TEST(FullDisk, IsSaidOnce)
{
    Client client({.folder = "/proc/full"}); // nobody can write there
    client.pass(2);
    // The message hasn't been closed yet, so it has to come up again in the new scene, where the
    // tap below finds it.
    client.loop().scenes.replace(createLoginScene()); // before he has read it
    client.pass(2);
    client.tap("Panel_36");
    // Time enough for the message to return, which it must not do once it has been closed.
    client.pass(2);
    EXPECT_FALSE(client.scene().find("Panel_36"));
}

TEST_F(Login, NobodyTakesAnAccountOverWhoOnlyKnowsItsName)
{
    // The name has the form of a guest's, so it may be entered as the temporary account to be
    // bound.
    server::addAccount(server, "guest_0123456789", "pillows");
    Client thief(device("phone"));
    thief.loop().device = Device::android;
    thief.tap("Image_bind_account");
    thief.passUntilScene("BindAccount");
    thief.write("Panel_temporary_account", "guest_0123456789");
    thief.write("Panel_new_account", "mine");
    thief.write("Panel_password", "blanket");
    thief.tap("Button_bind");
    // Binding asks for the password of the old account, so "blanket" is refused where "pillows"
    // would do.
    thief.passUntil([&] { return thief.toast() == "密码错误！"; });
    thief.loop().scenes.replace(createLoginScene());
    thief.pass(0.1);
    thief.write("Panel_account", "guest_0123456789");
    thief.write("Panel_password", "blanket");
    // The way over the forgotten password is no detour around it: an account without a phone must
    // prove itself with the password too.
    thief.tap("Image_forget_password");
    thief.passUntil([&] { return thief.toast() == "密码错误！"; });
    EXPECT_EQ(thief.scene().name(), "MenuLogin");

    // With the right password the same button goes on to the screen for binding a phone.
    thief.write("Panel_password", "pillows");
    thief.tap("Image_forget_password");
    thief.passUntilScene("CellphoneRegisterOrBind");
    // This is the only account on the server, so the first entry is it. The attempts left its name
    // alone and tied no phone to it.
    const server::Account& account = server.accounts.all().begin()->second;
    EXPECT_EQ(account.name(), "guest_0123456789");
    EXPECT_EQ(account.cellphone(), "");
}

TEST(ServerList, TakesNoTouchesWhileItWaitsForTheServers)
{
    Client client;
    // The reply takes one second: after 0.5 the cover is still there, and after 1.5 it is gone.
    client.server().trouble.delay = 1;
    client.loop().scenes.replace(make<ServerList>());
    client.pass(0.5);
    constexpr int overlay = 1006;
    EXPECT_TRUE(client.scene().childByTag(overlay));
    client.pass(1);
    EXPECT_FALSE(client.scene().childByTag(overlay));
}

TEST(HeroCreation, TheHeroThatIsShownDoesItsTrick)
{
    Client client;
    client.loop().scenes.replace(make<MenuCharacterSelection>());
    client.passUntilScene("MenuCharacterSelection");
    const auto& figures = client.get<Node>("Image_hero_small").children();
    // The place of the first visible figure, counted from 0. If none were visible, it would be the
    // number of figures.
    const auto shown = [&figures] {
        return std::ranges::find_if(figures, &Node::visible) - figures.begin();
    };
    // A swipe is judged by where it begins and where it ends, so no movement between is sent.
    const auto swipe = [&client](float way) {
        client.loop().touches.began(0, {600, 300});
        client.loop().touches.ended(0, {600 + way, 300});
        client.pass(0.3);
    };
    swipe(50);
    EXPECT_EQ(shown(), 0) << "too short";
    // One more than 50 is enough. A swipe to the right goes back, and from the first hero that
    // leads round to the last, at 2.
    swipe(51);
    ASSERT_EQ(shown(), 2);
    const Node& mage = *figures[2];
    constexpr int wave = 10001;
    // The trick hangs on the figure as a child with this tag and comes some time after the hero is
    // shown.
    client.passUntil([&mage] { return mage.childByTag(wave) != nullptr; });
    // The next one after the last is the first again. The trick must end with the change and not
    // go on playing on a hidden figure.
    client.tap("Button_next");
    client.pass(0.15);
    EXPECT_EQ(shown(), 0);
    EXPECT_EQ(mage.childByTag(wave), nullptr);
}

// How a phone tells the game of log-ins and codes depends on who made it.
class PhoneLogin : public Login, public testing::WithParamInterface<Device>
{};
// Runs each case of PhoneLogin once for either kind of phone.
INSTANTIATE_TEST_SUITE_P(, PhoneLogin, testing::Values(Device::android, Device::iphone));

TEST_P(PhoneLogin, AForgottenPasswordIsReplacedOnceThePhoneHasProvedItself)
{
    Client client(device("phone"));
    client.loop().device = GetParam();
    // The right code is set on both sides, since the two kinds of phone have it checked in
    // different places.
    client.device().data.rightCode = client.device().logins.rightCode = "1234";
    client.tap("Button_register");
    client.passUntilScene("Register");
    client.tap("Button_cellphone_register");
    client.passUntilScene("CellphoneRegisterOrBind");
    client.write("Panel_cellphone_num", "13912345678");
    client.tap("Button_get_verification_code_enable");
    // Only this kind of phone asks for the code through the recorded data, with the number as the
    // last value.
    if (GetParam() == Device::android) {
        EXPECT_EQ(client.device().data.last("getVerificationCode")->values.back(), "13912345678");
    }
    // Once a code is on its way no second one can be asked for, and a wrong code below doesn't
    // change that.
    EXPECT_FALSE(client.get<Widget>("Button_get_verification_code_enable").visible());
    client.write("Panel_verification_code", "9999");
    client.tap("Button_register_or_bind");
    client.passUntil([&] { return client.toast() == "短信验证失败"; });
    EXPECT_FALSE(client.get<Widget>("Button_get_verification_code_enable").visible());
    // The right code still works after a wrong one, without a new message to the phone.
    client.write("Panel_verification_code", "1234");
    client.tap("Button_register_or_bind");
    client.passUntilScene("LoginConfirm");

    client.tap("Image_switch_account");
    client.passUntilScene("MenuLogin");
    client.tap("Image_forget_password");
    client.passUntilScene("ChangePassword");
    // The new password is accepted on the strength of the code alone: the old one is never asked
    // for.
    client.write("Panel_verification_code", "1234");
    client.write("Panel_password", "blanket");
    client.write("Panel_confirm_password", "blanket");
    client.tap("Button_confirm");
    client.passUntilScene("MenuLogin");
    // The login with the new password shows that the server took it over, and not just the form.
    client.write("Panel_password", "blanket");
    client.tap("Button_login");
    client.passUntilScene("LoginConfirm");
    client.tap("Button_login");
    client.passUntilScene("StartGame");
}

TEST_P(PhoneLogin, APartnersAccountLeadsIntoTheGame)
{
    const bool android = GetParam() == Device::android;
    // Held by a pointer so that the client can be closed in the middle of the case, before the
    // same device is started again.
    auto today = std::make_unique<Client>(device("phone"));
    Client& client = *today;
    client.loop().device = GetParam();
    // The first login scene was made before the kind of phone was set, so it is made again to fit.
    client.loop().scenes.replace(createLoginScene());
    client.pass(0.1);
    client.device().logins.next.error = "网络不给力";
    client.tap("Image_icon_2");
    client.pass(1.1);
    // The error was prepared only where the iPhone looks for its answer, so on Android nothing is
    // said.
    EXPECT_EQ(client.toast(), android ? "" : "网络不给力");
    // The same partner account is prepared twice, here for Android and below for the iPhone.
    // Either phone reads only its own.
    RData::Login& panda = client.device().data.logins["loginQQ"];
    panda.accepted = true;
    panda.user = "panda";
    panda.token = "bamboo";
    client.device().logins.next = {
        .accepted = true, .error = "", .openId = "panda", .accessToken = "bamboo"};
    client.tap("Image_icon_1");
    client.passUntilScene("StartGame");
    EXPECT_EQ(app.GameSession->_snid, android ? 15 : 17);
    EXPECT_EQ(client.loop().settings.text("username"), "panda");
    today.reset();
    // The name is stored, but a partner account needs the partner's consent each time, so the next
    // start shows the login form.
    EXPECT_EQ(Client(device("phone")).scene().name(), "MenuLogin") << "one tap can't open it";
}

TEST(ChannelLogin, AsksTheChannelAgainUntilItAgrees)
{
    Client client;
    app.PlatformType = Consts::PlatformType::Rilv;
    RecordingRData& channel = client.device().data;
    // Counts the recorded calls by their name, so that each step below can be checked by how far
    // the number has grown.
    const auto asked = [&channel] {
        return std::ranges::count(channel.told, "loginRilv", &RecordingRData::Told::what);
    };
    // The platform was changed after the client had started, so the scene is made again under it.
    client.loop().scenes.replace(createLoginScene());
    client.passUntilScene("StartGame");
    EXPECT_EQ(asked(), 1);
    client.tap(client.scene());
    EXPECT_EQ(asked(), 2) << "its window had closed without a word";

    channel.logins["loginRilv"] = {.accepted = true,
                                   .user = "panda",
                                   .token = "bamboo",
                                   .payChannel = "p",
                                   .time = "t",
                                   .sign = "s"};
    // The channel agrees from now on, but the server turns its answer down.
    client.server().trouble.error = 3001;
    client.tap(client.scene());
    client.pass(1);
    // Two calls were made before and the tap makes the third. Anything above that was asked
    // without a tap, after the server's refusal.
    EXPECT_GT(asked(), 3);
    client.server().trouble.error = 0;
    // With the error gone the repeated asking succeeds by itself, and no further tap is needed.
    client.passUntil([] { return LoginCommon::is_login; });
    EXPECT_EQ(app.GameSession->_snid, 20);
    client.tap("Button_start_game");
    client.passUntilScene("MenuCharacterSelection");

    // The earlier login doesn't last over a restart, so the channel has to be asked at least once
    // more.
    const auto before = asked();
    restart(); // after a long absence
    client.passUntilScene("StartGame");
    EXPECT_GT(asked(), before);
}
