// The two libraries and the help files have all that the sources name.

#include <afxwin.h>
#include <gtest/gtest.h>

#include "framework/libraries/OutsideLibrary.h"
#include "platform/computer/Computer.h"
#include "ui/status/dialogs/DosFonts.h"

namespace kiv {
namespace {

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
      help += platform::Computer::own().read(std::string("C:\\WINDOWS\\system32\\") + file);
    }
  }
  bool hasText(UINT id) const {
    char text[2];
    return LoadStringA(texts.handle(), id, text, sizeof text) > 0;
  }
  static bool has(const OutsideLibrary& library, UINT id, LPCSTR type) {
    return FindResourceA(library.handle(), MAKEINTRESOURCEA(id), type);
  }
  OutsideLibrary texts, pictures;
  std::string help;
};

TEST_F(Resources, HaveAllThatIsNamed) {
  for (const auto& [name, kind, id] : kNamed)
    EXPECT_TRUE(kind == 'S'   ? hasText(id)
                : kind == 'B' ? has(pictures, id, RT_BITMAP)
                : kind == 'D' ? has(texts, id, RT_DIALOG)
                : kind == 'H' ? help.find("[" + std::to_string(id) + "]\r\n") != std::string::npos
                              : has(texts, id, RT_GROUP_ICON))
        << name;
  for (const DosFont& font : kDosFonts) EXPECT_TRUE(hasText(font.text)) << font.text;
  for (const DosCharacters& set : kDosCharacters) EXPECT_TRUE(hasText(set.text)) << set.text;
  EXPECT_TRUE(has(texts, 6025, RT_BITMAP)) << "the colours of all windows";
}

}  // namespace
}  // namespace kiv
