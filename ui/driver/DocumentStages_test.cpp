// What the driver's half for programs tells the half that draws.

#include <winddiui.h>
#include <winuser.h>

#include "platform/computer/Desk.h"
#include "ui/driver/DriverFixture.h"

namespace kiv {
namespace {

// Sends document events through DocumentEvent and reads what has reached the other half from the
// file that the recorder fills. The recorder goes under the name that the base has registered, and
// has to be there before the context is opened.
class DocumentStages : public DriverFixture {
protected:
  DocumentStages() : DriverFixture("pcfg_office") {
    deliver("modules/escape_recorder.dll", "vr__dr5c.dll");
    context_ = CreateDCW(nullptr, u"Office", nullptr, nullptr);
    EXPECT_TRUE(context_) << GetLastError();
    // Discards what opening the context has written, so that the first tell returns its own lines
    // alone.
    told();
    // Each alignment value is its letter's place in the alphabet.
    for (char letter = 'A'; letter <= 'S'; ++letter)
      if (letter != 'J') key_.setValue(std::string("Align") + letter, static_cast<DWORD>(letter - 'A' + 1));
    // The skews go on after the 19 of AlignS, so a figure in the long line names the value it came
    // from: 20 and 21 at its end are these two.
    constexpr std::pair<const char*, DWORD> kOthers[] = {
        {"BlackSkewAdjustment", 20}, {"BlackSkewActivatorPattern", 21},
        {"TraySelect", 2},           {"AutoMediaType", 1},
        {"AutoMediaType2", 3},       {"CartID1", 80}};
    for (const auto& [name, value] : kOthers) key_.setValue(name, value);
  }
  ~DocumentStages() override { DeleteDC(context_); }

  /// What has been told with that event.
  std::string tell(int event, const WCHAR* output = nullptr) {
    DOCINFOW document{};
    document.lpszOutput = output;
    // DOCUMENTEVENT_STARTDOC takes the address of a pointer to the DOCINFOW, so the size given is
    // the pointer's. The other events get no input.
    const DOCINFOW* input = &document;
    const bool begins = event == DOCUMENTEVENT_STARTDOC;
    EXPECT_EQ(DocumentEvent(printer_.handle, context_, event, begins ? sizeof input : 0,
                            begins ? &input : nullptr, 0, nullptr),
              DOCUMENTEVENT_SUCCESS);
    return told();
  }
  static std::string told() {
    std::string lines = computer().read("C:\\escapes.txt");
    std::erase(lines, '\r');
    std::filesystem::remove(computer().file("C:\\escapes.txt"));
    return lines;
  }

  RegistryKey key_{"Software\\VornInkJet\\IjPrtSettings\\OFN1"};
  const Printer printer_;
  HDC context_;
};

TEST_F(DocumentStages, TellWhatThePrintersKeyHolds) {
  key_.setValue("CartID2", DWORD{112});
  // 112 puts 7 8 19 4 16 in front, the values of AlignG, H, S, D and P; 48 below puts 1 to 5
  // there, AlignA to AlignE. The figures from 6 on are the same for both.
  EXPECT_EQ(tell(DOCUMENTEVENT_STARTDOC, u"USB001"),
            "7FFFFFFD 0\n7FFFFFFC 7 8 19 4 16 6 9 14 15 17 18 20 21\n");
  key_.setValue("CartID2", DWORD{48});
  EXPECT_EQ(tell(DOCUMENTEVENT_STARTDOC, u"C:\\a.prn"),
            "7FFFFFFD 1\n7FFFFFFB\n7FFFFFFC 1 2 3 4 5 6 9 14 15 17 18 20 21\n");
  EXPECT_EQ(tell(DOCUMENTEVENT_STARTPAGE), "7FFFFFED 2\n7FFFFFF0 1 3\n7FFFFFEE 1\n");
  for (const auto& [output, isElsewhere] :
       {std::pair{u"FILE:", true}, {u"LPT1:", false}, {u"Vorn_X100_1A2B3C_P1", false}})
    EXPECT_TRUE(tell(DOCUMENTEVENT_STARTDOC, output).starts_with(isElsewhere ? "7FFFFFFD 1" : "7FFFFFFD 0"));
}

TEST_F(DocumentStages, WarnOfAPrinterThatWorksOffline) {
  RegistryKey("SYSTEM\\CurrentControlSet\\Control\\Print\\Printers\\Office")
      .setValue("Attributes", DWORD{PRINTER_ATTRIBUTE_WORK_OFFLINE});
  platform::Desk desk;
  for (const DWORD layout : {0u, LAYOUT_RTL}) {
    SetProcessDefaultLayout(layout);
    // The event waits until its box is answered, so it runs beside the test, and get comes only
    // after the click.
    auto told = desk.run([&] { return tell(DOCUMENTEVENT_STARTDOC); });
    platform::DeskWindow box = desk.window("Office:  USB001");
    EXPECT_THAT(box.message(), testing::HasSubstr("set to work offline"));
    const HWND text = GetDlgItem(FindWindowA(nullptr, "Office:  USB001"), 0xFFFF);
    EXPECT_EQ(GetWindowLongA(text, GWL_STYLE) & SS_RIGHT, layout ? SS_RIGHT : 0) << "from right to left";
    box.click(IDOK);
    told.get();
  }
  // The default layout belongs to the process and would mirror the windows of later tests.
  SetProcessDefaultLayout(0);
}

TEST_F(DocumentStages, CountThePagesOfAPrintersLife) {
  key_.setValue("LifePages", DWORD{95});
  constexpr struct {
    const char* pages;
    DWORD sum;
    const char* told;
  } kDocuments[] = {{"5", 100, "7FFFFFFE\n7FFFFFF5\n"}, {"1", 101, "7FFFFFFE\n"}, {"2", 103, "7FFFFFFE\n"}};
  // 95 and 5 pages make 100, the one sum here that brings a second line; 101 and 103 bring none.
  for (const auto& [pages, sum, told] : kDocuments) {
    WritePrivateProfileStringA("document", "pages", pages, "C:\\pages.txt");
    EXPECT_EQ(tell(DOCUMENTEVENT_ENDDOC), told);
    DWORD counted = 0;
    key_.getValue("LifePages", counted);
    EXPECT_EQ(counted, sum);
  }
}

}  // namespace
}  // namespace kiv
