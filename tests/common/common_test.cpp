/*
 * Covers the helpers for packed texts, the interval timer and the queue of purchase receipts kept
 * in local_config.json. The queue tests run on a Device, which has its own folder and a clock
 * moved by hand. Making a new LocalConfig there stands for starting the client again, so what it
 * finds must have come from disk. Receipts go in through insert_ReSendProto, are offered again by
 * re_send_proto and leave through remove_ReSendProto.
 */
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/account/LocalConfig.hpp"
#include "game/common/List.hpp"
#include "game/common/Timer.hpp"
#include "game/common/Utils.hpp"

#include <gmock/gmock.h>

#include <fstream>
#include <map>
#include <unistd.h>

using namespace engine;
using nlohmann::json;
using ::testing::ElementsAre;
using ::testing::IsEmpty;

TEST(Utils, PackedTextsAreCutAtTheirSeparators)
{
    EXPECT_THAT(split("a,b", ","), ElementsAre("a", "b"));
    // Four separators give five parts, and empty ones count, also at both ends. Only a wholly
    // empty text gives no part at all.
    EXPECT_THAT(split(",a,,b,", ","), ElementsAre("", "a", "", "b", ""));
    EXPECT_THAT(split("whole", ","), ElementsAre("whole"));
    EXPECT_THAT(split("", ","), IsEmpty());
    // The limit counts cuts, not parts: one cut leaves "b,c" whole.
    EXPECT_THAT(split("a,b,c", ",", 1), ElementsAre("a", "b,c"));
    EXPECT_THROW(split("a", ""), Error);
    // The keys are joined in the map's order and the values ignored. The empty key still takes its
    // place, hence the leading bar.
    EXPECT_EQ(getKeyStringConnectBy(std::map<std::string, int>{{"", 0}, {"1003", 0}}), "|1003");
}

namespace {

// A client of which only the device's own files exist.
class Device : public testing::Test
{
protected:
    Device()
    {
        std::filesystem::remove_all(folder);
        loop.files.setWritable(folder);
    }
    ~Device() override
    {
        // This runs before the members are destroyed, so the app is cleared while the loop still
        // exists.
        app.clear();
        std::filesystem::remove_all(folder);
    }

    // The process number keeps test programs that run side by side out of each other's folder.
    std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("device-" + std::to_string(getpid()));
    std::unique_ptr<ManualClock> ownClock = std::make_unique<ManualClock>();
    // Taken before the next line moves the clock into the loop. The object itself stays where it
    // is, so the tests can go on using this reference, while ownClock is empty from then on.
    ManualClock& clock = *ownClock;
    Loop loop{std::move(ownClock)};
};

using ReceiptQueue = Device;
using IntervalTimer = Device;

} // namespace

TEST_F(IntervalTimer, MakesUpForALateFrame)
{
    double time = 0;
    Timer timer = Timer::create(1.0, [&] { return time; });
    int calls = 0;
    const auto update = [&] { timer.update([&] { ++calls; }); };
    clock.advance(60);
    time = 1;
    update();
    EXPECT_EQ(calls, 0) << "exactly at its end it still runs, whatever a clock on the wall says";
    // The intervals ended at 1 and 2, so two calls are due at 2.5. Each update makes one of them,
    // and the third finds nothing because the next end is at 3.
    time = 2.5;
    update();
    EXPECT_EQ(calls, 1);
    update();
    EXPECT_EQ(calls, 2) << "the second missed interval";
    update();
    EXPECT_EQ(calls, 2);
}

static json receipt(const char* text, int time)
{
    return {{"proto_id", 1},
            {"parameter", {{"sid", "7"}, {"receipt", text}, {"id", "3"}}},
            {"record_time", time}};
}

TEST_F(ReceiptQueue, OutlivesTheClientUntilItsReceiptsAreConfirmed)
{
    LocalConfig().insert_ReSendProto(receipt("first", 1));
    LocalConfig().insert_ReSendProto(receipt("second", 2));
    LocalConfig config;
    EXPECT_EQ(config.values()["last_server_id"], 5);
    config.remove_ReSendProto(receipt("another", 1));
    EXPECT_EQ(config.values()["ReSendProto"].size(), 2u);
    // The stored one has time 1, not 99: the time plays no part in finding a receipt, while the
    // text does, as "another" showed.
    config.remove_ReSendProto(receipt("first", 99));
    EXPECT_EQ(LocalConfig().values()["ReSendProto"], json::array({receipt("second", 2)}));

    const auto rights = std::filesystem::status(folder / "local_config.json").permissions();
    using std::filesystem::perms;
    EXPECT_EQ(rights & (perms::group_all | perms::others_all), perms::none)
        << "receipts are nobody else's";
}

TEST_F(ReceiptQueue, IsSentAgainAndEmptiedByTheAnswers)
{
    app.canRecharge = true;
    loop.files.write(
        "local_config.json",
        json{{"ReSendProto",
              {"nonsense", {{"proto_id", "x"}}, receipt("first", 1), receipt("second", 2)}}}
            .dump());
    LocalConfig config;
    std::vector<std::string> sent;
    // The answer comes while re_send_proto is still at work, so entries vanish from the queue
    // during its walk and none may be skipped for that.
    config.setValidation([&](const Purchase&, const std::string& text) {
        sent.push_back(text);
        config.remove_ReSendProto(receipt(text.c_str(), 99));
    });
    config.re_send_proto();
    app.canRecharge = false;
    EXPECT_THAT(sent, ElementsAre("first", "second"));
    EXPECT_EQ(config.values()["ReSendProto"].size(), 2u) << "of other kinds, and left alone";
}

TEST_F(ReceiptQueue, KnowsEachReceiptWhateverElseIsInTheFile)
{
    json old = receipt("old", 1);
    // Here sid is a number, while receipt() writes it as text. Both must count as the same
    // receipt, or it would be queued twice and could not be removed.
    old["parameter"]["sid"] = 7;
    loop.files.write("local_config.json", json{{"ReSendProto", {{{"proto_id", 1}}, old}}}.dump());
    LocalConfig config;
    const auto waiting = [&config] { return config.values()["ReSendProto"].size(); };
    config.insert_ReSendProto(receipt("old", 2));
    EXPECT_EQ(waiting(), 2u);
    config.insert_ReSendProto(receipt("new", 2));
    EXPECT_EQ(waiting(), 3u) << "an entry that says nothing is no receipt";
    EXPECT_TRUE(config.remove_ReSendProto(receipt("old", 2)));
    EXPECT_EQ(waiting(), 2u);
}

TEST_F(ReceiptQueue, SurvivesOneDamagedFile)
{
    LocalConfig().insert_ReSendProto(receipt("paid", 1));
    const auto file = folder / "local_config.json";
    const std::string whole = *readFile(file);
    std::string letter = whole;
    letter.replace(letter.find("paid"), 4, "pair");
    // The changed letter leaves valid JSON, so parsing alone would not notice it. The other two
    // are a file cut in half and an empty one.
    for (const std::string& damaged : {letter, whole.substr(0, whole.size() / 2), std::string()}) {
        // The stream is a temporary and closes at the end of this statement, so the damage is on
        // disk before LocalConfig reads it.
        std::ofstream(file, std::ios::binary) << damaged;
        EXPECT_EQ(LocalConfig().values()["ReSendProto"], json::array({receipt("paid", 1)}));
    }
}

TEST_F(ReceiptQueue, IncludesWhatAnOlderGameHasAdded)
{
    LocalConfig().insert_ReSendProto(receipt("first", 1));
    json values = json::parse(*readFile(folder / "local_config.json"));
    // Unlike the changed letter above, a whole entry added by another writer must be accepted.
    values["ReSendProto"].push_back(receipt("second", 2));
    std::ofstream(folder / "local_config.json") << values.dump(4); // as all of them write it
    EXPECT_EQ(LocalConfig().values()["ReSendProto"].size(), 2u);
    EXPECT_EQ(LocalConfig().values()["ReSendProto"].size(), 2u) << "and it stays";
}

TEST_F(ReceiptQueue, SurvivesAFileThatCannotBeRead)
{
    // Nothing was saved before, so there is no good state to return to: the defaults apply, and
    // the unreadable file is set aside under another name.
    loop.files.write("local_config.json", R"({"ReSendProto": [{"proto)");
    LocalConfig config;
    EXPECT_EQ(config.values()["last_server_id"], 5);
    int kept = 0;
    for (const auto& file : std::filesystem::directory_iterator(folder))
        if (file.path().filename().string().find("broken") != std::string::npos) ++kept;
    EXPECT_EQ(kept, 1) << "the paid receipts in it can still be rescued";
}
