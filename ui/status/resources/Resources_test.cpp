// The two libraries and the help files have all that the sources name.

#include <afxwin.h>
#include <gmock/gmock.h>

#include "framework/libraries/OutsideLibrary.h"
#include "platform/computer/Computer.h"
#include "ui/status/dialogs/DosFonts.h"
#include "ui/status/resources/pages.h"
#include "ui/util/dialogs/resource.h"

namespace kiv {
namespace {

// The kind says where id is looked for: S and D in tsar.dll, B in tsab.dll, H in the joined help
// files, and anything else as an icon group in tsar.dll.
constexpr struct {
  const char* name;
  char kind;
  UINT id;
} kNamed[] = {
#include "ui/status/resources/named.inc"
};

struct Resources : testing::Test {
  Resources() {
    for (const char* library : {"tsar.dll", "tsab.dll"}) platform::Computer::own().install(library, library);
    texts = OutsideLibrary("tsar.dll");
    pictures = OutsideLibrary("tsab.dll");
    for (const char* file : {"vrkatsa.hlp", "vrkazuno.hlp", "vrkazpp.hlp"}) {
      platform::Computer::own().deliver(std::string("files/") + file, file);
      // The files are joined into one text, so a topic counts as found whichever of the three has
      // it.
      help += platform::Computer::own().read(std::string("C:\\WINDOWS\\system32\\") + file);
    }
  }
  std::string getText(UINT id) const {
    char text[100] = "";
    // At most 99 characters and the final zero fit. A missing string leaves the text empty, which
    // is how hasText tells.
    LoadStringA(texts.handle(), id, text, sizeof text);
    return text;
  }
  bool hasText(UINT id) const { return !getText(id).empty(); }
  static bool has(const OutsideLibrary& library, UINT id, LPCSTR type) {
    return FindResourceA(library.handle(), MAKEINTRESOURCEA(id), type);
  }
  OutsideLibrary texts, pictures;
  std::string help;
};

TEST_F(Resources, HaveAllThatIsNamed) {
  // A help topic must close its line, and its opening bracket keeps 200 from matching 1200.
  for (const auto& [name, kind, id] : kNamed)
    EXPECT_TRUE(kind == 'S'   ? hasText(id)
                : kind == 'B' ? has(pictures, id, RT_BITMAP)
                : kind == 'D' ? has(texts, id, RT_DIALOG)
                : kind == 'H' ? help.find("[" + std::to_string(id) + "]\r\n") != std::string::npos
                              : has(texts, id, RT_GROUP_ICON))
        << name;
  for (const DosFont& font : kDosFonts) EXPECT_TRUE(hasText(font.text)) << font.text;
  for (const DosCharacters& set : kDosCharacters) EXPECT_TRUE(hasText(set.text)) << set.text;
  // Unlike the bitmaps of kind B, this one is asked of tsar.dll.
  EXPECT_TRUE(has(texts, 6025, RT_BITMAP)) << "the colours of all windows";
}

TEST_F(Resources, ExplainTheProgressWindow) {
  for (int topic : {IDH_SHOW_ALWAYS, IDH_SHOW_MINIMIZED, IDH_SHOW_NEVER, IDH_SKINS, IDH_SOUND})
    EXPECT_THAT(help, testing::HasSubstr(" [" + std::to_string(topic) + "]\r\n"));
}

TEST_F(Resources, AnswerEachQuestionOfTheFeatures) {
  // A text must stand in the help right before its own number. A list ends at its first gap: with
  // 6810 to 6812 filled, 6813 stops it.
  for (UINT next : {IDS_LIST_1, IDS_LIST_2, IDS_LIST_3})
    for (; hasText(next); ++next)
      EXPECT_THAT(help, testing::HasSubstr(getText(next) + " [" + std::to_string(next) + "]\r\n"));
}

}  // namespace
}  // namespace kiv
