// The libraries have all that the headers name. No page and no menu has an underlined letter twice: a key would reach
// only one.

#include <gmock/gmock.h>
#include <winuser.h>

#include <cctype>
#include <map>

#include "driver/settings/PaperTable.h"
#include "framework/libraries/OutsideLibrary.h"
#include "platform/computer/Computer.h"
#include "ui/prefs/resources/texts.h"

namespace kiv {
namespace {

// Texts that are seen together, and so must not share a letter. The same letter in two groups does
// no harm. A text that is added to a page or a menu has to be added to its group here too, or its
// letter goes unchecked.
const struct {
  const char* name;
  std::vector<UINT> texts;
  bool isPage = true;  // the three buttons that open menus can be reached from each
} kGroups[] = {
    {"quality",
     {TXT_AUTOMATIC, TXT_DRAFT, TXT_NORMAL, TXT_PHOTO, TXT_GRAYSCALE, TXT_SHARPEN, TXT_DETECT_MEDIA,
      TXT_CHOOSE_MEDIA, TXT_COPIES, TXT_COLLATE, TXT_LAST_PAGE_FIRST}},
    {"quality of a printer without a sensor",
     {TXT_DRAFT, TXT_NORMAL, TXT_BETTER, TXT_PHOTO, TXT_BEST, TXT_GRAYSCALE, TXT_SHARPEN, TXT_COPIES,
      TXT_COLLATE, TXT_LAST_PAGE_FIRST}},
    {"paper", {TXT_PLAIN, TXT_ENVELOPE, TXT_BANNER, TXT_BORDERLESS, TXT_PORTRAIT, TXT_LANDSCAPE}},
    {"paper by material",
     {TXT_PLAIN_MATERIAL, TXT_ENVELOPE, TXT_BANNER, TXT_GLOSSY_MATERIAL, TXT_COATED_MATERIAL,
      TXT_TRANSPARENCY_MATERIAL, TXT_IRON_ON_MATERIAL, TXT_CARD_STOCK_MATERIAL, TXT_PHOTO_CARD_MATERIAL,
      TXT_PORTRAIT, TXT_LANDSCAPE}},
    {"layout",
     {TXT_NORMAL_LAYOUT, TXT_BANNER, TXT_MIRROR, TXT_PAGES_PER_SHEET, TXT_POSTER, TXT_BOOKLET, TXT_BORDERLESS,
      TXT_DUPLEX, TXT_BIND_AT_SIDE, TXT_BIND_AT_HEAD, TXT_BANNER_SIZE_NAME, TXT_PAGE_BORDERS, TXT_CROP_MARKS,
      TXT_CHOOSE_SHEETS}},
    {"task menu",
     {TXT_QUALITY_TASK, TXT_PHOTO_TASK, TXT_BANNER_TASK, TXT_ENVELOPE_TASK, TXT_TWO_SIDED_TASK,
      TXT_MULTI_PAGE_TASK, TXT_TASK_HELP, TXT_SHOW_AT_START, TXT_CLOSE_ITEM},
     false},
    {"menu of saved settings", {TXT_SAVE_ITEM, TXT_DELETE_ITEM, TXT_CLOSE_ITEM}, false},
    {"options menu",
     {TXT_COLOUR_ITEM, TXT_BOOKLET_ITEM, TXT_PROBLEM_ITEM, TXT_INK_ITEM, TXT_STATUS_ITEM, TXT_JOB_WINDOW_ITEM,
      TXT_VERSION_ITEM, TXT_CLOSE_ITEM},
     false},
};

TEST(Texts, HaveDifferentLettersWhereTheyStandTogether) {
  // The library has to be installed before OutsideLibrary opens it by name.
  platform::Computer::own().install("prpr.dll", "prpr.dll");
  const OutsideLibrary library("prpr.dll");
  // The group is copied, because texts grows in the next line and kGroups is constant.
  for (auto [name, texts, isPage] : kGroups) {
    if (isPage) texts.insert(texts.end(), {TXT_TASKS, TXT_SAVED_SETTINGS, TXT_OPTIONS});
    std::map<int, std::string> letters;
    for (UINT id : texts) {
      // The buffer starts out empty, so a text that the library lacks has no mark and fails below.
      char text[100] = "";
      LoadStringA(library.handle(), id, text, sizeof text);
      const char* mark = strchr(text, '&');
      // An assertion and not an expectation, because the next line reads the letter behind the
      // mark. It ends the whole test, so later groups are not looked at.
      ASSERT_TRUE(mark) << id << ' ' << text;
      // Capitals and small letters are the same key, hence toupper(). If the letter is taken,
      // emplace() leaves the map alone and returns the entry that is there, so that the message
      // can name both texts.
      auto [other, isNew] = letters.emplace(std::toupper(mark[1]), text);
      EXPECT_TRUE(isNew) << name << ": " << text << ", " << other->second;
    }
  }
}

// The kind says where a number is looked up: 'T' among the texts, 'H' among the help topics, and
// anything else among the pictures.
constexpr struct {
  const char* name;
  char kind;
  UINT id;
} kNamed[] = {
#include "ui/prefs/resources/named.inc"
};

TEST(Texts, AndPicturesAreThereForEachName) {
  for (const char* library : {"prpr.dll", "prpb.dll"}) platform::Computer::own().install(library, library);
  const OutsideLibrary texts("prpr.dll"), pictures("prpb.dll");
  platform::Computer::own().deliver("files/vrkbdrv.hlp", "vrkbdrv.hlp");
  const std::string help = platform::Computer::own().read("C:\\WINDOWS\\system32\\vrkbdrv.hlp");
  auto expect = [&](const std::string& name, char kind, UINT id) {
    char text[100] = "";
    LoadStringA(texts.handle(), id, text, sizeof text);
    // What nobody has written is filled with its number.
    const bool hasWords = *text && text != "text " + std::to_string(id);
    // A topic is sought with its brackets, the space before them and the end of the line. For 3
    // that is " [3]" and a line end, which "[73]" does not match. A text counts only if it is
    // neither empty nor the filler, such as "text 12" for number 12.
    EXPECT_TRUE(kind == 'T'   ? hasWords
                : kind == 'H' ? help.find(" [" + std::to_string(id) + "]\r\n") != std::string::npos
                              : FindResourceA(pictures.handle(), MAKEINTRESOURCEA(id), RT_BITMAP) != nullptr)
        << name;
  };
  for (const auto& [name, kind, id] : kNamed) expect(name, kind, id);
  // The numbers of a paper stand in the table of papers, so they are checked from there: one text
  // for its name and one picture for each orientation.
  for (const Paper& paper : Paper::all()) {
    const std::string name = "paper " + std::to_string(paper.code);
    expect(name, 'T', static_cast<UINT>(paper.name));
    for (int picture : {paper.portraitPicture, paper.landscapePicture})
      expect(name, 'P', static_cast<UINT>(picture));
  }
}

}  // namespace
}  // namespace kiv
