// Each kind of dialog as it opens: a picture, its main button, and Escape.

#include "ui/install/PlayedInstaller.h"

namespace kiv {
namespace {

using platform::DeskWindow;

// `kind` is the command line for the test's installer: the number, then what it answers, as in "5
// 11=1", where question 11 gets 1.
struct Shown {
  const char* kind;
  const char* title;
  int button;
  const char *result, *cancelled;
};
void PrintTo(const Shown& shown, std::ostream* out) {
  *out << shown.kind;
}

constexpr char kSetup[] = PRODUCT_NAME " Setup", kRemoval[] = "Remove " PRODUCT_NAME;
// A dialog that leaves Escape to MFC ends with IDCANCEL, 0x2, as kind 10 does; one that ends
// itself with 0 says 0x0.
const Shown kDialogs[] = {
    {"1", kSetup, IDOK, "0x1", "0x0"},
    {"4", kSetup, IDC_CONTINUE, "0x2", "0x0"},
    {"5 11=1", kSetup, IDC_CONTINUE, "0x20", "0x0"},
    {"6", kSetup, IDC_CONTINUE, "0x10006", "0x0"},
    {"8", kSetup, IDC_CONTINUE, "0x1", "0x0"},
    {"9", kRemoval, IDYES, "0x1", "0x0"},
    {"10", kRemoval, IDOK, "0x1", "0x2"},
    {"12", kRemoval, IDOK, "0x1", "0x0"},
    {"13", kSetup, IDC_CONTINUE, "0x4000", "0x0"},
    {"14", kSetup, IDC_CONTINUE, "0x10000", "0x0"},
    {"17", kSetup, IDC_CONTINUE, "0x1", "0x0"},
    {"19", "Restart the Computer", IDOK, "0x1", "0x0"},
    {"25", "Stop the Installation", IDYES, "0x1", nullptr},
    {"30", kSetup, IDOK, "0x1", "0x2"},
    {"31", kSetup, IDC_CONTINUE, "0x10005", "0x0"},
    {"32", kSetup, IDC_CONTINUE, "0x10006", "0x0"},
};

class EachKind : public PlayedInstaller, public testing::WithParamInterface<Shown> {};

}  // namespace

// Runs a kind for its button and, unless `cancelled` is null, starts it anew for Escape, since the
// first run is over.
TEST_P(EachKind, EndsAsItsCallerExpects) {
  const auto& [kind, title, button, expected, cancelled] = GetParam();
  DeskWindow dialog = open(kind, title);
  EXPECT_EQ(dialog.flaws(), "");
  keepPicture(dialog, "install-" + std::to_string(std::atoi(kind)));
  dialog.click(button);
  EXPECT_EQ(result(), expected);
  if (!cancelled) return;  // a question without a way out
  open(kind, title).key("Escape");
  EXPECT_EQ(result(), cancelled);
}
// A test's name may hold only letters, digits and underscores, so atoi() cuts "5 11=1" down to 5.
INSTANTIATE_TEST_SUITE_P(Of, EachKind, testing::ValuesIn(kDialogs),
                         [](auto& shown) { return std::to_string(std::atoi(shown.param.kind)); });

// Boxes with OK alone answer 0, as they name no button for 1.
TEST_F(PlayedInstaller, ShowsPlainMessages) {
  for (const char* kind : {"2", "3", "15", "18", "21", "22", "23", "24", "26", "27", "28", "29"}) {
    program_.emplace(computer().start(std::string("vr__inst.exe ") + kind));
    DeskWindow box = desk_.window();
    EXPECT_NE(box.message(), "") << kind;
    EXPECT_NE(box.title(), "") << kind;
    keepPicture(box, std::string("install-") + kind);
    box.click(IDOK);
    EXPECT_EQ(result(), "0x0") << kind;
  }
  // Just outside the kinds 1 to 32: no window opens, so the program ends without a click.
  for (const char* kind : {"0", "33", "-1"}) {
    program_.emplace(computer().start(std::string("vr__inst.exe ") + kind));
    EXPECT_EQ(result(), "0x0") << kind;
  }
}

}  // namespace kiv
