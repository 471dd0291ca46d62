/*
 * Tests how requests leave the game and how answers come back. Http binds a real server to a local
 * port; a test adds its routes, calls start() and then ask(), which sends and runs frames until
 * the callback has been called. Shop replaces the handling of connections to break one at a chosen
 * moment. LocalSender needs no network and is tested with a clock moved by hand, and SHA1 with a
 * known digest.
 */
#include "engine/Loop.hpp"
#include "mox/HttpSender.hpp"
#include "mox/SHA1.hpp"
#include "rehearsal/LocalSender.hpp"

#include <gmock/gmock.h>
#include <httplib.h>

#include <atomic>
#include <chrono>
#include <future>
#include <thread>

using namespace engine;

namespace {

using Answers = std::vector<std::pair<int, std::string>>;

// A server on a port of its own, and a client that runs frames until it has been answered.
class Http : public testing::Test
{
protected:
    Http()
    {
        // One request per connection, so that each ask() begins on a new line.
        server_.set_keep_alive_max_count(1);
        // Binding early settles the port, while listening waits for start(), so that tests can add
        // their routes in between.
        port_ = server_.bind_to_any_port("127.0.0.1");
    }
    ~Http() override
    {
        // Stopping comes first, because join() waits for listen_after_bind() to return. The thread
        // must be joined if it was started, as destroying a running std::thread ends the program;
        // a test that never called start() has none.
        server_.stop();
        if (thread_.joinable()) thread_.join();
    }

    void start()
    {
        // Returns only when the server is running, so that neither a request nor a stop() comes
        // too early.
        thread_ = std::thread([this] { server_.listen_after_bind(); });
        while (!server_.is_running()) std::this_thread::yield();
    }

    std::pair<int, std::string> ask(const std::string& path, const std::string& request = {},
                                    Native::Repeat repeat = Native::Repeat::harmless)
    {
        return ask(sender_, path, request, repeat);
    }
    std::pair<int, std::string> ask(HttpSender& sender, const std::string& path,
                                    const std::string& request, Native::Repeat repeat)
    {
        Answers answers;
        sender.SendProtoBuf("http://127.0.0.1:" + std::to_string(port_) + path, request, repeat,
                            {forever, [&](int status, std::string body) {
                                 answers.emplace_back(status, std::move(body));
                             }});
        // The answer is handed over while frames run, so waiting without them would be in vain.
        // After 60 000 turns of at least a millisecond each, a minute or more, it gives up with
        // status 0, which no test expects.
        for (int i = 0; i < 60'000 && answers.empty(); ++i) {
            loop_.frame();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return answers.empty() ? std::pair<int, std::string>{0, "no answer"} : answers.front();
    }

    httplib::Server server_;
    int port_;
    // Declared before sender_, so it is made earlier and destroyed later.
    Loop loop_{std::make_unique<SystemClock>()};
    HttpSender sender_{{.connectSeconds = 60, .seconds = 60, .bytes = 1000}};

private:
    std::thread thread_;
};

// A shop that answers its first customer. From then on it sells, and the line breaks.
class Shop : public httplib::Server
{
public:
    std::atomic<int> sold = 0;

private:
    // Takes the bare socket from httplib, so that the line can be cut after a request was read and
    // before any reply.
    bool process_and_close_socket(socket_t socket) override
    {
        constexpr std::string_view thanks = "HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n";
        // The first order makes sold 1 and is thanked. The second makes it 2, which ends the loop
        // and closes the socket without a word, whether it came on the same line or a new one. If
        // nothing is heard, && keeps sold from rising.
        while (hears(socket, "buy") && ++sold == 1) {
            ::send(socket, thanks.data(), thanks.size(), 0);
            // Whoever has bought may come again on the same line, but needn't.
            const timeval patience{.tv_sec = 0, .tv_usec = 300'000};
            setsockopt(socket, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
        }
        ::close(socket);
        return true;
    }

    static bool hears(socket_t socket, std::string_view order)
    {
        // Reads byte by byte up to the order, so headers pass by unparsed and nothing after it is
        // taken from the line. A closed connection or the timeout makes recv return something
        // other than 1, and the answer is false.
        std::string text;
        char letter = 0;
        while (!text.ends_with(order) && ::recv(socket, &letter, 1, 0) == 1) text += letter;
        return text.ends_with(order);
    }
};

} // namespace

// libcurl likes to help when a connection breaks that it has used before.
TEST_F(Http, SendsWhatCostsOnlyOnce)
{
    Shop shop;
    port_ = shop.bind_to_any_port("127.0.0.1");
    std::thread thread([&shop] { shop.listen_after_bind(); });
    EXPECT_EQ(ask("/shop", "buy", Native::Repeat::harmful).first, 200);
    EXPECT_EQ(ask("/shop", "buy", Native::Repeat::harmful).first, Native::noConnection);
    // One for each ask(). A silent second try of the broken request would have made it 3.
    EXPECT_EQ(shop.sold, 2);
    shop.stop();
    thread.join();
}

TEST_F(Http, HandsOverMessagesOfAnyBytes)
{
    server_.Post("/echo", [](const httplib::Request& request, httplib::Response& response) {
        response.set_content(request.body, "application/x-protobuf");
    });
    start();
    // The length has to be given, because the text begins with a zero byte and would otherwise end
    // up empty.
    const std::string bytes("\0\xff\r\n\0x", 6);
    EXPECT_EQ(ask("/echo", bytes), (std::pair{200, bytes}));
    EXPECT_EQ(ask("/nowhere").first, 404);
}

TEST_F(Http, CountsWhateverKeepsAnAnswerAwayAsNoConnection)
{
    server_.Post("/elsewhere", [](const httplib::Request&, httplib::Response& response) {
        // The redirect must not be followed, nor handed over as a status of its own.
        response.set_redirect("http://localhost/");
    });
    server_.Post("/endless", [](const httplib::Request&, httplib::Response& response) {
        // One byte more than the 1000 that sender_ accepts.
        response.set_content(std::string(1001, 'x'), "application/x-protobuf");
    });
    std::promise<void> morning;
    // The handler sleeps until the promise is kept. The future is shared because httplib stores
    // handlers in a std::function, which must be copyable, and a plain future is not.
    server_.Post("/asleep", [night = morning.get_future().share()](
                                const httplib::Request&, httplib::Response&) { night.wait(); });
    const std::pair<int, std::string> none{Native::noConnection, ""};
    start();
    EXPECT_EQ(ask("/elsewhere"), none);
    EXPECT_EQ(ask("/endless"), none);
    HttpSender impatient({.connectSeconds = 60, .seconds = 0.2, .bytes = 1000});
    EXPECT_EQ(ask(impatient, "/asleep", {}, Native::Repeat::harmful), none);
    // Wakes the handler before the server stops; its thread could not finish otherwise, and
    // stopping would wait for it.
    morning.set_value();
    server_.stop();
    EXPECT_EQ(ask("/echo"), none);
}

TEST(LocalSender, AnswersOnTheGamesOwnClock)
{
    auto clock = std::make_unique<ManualClock>();
    // Taken before the clock moves into the loop, which owns it from then on. The object itself
    // stays where it is, so the reference holds as long as the loop lives.
    ManualClock& time = *clock;
    Loop loop(std::move(clock));
    LocalSender sender([](const std::string& path, const std::string& request) {
        return LocalSender::Reply{.body = path + request, .delay = path == "/slow.php" ? 3.0 : 0};
    });
    std::vector<std::string> answers;
    const Native::Answer note{forever, [&](int, std::string body) { answers.push_back(body); }};
    sender.SendProtoBuf("http://game/slow.php", "1", Native::Repeat::harmless, note);
    sender.SendProtoBuf("http://game/fast.php", "2", Native::Repeat::harmless, note);
    EXPECT_TRUE(answers.empty());
    const auto frame = [&](double seconds) {
        time.advance(seconds);
        loop.frame();
    };
    // After 0.1 + 2 seconds only the fast answer is there. Another 1.1 make 3.2, past the delay of
    // 3, so the slow one follows although it was asked for first.
    frame(0.1);
    frame(2);
    EXPECT_THAT(answers, testing::ElementsAre("/fast.php2"));
    frame(1.1);
    EXPECT_THAT(answers, testing::ElementsAre("/fast.php2", "/slow.php1"));
}

TEST(SHA1, GivesLowerCaseDigits)
{
    EXPECT_EQ(SHA1::encode("abc"), "a9993e364706816aba3e25717850c26c9cd0d89d");
}
