/*
 * Checks the number formats, the lookups in the game's tables and the player's progress through
 * the campaign. Most tests run on a handful of JSON rows that GameData reads through readFixture.
 * The stage manager is then set up from the session's chapters, and server replies are merged into
 * the same records that the tables hold. These objects live in the global app, so they are created
 * in a fixed order and cleared after use. The last test does the same with the game's own files
 * and walks its chapter chains.
 */
#include "Fight.pb.h"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/pieces/NumberText.hpp"
#include "game/player/FileManager.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerCityInfo.hpp"
#include "game/player/PlayerStageManager.hpp"

#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

using namespace testing;

// The three functions differ at the edges, and the table pins that down. The first leaves a gap
// behind the last group, except for a lone 0, and gives nothing for negative numbers. The second
// groups from the right and treats the minus as one more character, so -123 becomes "- 123". The
// third sets at most two gaps, as 1234 567 890 shows, and leaves -1234 ungrouped.
TEST(NumberText, GroupsDigitsInThreeManners)
{
    const struct
    {
        std::int64_t number;
        const char *format, *space, *form;
    } cases[] = {
        {0, "0", "0", "0"},
        {999, "999 ", "999", "999"},
        {1000, "1 000 ", "1 000", "1 000"},
        {100001, "100 001 ", "100 001", "100 001"},
        {1000001, "1 000 001 ", "1 000 001", "1 000 001"},
        {1234567890, "1 234 567 890 ", "1 234 567 890", "1234 567 890"},
        {-1234, "", "-1 234", "-1234"},
        {-123, "", "- 123", "-123"},
    };
    for (const auto& [number, format, space, form] : cases) {
        EXPECT_EQ(setStringFormat(number), format);
        EXPECT_EQ(addStringSpace(number), space);
        EXPECT_EQ(getnumformat(number), form);
    }
    // The separator can be chosen; the cases above use the default, a space.
    EXPECT_EQ(getnumformat(999999, ","), "999,999");
}

namespace {

// A small campaign and a few rows of what belongs to it.
std::optional<std::string> readFixture(const std::string& name)
{
    // Numbers appear as text in some rows and as plain numbers in others, as with starRule,
    // winType and mst_type, so both ways of writing them have to be read. Some rows lack fields on
    // purpose, to show what stands in for them.
    static const std::map<std::string, std::string> files{
        {"defineChapter.json", R"({
            "1": {"chapter_id": 1, "type": 1, "prev_id": 0, "next_id": 3},
            "3": {"chapter_id": 3, "type": 1, "prev_id": 1, "next_id": 0},
            "7": {"chapter_id": 7, "type": 3, "prev_id": 0, "next_id": 0}})"},
        {"defineSection.json", R"({
            "10110": {"section_id": 10110, "chapter_id": 1, "type": 1, "starRule": "1", "winType": "0",
                      "drawType": "3", "playSecond": "90", "tmx_id": "21", "energyRequire": 6,
                      "displayReward": [{"type": 1, "num": 100}, {"type": 4, "id": 10001},
                                        {"type": 5, "id": 201}, {"type": 4, "id": 10001},
                                        {"type": 4, "id": 666}]},
            "10101": {"section_id": 10101, "chapter_id": 1, "type": 1, "starRule": 1, "winType": 0,
                      "drawType": 1, "playSecond": 60}})"},
        {"defineCity.json", R"({"1": {"city_id": 1, "type": 3, "chapter_id": 7, "priority": 1,
                                      "displayReward": "5|201|1&1|0|50&5|202|1"}})"},
        {"defineItem.json", R"({
            "10001": {"item_id": 10001, "type": "1", "name": "小药水"},
            "130001": {"item_id": 130001, "type": "16"}, "130002": {"item_id": 130002, "type": "16"},
            "100001": {"item_id": 100001, "type": 10, "compose_setting": {"product_id": 11001}}})"},
        {"defineEquip.json", R"({"201": {"equip_id": 201, "quality": 2, "type": 1, "icon": "sword"},
                                 "202": {"equip_id": 202, "quality": 3, "type": 1, "icon": "cap"}})"},
        {"defineCard.json", R"({
            "11001": {"card_type": 1001, "star": 1, "role_type": 1, "lead_type": 2, "model_icon": 12,
                      "base_hp": 100, "multi_hp": 2.5, "multi_pa": 0, "multi_ma": 0, "multi_arm": 0,
                      "multi_mr": 0},
            "12001": {"card_type": 2001, "star": 1, "role_type": 1, "lead_type": 3, "multi_hp": 0,
                      "multi_pa": 0, "multi_ma": 0, "multi_arm": 0, "multi_mr": 0,
                      "extra_monster": {"mst_type": 6}},
            "12002": {"card_type": 2002, "star": 1, "role_type": 1, "lead_type": 3, "multi_hp": 0,
                      "multi_pa": 0, "multi_ma": 0, "multi_arm": 0, "multi_mr": 0,
                      "extra_monster": {"mst_type": "5"}}})"},
        {"defineActivity.json", R"({
            "1": {"type": 9, "value": 1, "start_date": "2015-3-1"},
            "2": {"type": 9, "value": 2, "start_date": "2015-10-1"},
            "3": {"type": 9, "value": 3, "start_date": "2015-4-1"},
            "4": {"type": 9, "value": 4, "start_date": "2015-10-01"},
            "5": {"type": 1, "value": 7, "start_date": "2015-3-1"},
            "6": {"type": 1, "value": 6, "start_date": "2015-4-1"}, "7": {"type": 5}})"},
        {"defineHeroEffectAudio.json", R"({"012": {"attack_1": {"frameNum": 5, "music": "slash"},
                                                   "idle": {"frameNum": 5, "music": "yawn"}}})"},
        {"definePos.json", R"({"1": [[{"x": 1, "y": 2}, {"x": 3, "y": 4}], [{"x": 5, "y": 6}]]})"},
    };
    const auto file = files.find(name);
    // A table that is not listed is read as an empty object, not as a file that can't be found, so
    // the fixture holds just what the tests look at.
    return file == files.end() ? "{}" : file->second;
}

class GameDataTest : public Test
{
protected:
    // The loop is a member and therefore exists before this body runs. The stages come last,
    // because init() takes the chapters from the session.
    GameDataTest()
    {
        app.fileManager = std::make_unique<FileManager>();
        app.GameData = std::make_unique<GameData>(readFixture);
        app.GameSession = std::make_unique<GameSession>();
        app.PlayerStageManager = std::make_unique<PlayerStageManager>();
        app.PlayerStageManager->init(app.GameSession->getChapterData());
    }
    // The global app would carry these objects into the next test. They are cleared here, while
    // the loop member is still alive, as members are destroyed after this body.
    ~GameDataTest() override { app.clear(); }

    GameData& data() { return *app.GameData; }
    PlayerStageManager& stages() { return *app.PlayerStageManager; }

    // What the server says about stage 10101 and one that we don't know.
    static pb::SectionListResponse progress()
    {
        pb::SectionListResponse reply;
        reply.mutable_chapter_item()->set_can_play(1);
        reply.mutable_chapter_item()->mutable_define_chapter()->set_chapter_id(1);
        reply.mutable_chapter_item()->mutable_define_chapter()->set_type(1);
        // The tables have a row for 10101 and none for 10102, so one reply covers both updating a
        // stage and adding one.
        for (const int id : {10101, 10102}) {
            pb::SectionItemPB& section = *reply.add_lists();
            section.mutable_define_section()->set_section_id(id);
            section.set_is_played(1);
            section.set_star(2);
        }
        return reply;
    }

    engine::Loop loop{std::make_unique<engine::ManualClock>()};
};

} // namespace

TEST_F(GameDataTest, FindsItemsAndRewardsByWhatTheyAreFor)
{
    EXPECT_THAT(data().getMaterialsDefine(), ElementsAre(Key(130001), Key(130002)));
    EXPECT_THAT(data().getItemsDefineByType(99), IsEmpty());
    // Two rows share the newest date, written once as 2015-10-1 and once as 2015-10-01. Dates must
    // be compared as dates: as text, 2015-4-1 would come after both of them.
    EXPECT_THAT(data().getDLRewardDefine(9), ElementsAre(Key(2), Key(4))); // the newest round
    // For this type the older round is kept too. The keys are the values of the rows and not their
    // ids: row 5 has the value 7, and row 6 has the value 6.
    EXPECT_THAT(data().getDLRewardDefine(1), ElementsAre(Key(6), Key(7)));
    // A row without a value is filed under 0.
    EXPECT_THAT(data().getDLRewardDefine(5), ElementsAre(Pair(0, data().activities.find(7))));
    // The positions come in nested lists of two and one, which are joined into a single list of
    // three.
    EXPECT_EQ(data().getPosListByChapterId(1).size(), 3u);
    EXPECT_THAT(data().getPosListByChapterId(2), IsEmpty());
}

TEST_F(GameDataTest, AnswersForRoles)
{
    // Base 100 plus 2.5 for each of 10 levels makes 125. A role without a card has 0.
    EXPECT_EQ(data().getRoleTotalHp(11001, 10), 125);
    EXPECT_EQ(data().getRoleTotalHp(5, 10), 0);
    // The card's model_icon of 12 is filled up to three digits for the folder and the file name.
    EXPECT_EQ(data().getHeroIconRoot(1, 1001), "hero/012/hero_012_thumbnail_m.png");
    // The way leads from the soul item through its product_id 11001 to that card and its icon. An
    // item that composes nothing has no such icon and gives an empty text.
    EXPECT_EQ(data().getDebriHeadIcon(100001), "hero/012/hero_012_thumbnail_m.png");
    EXPECT_EQ(data().getDebriHeadIcon(10001), "");
    const auto tests = [&](int role) {
        return std::array{data().ifIsBoss(role), data().ifIsxBoss(role), data().judgeIsBoss(role),
                          data().ifIsDaBoss(role)};
    };
    // The order is that of the lambda above. An mst_type of 6 makes a great boss, 5 a lesser one,
    // and a card without extra_monster is no boss at all.
    EXPECT_THAT(tests(12001), ElementsAre(true, false, false, true));
    EXPECT_THAT(tests(12002), ElementsAre(true, true, true, false));
    EXPECT_THAT(tests(11001), Each(false));
}

TEST_F(GameDataTest, AMovementIsHeardOnItsFrame)
{
    const std::filesystem::path folder = std::filesystem::path(TempDir()) / "gamedata";
    std::filesystem::create_directories(folder / "audio/effectaudio");
    const char silence[] =
        "RIFF\x26\0\0\0WAVEfmt \x10\0\0\0\1\0\1\0\x44\xac\0\0\x88\x58\1\0\2\0\x10\0"
        "data\2\0\0\0\0";
    // The length is passed along because the data contains zero bytes, at which a text would end.
    // The stream is a temporary, so the file is closed and complete before anything plays it.
    std::ofstream(folder / "audio/effectaudio/slash.wav", std::ios::binary)
        .write(silence, sizeof silence);
    loop.files.searchLast(folder);
    loop.device = engine::Device::android;
    // Three near misses: the wrong frame, a movement that stays silent although its row names this
    // frame, and a model without a row. Model 12 itself is found under the key 012.
    data().playEffectAudio(12, "attack_1", 4);
    data().playEffectAudio(12, "idle", 5);
    data().playEffectAudio(13, "attack_1", 5);
    EXPECT_EQ(loop.sound.lastEffect(), "");
    data().playEffectAudio(12, "attack_1", 5);
    EXPECT_EQ(loop.sound.lastEffect(), "audio/effectaudio/slash.wav");
}

TEST_F(GameDataTest, TheBackdropIsThereBeforeTheScreenShows)
{
    const auto scene = engine::make<engine::Scene>();
    loop.scenes.replace(scene);
    loop.frame();
    auto& screen = scene->add(engine::make<engine::Node>());
    bool shown = false;
    // The work takes two frames: the first adds the backdrop, below the screen's other children
    // because of its order of -1, and the second calls back. A screen shown earlier would appear
    // without its backdrop.
    GameData::addCapBlurEffect(screen, [&] { shown = true; });
    EXPECT_FALSE(screen.childByTag(Consts::Tags::Blur));
    loop.frame();
    ASSERT_TRUE(screen.childByTag(Consts::Tags::Blur));
    EXPECT_EQ(screen.childByTag(Consts::Tags::Blur)->order(), -1);
    EXPECT_FALSE(shown);
    loop.frame();
    EXPECT_TRUE(shown);

    shown = false;
    // With false as the last argument the callback runs inside the call, without waiting for a
    // frame.
    GameData::addCapBlurEffect(
        screen, [&] { shown = true; }, false);
    EXPECT_TRUE(shown);
}

TEST_F(GameDataTest, TheCampaignIsWalkedAlongItsChain)
{
    std::vector<int> walked;
    // A next_id of 0 names no chapter, so getChapter() returns null and the walk ends.
    for (auto* chapter = stages().getFirstChapterOfType(1); chapter;
         chapter = stages().getChapter(1, chapter->next_id))
        walked.push_back(chapter->chapter_id);
    EXPECT_THAT(walked, ElementsAre(1, 3));
    // Chapters can also be asked for by text keys. The stages come sorted by id, although the
    // fixture lists 10110 first.
    EXPECT_THAT(stages().getChapter("1", "1")->getSectionIds(), ElementsAre(10101, 10110));
    // The addresses are compared, not the contents: the manager hands out the very record in the
    // table, so a change made through one is seen through the other.
    EXPECT_EQ(stages().getSectionByID(10110), &data().sections.get(10110));
    EXPECT_EQ(stages().getSectionByID(10199), nullptr);
    EXPECT_EQ(stages().getSectionByID(10110)->getMap(), "scene/quest/21.tmx");
}

TEST_F(GameDataTest, RepliesFillTheProgressOfTheirStagesOnly)
{
    // This stage belongs to the chapter of the reply but is not mentioned in it, so its three
    // stars must survive the update.
    PlayerSectionInfo& other = *stages().getSectionByID(10110);
    other.star = 3;
    pb::SectionListResponse reply = progress();
    reply.mutable_lists(0)->mutable_define_section()->set_energyrequire(9);
    PlayerChapterInfo* const chapter = stages().updateAndGetChapter(reply);
    ASSERT_EQ(chapter, stages().getChapter(1, 1));
    EXPECT_EQ(chapter->can_play, 1);
    const PlayerSectionInfo& section = *stages().getSectionByID(10101);
    EXPECT_EQ(section.is_play, 1);
    EXPECT_EQ(section.star, 2);
    // The definition in the tables changes along with the progress, and fields that the reply does
    // not set keep their old values.
    EXPECT_EQ(data().getStagesDefine().get(10101).energyRequire, 9);
    EXPECT_EQ(section.playSecond, 60); // not set by the server
    EXPECT_EQ(other.star, 3);
    // The stage that had no row is added, and it takes its place by id between the two known ones.
    EXPECT_THAT(chapter->getSectionIds(), ElementsAre(10101, 10102, 10110));
    EXPECT_EQ(chapter->getSection(10102)->star, 2);

    // Called for its effect alone: it resets the shared record, which the reference taken above
    // then shows.
    PlayerSectionInfo::create(10101);
    EXPECT_EQ(section.star, 0);

    // A chapter that the tables don't have, or a reply that names none, gives null, so callers
    // have to check the result.
    reply.mutable_chapter_item()->mutable_define_chapter()->set_chapter_id(8);
    EXPECT_EQ(stages().updateAndGetChapter(reply), nullptr);
    reply.clear_chapter_item();
    EXPECT_EQ(stages().updateAndGetChapter(reply), nullptr);
}

TEST_F(GameDataTest, AStageThatTheServerDescribesWronglyKeepsItsRow)
{
    pb::SectionListResponse reply = progress();
    reply.mutable_lists(0)->mutable_define_section()->set_energyrequire(9);
    // This text can't be read as a number, so the whole definition is refused: the valid energy of
    // 9 is dropped with it, and the row keeps its 1 and 0.
    reply.mutable_lists(0)->mutable_define_section()->set_starrule("three");
    PlayerChapterInfo* const chapter = stages().updateAndGetChapter(reply);
    ASSERT_TRUE(chapter);
    const PlayerSectionInfo& section = *chapter->getSection(10101);
    EXPECT_EQ(section.starRule, 1);
    EXPECT_EQ(section.energyRequire, 0);
    EXPECT_EQ(section.star, 2) << "the player's progress on it counts all the same";
    EXPECT_TRUE(chapter->getSection(10102)) << "the reply goes on behind it";
}

TEST_F(GameDataTest, RewardsOfStagesAndCitiesAreItemsAndEquipment)
{
    // Of five entries two remain: type 1 is neither an item nor equipment, item 10001 is listed
    // twice and shown once, and item 666 has no row.
    EXPECT_THAT(stages().getSectionByID(10110)->getDisplayRewardItems(),
                ElementsAre(Field(&RewardRow::name, "小药水"), Field(&RewardRow::icon, "sword")));
    // A city writes its rewards as text, with & between entries and | between their fields,
    // beginning with type and id. Types 5 lead to equipment 201 and 202, and the entry of type 1
    // is left out.
    EXPECT_THAT(PlayerCityInfo(1).getDisplayRewardItems(),
                ElementsAre(Field(&RewardRow::quality, 2), Field(&RewardRow::quality, 3)));
    EXPECT_THAT(PlayerCityInfo(2).getDisplayRewardItems(), IsEmpty());
}

TEST(ShippedGameData, HasAWholeCampaign)
{
    engine::Loop loop{std::make_unique<engine::ManualClock>()};
    loop.files.searchGame();
    app.GameData = std::make_unique<GameData>();
    app.fileManager = std::make_unique<FileManager>();
    app.GameSession = std::make_unique<GameSession>();
    app.PlayerStageManager = std::make_unique<PlayerStageManager>();
    // The count of failures belongs to the whole program and may already be above zero, so the
    // difference is what counts.
    const int before = engine::failures();
    app.PlayerStageManager->init(app.GameSession->getChapterData());
    EXPECT_EQ(engine::failures(), before) << "every stage has its chapter";
    for (const auto& [type, chapters] : app.GameSession->getChapterData()) {
        PlayerChapterInfo* chapter = app.PlayerStageManager->getFirstChapterOfType(std::stoi(type));
        std::size_t walked = 0;
        // The limit ends a chain that runs in a circle. With 3 chapters the walk stops at 4 at the
        // latest, and the comparison below fails instead of the loop running for ever. A chain
        // that breaks off early gives too small a number.
        for (; chapter && walked <= chapters.size(); ++walked) {
            EXPECT_THAT(chapter->getSectionIds(), Not(IsEmpty())) << chapter->chapter_id;
            chapter = app.PlayerStageManager->getChapter(type, chapter->next_id);
        }
        EXPECT_EQ(walked, chapters.size()) << "the chain of type " << type;
    }
    // Cleared by hand, since this test has no fixture to do it, and before the local loop is
    // destroyed.
    app.clear();
}
