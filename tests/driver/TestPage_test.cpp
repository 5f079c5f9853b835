/*
 * Prints the spooler's test page on Letter and on an index card, and judges the paper by a few
 * single dots. The first story also reads the journal while the job waits for its printer; the
 * second chooses the card in the preferences before it prints. Both keep a picture of the page for
 * people to look at.
 */
#include <winuser.h>

#include "driver/journal/Reader.h"
#include "tests/driver/DriverStory.h"
#include "ui/prefs/resources/resource.h"

namespace kiv {
namespace {

// It has gone through everything that there is between a program and the paper.
TEST_F(DriverStory, TheTestPageShowsThatAllIsWell) {
  computer().set("name", "RECEPTION");
  EXPECT_THAT(spool("testpage Office"), testing::HasSubstr("job 1"));
  const std::string spooled = getSpooled();
  const journal::Reader journal(spooled);
  const journal::Reader::Drawing drawing = journal.drawing(journal.pages().at(0));
  size_t texts = 0;
  // Counts the records that still hold text; letters kept as any other kind of record would not
  // add to it.
  for (const auto& [type, fields] : drawing.records) texts += type == journal::kText;
  EXPECT_GT(texts, 10u) << "letters that nobody can read any more";

  plugInAtLast();
  EXPECT_EQ(waitForEnd(1), "printed");
  const platform::PrintedPage page = getPage(1);
  // The first and the last dot of 4799 by 6260: black in both corners shows that nothing is cut
  // off.
  EXPECT_EQ(page.at(0, 0), 0u);
  EXPECT_EQ(page.at(4798, 6259), 0u);
  EXPECT_EQ(page.at(1350, 5210), 0x00FF00u);

  const auto kept = platform::Computer::built("pictures/testpage.png");
  create_directories(kept.parent_path());
  // Without this option the copy would fail as soon as a picture from an earlier run is there.
  copy_file(getPicture(1), kept, std::filesystem::copy_options::overwrite_existing);
}

// All of it is there, only smaller.
TEST_F(DriverStory, TheTestPageFitsAnIndexCard) {
  installProduct({"windows"});
  choose([](platform::Desk&, platform::DeskWindow& preferences) {
    const platform::Area inside = preferences.inside();
    preferences.clickAt(inside.x + 60, inside.y + 180).choose(IDC_SIZES, "Index card 3 x 5 in").click(IDOK);
  });
  plugIn();
  EXPECT_THAT(spool("testpage Office --wait"), testing::EndsWith("printed\n"));
  const platform::PrintedPage page = getPage(1);
  // At 600 dots to the inch the card has 1800 by 3000, so this dot lies near its far corner. The
  // green spot was at row 5210 on Letter, which a page that is not made smaller would lose.
  EXPECT_EQ(page.at(1639, 2659), 0u);
  EXPECT_EQ(page.at(462, 2300), 0x00FF00u);

  create_directories(platform::Computer::built("pictures"));
  copy_file(getPicture(1), platform::Computer::built("pictures/testpage-small.png"),
            std::filesystem::copy_options::overwrite_existing);
}

}  // namespace
}  // namespace kiv
