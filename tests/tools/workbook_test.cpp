/*
 * Checks how xlsx workbooks and csv files are read and written, each test in a temporary folder
 * that is removed afterwards. The Workbooks fixture packs a small xlsx by hand; its tests change
 * cells through Workbook and Sheet and then look at the raw parts of the zip or at a second
 * Workbook opened on the file. The csv tests cover two readers with different rules:
 * csv::decodeLine takes one line, while LoadCsv lets a record run over several.
 */
#include "engine/Files.hpp"
#include "engine/Guard.hpp"
#include "game/player/GameData.hpp"
#include "game/tools/Columns.hpp"
#include "game/tools/Csv.hpp"
#include "game/tools/WriteWorkbooks.hpp"
#include "tests/Zip.hpp"

#include <gmock/gmock.h>

#include <fstream>
#include <unistd.h>

using namespace testing;
namespace fs = std::filesystem;

namespace {

struct Folder : Test
{
    // The process id keeps test programs that run at the same time out of each other's folders.
    const fs::path folder = fs::path(TempDir()) / ("workbooks-" + std::to_string(getpid()));
    void SetUp() override
    {
        fs::remove_all(folder);
        fs::create_directories(folder);
    }
    void TearDown() override { fs::remove_all(folder); }
    fs::path write(const char* name, const std::string& text) const
    {
        std::ofstream(folder / name, std::ios::binary) << text;
        return folder / name;
    }
};

struct Csv : Folder
{};

// What another program makes of a workbook: shared texts, looks, formulas and their order.
struct Workbooks : Folder
{
    const fs::path path = folder / "卡.xlsx";
    const std::string drawing = "<a strange='part'/>";

    void SetUp() override
    {
        // The folder has to exist before the zip is written. In the sheet, row 5 is absent, A4
        // points to shared text 1, and C6 has no formula text of its own but refers to the one
        // shared from C4.
        Folder::SetUp();
        writeZip(
            path,
            {
                {"[Content_Types].xml", "<Types><Override PartName='/xl/calcChain.xml'/><Override "
                                        "PartName='/xl/b.xml'/></Types>"},
                {"xl/workbook.xml", "<workbook><sheets><sheet name='a' r:id='r7'/></sheets>"
                                    "<calcPr calcId='1'/></workbook>"},
                {"xl/_rels/workbook.xml.rels",
                 "<Relationships><Relationship Id='r7' Target='worksheets/one.xml'/>"
                 "<Relationship Id='r8' Target='calcChain.xml'/></Relationships>"},
                {"xl/calcChain.xml", "<calcChain><c r='C4'/></calcChain>"},
                {"xl/drawing.xml", drawing},
                {"xl/sharedStrings.xml",
                 "<sst><si><t>一</t></si><si><r><t>粗</t></r><r><t> 细</t></r>"
                 "<rPh><t>x</t></rPh></si></sst>"},
                {"xl/worksheets/one.xml",
                 "<worksheet><cols/><sheetData>"
                 "<row r='4' spans='1:3'><c r='A4' t='s' s='3'><v>1</v></c><c "
                 "r='B4'><v>12.50</v></c>"
                 "<c r='C4' s='2'><f t='shared' ref='C4:C6' "
                 "si='0'>B4*$B$4+SUM(A4:B4)&amp;\"B4\"</f><v>7</v></c>"
                 "</row>"
                 "<row r='6'><c r='C6'><f t='shared' si='0'/><v>8</v></c></row>"
                 "</sheetData><mergeCells/></worksheet>"},
            });
    }
    // One part of the file as it lies on the disk.
    std::string part(const std::string& name) const
    {
        // Goes through libarchive, so the check doesn't rest on the code under test. A part that
        // isn't there gives "none"; of any other, up to 65536 bytes are returned.
        archive* const zip = archive_read_new();
        archive_read_support_format_zip(zip);
        archive_read_open_filename(zip, path.c_str(), 10240);
        std::string text = "none";
        for (archive_entry* entry; archive_read_next_header(zip, &entry) == ARCHIVE_OK;) {
            if (name != archive_entry_pathname(entry)) continue;
            text.resize(65536);
            text.resize(std::size_t(archive_read_data(zip, text.data(), text.size())));
        }
        archive_read_free(zip);
        return text;
    }
};

} // namespace

TEST_F(Workbooks, KeepWhatTheyDontKnow)
{
    Workbook book(path);
    Sheet& sheet = book.sheet(0);
    // Shared text 1 consists of two runs, which are joined, while the x in rPh is left out. 12.50
    // is read as a number and loses its last zero.
    EXPECT_EQ(textOf(sheet.read(4, 1)), "粗 细");
    EXPECT_EQ(textOf(sheet.read(4, 2)), "12.5");
    EXPECT_EQ(textOf(sheet.read(5, 2)), "");

    // A value that is there already changes nothing, not even the file.
    const auto before = engine::readFile(path);
    EXPECT_FALSE(sheet.write(4, 3, 7.0));
    EXPECT_FALSE(sheet.write(9, 9, ""));
    EXPECT_EQ(book.save(), "");
    EXPECT_EQ(engine::readFile(path), before);

    // This text needs escaping in XML, and its final space has to come back too. Row 5 doesn't
    // exist yet and must be put between rows 4 and 6.
    sheet.write(4, 1, "a<b & ");
    sheet.write(5, 2, 0.1);
    EXPECT_EQ(book.save(), "");
    EXPECT_EQ(part("xl/drawing.xml"), drawing);
    // No formula was given up, so the chain stays. But C4 calculates from A4, which has changed,
    // and its stored 7 may be out of date, hence fullCalcOnLoad.
    EXPECT_NE(part("xl/calcChain.xml"), "none");
    EXPECT_THAT(part("xl/worksheets/one.xml"),
                AllOf(HasSubstr("<cols/><sheetData>"), HasSubstr("<mergeCells/>"),
                      HasSubstr("s=\"3\""),
                      HasSubstr("<row r=\"5\"><c r=\"B5\"><v>0.1</v></c></row><row r=\"6\">")));
    EXPECT_THAT(part("xl/workbook.xml"), HasSubstr("fullCalcOnLoad=\"1\""));

    Workbook again(path);
    EXPECT_EQ(textOf(again.sheet(0).read(4, 1)), "a<b & ");
    EXPECT_EQ(again.sheet(0).lastRow(), 6);
}

TEST_F(Workbooks, GiveUpTheFormulaOfWhatIsWrittenAndOfNothingElse)
{
    Workbook book(path);
    // C4 holds the formula text that C6 shares. Once it is overwritten, C6 needs its own, moved
    // down by two rows: B4 becomes B6, while $B$4 and the quoted "B4" stay. The chain names C4, so
    // it goes together with the two entries that point to it.
    EXPECT_TRUE(book.sheet(0).write(4, 3, 9.0));
    EXPECT_EQ(book.save(), "");
    EXPECT_EQ(part("xl/calcChain.xml"), "none");
    EXPECT_THAT(part("[Content_Types].xml"), AllOf(Not(HasSubstr("calc")), HasSubstr("b.xml")));
    EXPECT_THAT(part("xl/_rels/workbook.xml.rels"), AllOf(Not(HasSubstr("calc")), HasSubstr("r7")));
    EXPECT_THAT(part("xl/worksheets/one.xml"),
                AllOf(HasSubstr("<c r=\"C4\" s=\"2\"><v>9</v></c>"),
                      HasSubstr("<f>B6*$B$4+SUM(A6:B6)&amp;\"B4\"</f><v>8</v>")));
}

TEST_F(Workbooks, AreNeverWrittenOverTheWorkOfAnotherProgram)
{
    Workbook one(path);
    Workbook other(path);
    // Both have read the same file. After the first save it is no longer the one that other knows,
    // so other is refused but keeps its change.
    one.sheet(0).write(4, 2, 1.0);
    other.sheet(0).write(4, 2, 2.0);
    EXPECT_EQ(one.save(), "");
    EXPECT_NE(other.save(), "");
    EXPECT_EQ(textOf(Workbook(path).sheet(0).read(4, 2)), "1");
    one.sheet(0).write(4, 2, 3.0);
    EXPECT_EQ(one.save(), ""); // its own save is no change by another
    EXPECT_TRUE(other.changed());
    EXPECT_TRUE(other.outdated());
    EXPECT_FALSE(one.outdated());

    EXPECT_THROW(Workbook(write("bad.xlsx", "no zip")), engine::Error);
    EXPECT_THROW(Workbook(folder / "none.xlsx"), engine::Error);
}

TEST_F(Workbooks, AreReplacedWhereTheyLieAndOnlyIfTheyMayBe)
{
    const fs::path link = folder / "link.xlsx";
    fs::create_symlink(path, link);
    Workbook book(link);
    book.sheet(0).write(4, 2, 1.0);
    // The refused save doesn't lose the edit: once the permissions allow it, the same book writes
    // its 1 through the link. The link stays a link, and the file keeps its 0660.
    fs::permissions(path, fs::perms(0444));
    EXPECT_THAT(book.save(), HasSubstr("只读"));
    EXPECT_EQ(textOf(Workbook(path).sheet(0).read(4, 2)), "12.5");

    fs::permissions(path, fs::perms(0660)); // shared with colleagues
    EXPECT_EQ(book.save(), "");
    EXPECT_TRUE(fs::is_symlink(link));
    EXPECT_EQ(textOf(Workbook(path).sheet(0).read(4, 2)), "1");
    EXPECT_EQ(fs::status(path).permissions(), fs::perms(0660));
}

TEST_F(Workbooks, AreMadeFromTheGamesDefinitions)
{
    engine::Files files;
    files.searchGame();
    const GameData data([&](const std::string& name) { return files.read(name); });
    ASSERT_TRUE(writeWorkbooks(data, folder));

    Workbook cards(folder / cardWorkbook(CardKind::npc));
    EXPECT_EQ(textOf(cards.sheet(0).read(nameRow, columnOf("V"))), "life");
    const int id = std::stoi(textOf(cards.sheet(0).read(firstRow, columnOf("B"))));
    EXPECT_EQ(textOf(cards.sheet(0).read(firstRow, columnOf("V"))),
              data.cards.get(id).base_hp.text());

    for (const char* const where : {"", "old"}) {
        Workbook sections(folder / where / sectionWorkbook);
        ASSERT_EQ(sections.sheetCount(), 2u);
        Sheet& sheet = sections.sheet(1);
        // There is one row for each section below the names, so the last row is their number plus
        // nameRow.
        EXPECT_EQ(std::size_t(sheet.lastRow()), data.sections.size() + nameRow);
        const auto& section = data.sections.get(textOf(sheet.read(firstRow, 1)));
        EXPECT_EQ(textOf(sheet.read(firstRow, *where ? 18 : 21)), section.enemySetting);
    }

    // Whatever designers have made of them since stays.
    cards.sheet(0).write(firstRow, 1, "改");
    EXPECT_EQ(cards.save(), "");
    EXPECT_TRUE(writeWorkbooks(data, folder));
    EXPECT_EQ(textOf(Workbook(folder / cardWorkbook(CardKind::npc)).sheet(0).read(firstRow, 1)),
              "改");
}

TEST_F(Csv, LinesAreReadByTheirOwnRules)
{
    // Spaces are kept, and quotes work only at the very start of a field: in the fifth line a
    // space comes before them, so they are plain letters and the comma splits. Text between a
    // closing quote and the next comma is dropped.
    const std::pair<const char*, CsvRow> lines[]{
        {"", {""}},
        {"a, b ,", {"a", " b ", ""}},
        {R"("a,b"dropped,c)", {"a,b", "c"}},
        {R"("say ""hi""",2)", {R"(say "hi")", "2"}},
        {R"( "a,b")", {R"( "a)", R"(b")"}},
        {R"("""",x)", {"\"", "x"}},
    };
    for (const auto& [line, row] : lines) EXPECT_EQ(csv::decodeLine(line), row) << line;
    EXPECT_THROW(csv::decodeLine("a,\"b"), engine::Error);
    EXPECT_EQ(csv::decode(write("a.csv", "a,b\r\n\nc")),
              (std::vector<CsvRow>{{"a", "b"}, {""}, {"c"}}));
    EXPECT_THROW(csv::decode(folder / "none.csv"), engine::Error);
}

TEST_F(Csv, OnlyWhatHoldsACommaIsQuoted)
{
    EXPECT_EQ(csv::encode({}), "");
    // Without a comma in the field, quotes go out as they are; with one, the field is quoted and
    // its own quotes are doubled.
    EXPECT_EQ(csv::encode({"\"a\"", " b ", ""}), "\"a\", b ,");
    EXPECT_EQ(csv::encode({"1,\"2\"", "3"}), "\"1,\"\"2\"\"\",3");
    EXPECT_EQ(csv::decodeLine(csv::encode({"1,\"2\"", "3"})), (CsvRow{"1,\"2\"", "3"}));
}

TEST_F(Csv, RecordsMayRunOverSeveralLines)
{
    // Blanks around a field are trimmed, those inside quotes stay. A line break inside quotes
    // disappears, which makes "twolines" of two lines. Quotes may also open in the middle of a
    // field, where they keep the comma of y,z from splitting it.
    EXPECT_EQ(LoadCsv(write("b.csv",
                            " a\t, \" b \" ,\" c \"\n\n\"two\nlines\",x \"y,z\" w ,\"q\"\"r\"\n")),
              (std::vector<CsvRow>{{"a", "b", " c "}, {""}, {"twolines", "x y,z w", "q\"r"}}));
    EXPECT_THROW(LoadCsv(write("c.csv", "a,\"b\nc")), engine::Error);
}
