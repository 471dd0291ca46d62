/*
 * Gives the client damaged replies and damaged archives and checks that it copes. Forger sits in
 * the rehearsal server as trouble.forge and alters replies on their way out, while
 * askForEverything() sends the requests that bring them in. The second test needs no client: it
 * spoils a small ZIP file again and again, unpacks it and looks for files beside the target
 * folder. All chance comes from fixed seeds, so a failure can be repeated.
 */
#include "engine/Files.hpp"
#include "game/App.hpp"
#include "game/account/PlayerRequests.hpp"
#include "game/account/Rewards.hpp"
#include "game/activity/ActivityRequests.hpp"
#include "game/bag/BagRequests.hpp"
#include "game/bulletin/BulletinManager.hpp"
#include "game/campaign/CampaignRequests.hpp"
#include "game/goddess/GoddessRequests.hpp"
#include "game/heroes/HeroRequests.hpp"
#include "game/lottery/LotteryRequests.hpp"
#include "game/mail/MailRequests.hpp"
#include "game/pet/PetRequests.hpp"
#include "game/quest/QuestRequests.hpp"
#include "mox/Unpacker.hpp"
#include "rehearsal/Client.hpp"
#include "rehearsal/Zip.hpp"

#include <google/protobuf/unknown_field_set.h>
#include <gtest/gtest.h>

#include <array>
#include <fstream>
#include <limits>
#include <random>
#include <unistd.h>

using google::protobuf::UnknownField;
using google::protobuf::UnknownFieldSet;

namespace {

// Changes replies without knowing what they are: numbers become absurd ones, texts are cut or
// swell, fields go missing or come twice. The result itself stays, or nobody would read the rest.
class Forger
{
public:
    explicit Forger(unsigned seed) : random_(seed) {}

    void operator()(std::string& reply)
    {
        // One reply in twenty is cut at any point, from nothing left to nothing lost. The + 1 also
        // keeps below() from being asked for 0 when the reply is empty.
        if (chance(20)) {
            reply.resize(below(reply.size() + 1));
            return;
        }
        UnknownFieldSet fields;
        // What cannot be read as protobuf fields goes out as it came.
        if (fields.ParseFromString(reply)) reply = forged(fields, true);
    }

private:
    std::size_t below(std::size_t end)
    {
        // end must be at least 1: with 0, end - 1 would wrap around to the largest number.
        return std::uniform_int_distribution<std::size_t>(0, end - 1)(random_);
    }
    bool chance(std::size_t oneIn) { return below(oneIn) == 0; }

    std::string forged(const UnknownFieldSet& fields, bool isReply = false)
    {
        UnknownFieldSet changed;
        for (int i = 0; i < fields.field_count(); ++i) {
            const UnknownField& field = fields.field(i);
            // Only field 1 of the outermost message is the result. Nested messages are forged with
            // isReply false, so their field 1 is fair game.
            const bool result = isReply && field.number() == 1;
            // About one field in twelve is dropped, the others are kept and perhaps changed.
            if (result || !chance(12)) {
                changed.AddField(field);
                if (!result) change(*changed.mutable_field(changed.field_count() - 1));
            }
            // Adds the field as it was before any change. A field dropped above can thus come
            // back, and one that was kept comes twice, perhaps with two different values.
            if (!result && chance(30)) changed.AddField(field);
        }
        std::string text;
        changed.SerializeToString(&text);
        return text;
    }

    void change(UnknownField& field)
    {
        // The smallest 32-bit number is widened with its sign, the way protobuf writes a negative
        // int32.
        constexpr std::array<std::uint64_t, 7> numbers{
            0,
            1,
            1'000'000,
            std::numeric_limits<std::int32_t>::max(),
            static_cast<std::uint64_t>(std::numeric_limits<std::int32_t>::min()),
            std::numeric_limits<std::uint64_t>::max(), // -1
            std::numeric_limits<std::int64_t>::max()};
        if (field.type() == UnknownField::TYPE_VARINT) {
            if (chance(6)) field.set_varint(numbers[below(numbers.size())]);
        } else if (field.type() == UnknownField::TYPE_LENGTH_DELIMITED) {
            std::string& text = *field.mutable_length_delimited();
            UnknownFieldSet inner;
            // On the wire a nested message looks just like a text, so whatever parses is taken for
            // a message and forged field by field. The rest is left alone five times in six;
            // otherwise it is cut, or replaced by up to 2999 copies of one byte.
            if (!text.empty() && inner.ParseFromString(text))
                text = forged(inner);
            else if (chance(6))
                text = chance(2) ? text.substr(0, below(text.size() + 1))
                                 : std::string(below(3000), static_cast<char>(below(256)));
        }
    }

    std::mt19937 random_;
};

// Everything that the city and its screens ask for.
void askForEverything()
{
    PublicApi::Send_Player_Login();
    PublicApi::Send_Player_Info_Ext();
    PublicApi::Send_Player_Info_Player();
    PublicApi::Send_Player_Info_Bag();
    PublicApi::Send_Player_Info_Chapter();
    PublicApi::getCityPlayer({});
    PublicApi::Send_Bag_Item({});
    PublicApi::Send_Bag_Equip({});
    PublicApi::Send_skill_Bag({});
    PublicApi::Send_Bag_Card({});
    PublicApi::Send_Strength_Card({});
    PublicApi::Send_Quest_eqpDetile(1003, {});
    for (const int type : {1, 2, 3}) PublicApi::Send_Quest_List(type);
    PublicApi::Send_quest_PetList();
    PublicApi::Send_Quest_PetDetail();
    PublicApi::Send_Skill_List({});
    PublicApi::Send_CardStar_List({});
    for (const int type : {1, 3, 4})
        PublicApi::sendTroupList(Consts::GETORSAVETRP::GET, type, {}, {});
    PublicApi::sendSlaveList({});
    PublicApi::sendCityList(3, 1, {});
    PublicApi::Send_HeavenEndless({});
    PublicApi::getGoddessList({});
    PublicApi::goddessLoveList({});
    PublicApi::getRuneList({});
    PublicApi::getMailInfo({});
    for (const int type : {1, 2, 3, 4}) PublicApi::getActivityInfo(type, {});
    PublicApi::Send_Quest_Lottery({});
    PublicApi::Send_Bulletin_List({});
    PublicApi::Send_cdkey("WELCOME", {});
    // Uses up one of the nine that the player starts with, so the five rounds don't run out of
    // them.
    PublicApi::fastUse(70001, 1, {}, {});
}

} // namespace

// Seeds that once found a fault, and a few more.
TEST(HostileServer, NeverBringsTheClientDown)
{
    for (const unsigned seed : {1, 2, 3, 4, 5}) {
        // Names the seed in the message of any check that fails below.
        SCOPED_TRACE(seed);
        Client client(
            player().withLevel(20).withHero(1003).withPet(9001).withItem(70001, 9).withMail(
                "你好"));
        // Set only after the client was built, so that it starts with whole replies.
        client.server().trouble.forge = Forger(seed);
        client.clock().advance(301); // left alone for so long, the city loads anew
        client.pass(3);
        for (int i = 0; i < 5; ++i) {
            askForEverything();
            client.pass(1);
        }
        // From here on replies are whole again, so what follows depends on the state that the
        // forged ones have left behind.
        client.server().trouble.forge = {};
        client.pass(3);
        // A server error has to lead back to the login. Getting there shows that the client still
        // runs and reacts after all it was told.
        client.server().trouble.status = 503;
        PublicApi::Send_Player_Info();
        client.pass(1);
        client.server().trouble.status = 200;
        client.passUntilScene("MenuLogin");
    }
}

TEST(HostileServer, WritesNothingOutsideTheUpdatesFolder)
{
    namespace fs = std::filesystem;
    // The process number keeps runs at the same time out of each other's folders.
    const fs::path folder = fs::temp_directory_path() / ("hostile-" + std::to_string(getpid()));
    // Three levels deep, so that a path climbing out by one, two or three steps lands in a/b, a or
    // folder, where the check at the end looks.
    const fs::path target = folder / "a/b/target";
    const fs::path archive = folder / "archive.zip";
    fs::create_directories(target);
    writeZip(archive, {{"resource/aa/b.txt", "b"}, {"cc/dd/e.txt", "e"}, {"ff", "f"}});
    // Kept in memory, because the file is overwritten each round and every round starts from the
    // undamaged bytes.
    const std::string whole = *engine::readFile(archive);
    std::mt19937 random(1);
    const auto below = [&](std::size_t end) { return random() % end; };
    for (int i = 0; i < 500; ++i) {
        // One to eight bytes are changed. Two changes in three put in a dot, a slash, a backslash
        // or a zero byte, which make up paths; the others put in any byte.
        std::string bytes = whole;
        // Those that lead elsewhere more often than others.
        for (std::size_t changes = 1 + below(8); changes > 0; --changes)
            bytes[below(bytes.size())] =
                below(3) ? "./\\\0"[below(4)] : static_cast<char>(random());
        // One archive in four also loses its end, at least the last byte.
        if (below(4) == 0) bytes.resize(below(bytes.size()));
        std::ofstream(archive, std::ios::binary) << bytes;
        // Whether unpacking succeeds doesn't matter here, only where files end up.
        engine::Unpacker(archive, target).work(10);
    }
    // Besides the archive, only the folders on the way to the target may be there: a, a/b and the
    // target itself.
    for (const fs::path& folders : {folder, folder / "a", folder / "a/b"})
        for (const auto& entry : fs::directory_iterator(folders))
            EXPECT_TRUE(entry.path() == archive ||
                        target.string().starts_with(entry.path().string()))
                << entry.path();
    fs::remove_all(folder);
}
