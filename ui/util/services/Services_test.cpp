// The libraries and programs of others, as the installation delivers them.

#include <gmock/gmock.h>

#include "platform/computer/TestKey.h"
#include "ui/util/options/PlayedOptions.h"
#include "ui/util/services/ActivityTracker.h"
#include "ui/util/services/CDataRetriever.h"
#include "ui/util/services/CDwerDataRetriever.h"
#include "ui/util/services/CPrinterData.h"
#include "ui/util/services/QnlIniFile.h"

namespace kiv {
namespace {

constexpr char kDrivers[] = "spool/drivers/w32x86/3/";

class Services : public testing::Test {
protected:
  Services() {
    auto& computer = platform::Computer::own();
    for (auto [built, place] : {std::pair("port", "vrkaport"), {"rec", "vrkarec"}, {"dwer", "vrkadwer"}})
      computer.deliver(std::string("modules/") + built + ".dll", std::string(kDrivers) + place + ".dll");
    computer.install("part.dll", "vrkapart.dll");
    computer.install("cfg.dll", "vr__cfg.dll");
    std::filesystem::remove(computer.file("C:\\usage.txt"));
  }

  static std::string readUsage() {
    std::string text = platform::Computer::own().read("C:\\usage.txt");
    std::erase(text, '\r');
    return text;
  }
};

TEST_F(Services, CountUseWhereTheProductDoes) {
  {
    const auto options = PlayedOptions().load();
    ActivityTracker tracker;
    EXPECT_TRUE(tracker.WriteData(0x6028, "AB12"));
    EXPECT_EQ(readUsage(), R"(portal 3 C:\WINDOWS\system32\spool\drivers\w32x86\3\vrkarec.dll
portal 7 6 3 8195
recorder 3 AB12
recorder 8 24616 1 1
recorder 6 24664 0 0
recorder 5
recorder 2
portal 2
)");
    std::filesystem::remove(platform::Computer::own().file("C:\\usage.txt"));
    EXPECT_TRUE(tracker.WriteData(0x6032, "AB12"));
    EXPECT_TRUE(tracker.WriteData(0x1005, "text", 4, "AB12"));
    EXPECT_THAT(readUsage(),
                testing::AllOf(testing::HasSubstr("recorder 8 24626 1 1\nrecorder 5\n"),
                               testing::HasSubstr("recorder 7 4101 text 4\nrecorder 6 4102 0 0\n")));
    std::filesystem::remove(
        platform::Computer::own().file("C:\\WINDOWS\\system32\\spool\\drivers\\w32x86\\3\\vrkarec.dll"));
    EXPECT_FALSE(tracker.WriteData(0x6028, "AB12"));
    EXPECT_THAT(readUsage(), testing::EndsWith("vrkarec.dll\nportal 2\n"));
    EXPECT_FALSE(GetModuleHandleA("vrkaport.dll"));
  }
  std::filesystem::remove(platform::Computer::own().file("C:\\usage.txt"));
  const auto options = PlayedOptions(PlayedOptions::kOffice).load();
  EXPECT_FALSE(ActivityTracker().WriteData(0x6028, "AB12"));
  EXPECT_EQ(readUsage(), "");
  EXPECT_EQ(QnlProduct().getText("IDO_PRINTER_MODEL"), "Vorn X100 Series");  // from vr__cfg.dll
}

TEST_F(Services, KnowWhetherTheCustomerTakesPart) {
  CDataRetriever participation;
  EXPECT_EQ(participation.GetParticipationLevel(), 0) << "no options, no library";
  EXPECT_FALSE(participation.SetParticipationLevel(1));
  const auto options = PlayedOptions().load();
  EXPECT_EQ(participation.GetParticipationLevel(), 3);
  for (auto [level, kept] : {std::pair(1, 2), {0, 3}, {1, 2}, {7, 3}}) {
    EXPECT_TRUE(participation.SetParticipationLevel(level));
    EXPECT_EQ(participation.GetParticipationLevel(), kept);
  }
}

TEST_F(Services, KnowWhatTheDriverLastHeard) {
  const auto options = PlayedOptions().load();
  CDwerDataRetriever cache;
  EXPECT_FALSE(cache.GetPrinterCacheData("Office"));
  TestKey("SYSTEM\\CurrentControlSet\\Control\\Print\\Printers\\Office\\PrinterDriverData")
      .set("OriginalFriendlyName", "OFN1");
  TestKey settings("Software\\VornInkJet\\IjPrtSettings\\OFN1");
  for (auto [name, value] : {std::pair("CartID1", 80), {"CartID2", 48}, {"AutoMediaType", 261}})
    settings.set(name, {reinterpret_cast<char*>(&value), sizeof value}, REG_DWORD);
  settings.set("SerialNumber", "AB12");

  EXPECT_TRUE(cache.GetPrinterCacheData("Office"));
  EXPECT_EQ(cache.GetMedia1(), 261u);
  EXPECT_EQ(cache.GetLogCartId(1), 80u);
  EXPECT_EQ(cache.GetLogCartId(2), 48u);
  EXPECT_EQ(cache.GetLogCartId(3), 0u);
  EXPECT_EQ(cache.GetInkPercent(10), 0u);
  EXPECT_EQ(cache.GetAlignValue(-1), 0u);
  EXPECT_EQ(cache.GetSerialNumber(), "AB12");
}

TEST(IniFile, HasADefaultOnlyWhenItExists) {
  const auto options = PlayedOptions().load();
  const CString file = "C:\\phones.ini";
  QnlIniFile phones;
  EXPECT_EQ(phones.ReadINI(file, "0x0407", "Supplies"), "");
  EXPECT_TRUE(phones.WriteINI(file, "Supplies", "0x0407", "0180 555"));
  EXPECT_EQ(phones.ReadINI(file, "0x0407", "Supplies"), "0180 555");
  EXPECT_EQ(phones.ReadINI(file, "0x0409", "Supplies"), "Default");
  EXPECT_EQ(phones.ReadINI(file, "0x0409", "Supplies", "0x0407"), "0180 555");
  EXPECT_EQ(phones.ReadINI(file, "0x0407", "Supplies", "0x0409"), "0180 555");
  EXPECT_FALSE(phones.WriteINI("C:\\nowhere\\phones.ini", "Supplies", "0x0407", "1"));
}

/// A printer with three papers; the last one is the second without borders.
class PrinterData : public testing::Test {
protected:
  PrinterData() {
    platform::Computer::own().deliver("modules/plotter.dll", std::string(kDrivers) + "plotter.dll");
    std::u16string library = u"plotter.dll", driver = u"Plotter", printer = u"Office", port = u"USB001";
    DRIVER_INFO_2W files{3, driver.data(), nullptr, library.data(), library.data(), library.data()};
    EXPECT_TRUE(AddPrinterDriverW(nullptr, 2, reinterpret_cast<LPBYTE>(&files)));
    PRINTER_INFO_2W record{};
    record.pPrinterName = printer.data();
    record.pPortName = port.data();
    record.pDriverName = driver.data();
    ClosePrinter(AddPrinterW(nullptr, 2, reinterpret_cast<LPBYTE>(&record)));
  }
};

TEST_F(PrinterData, SaysHowLargePapersAre) {
  CPrinterData data;
  CRect area;
  CPoint resolution;
  EXPECT_TRUE(data.GetPrintableArea("Office", 1, area, resolution));
  EXPECT_EQ(area, CRect(150, 40, 400, 700));
  EXPECT_EQ(resolution, CPoint(600, 600));
  EXPECT_FALSE(data.GetPrintableArea("Office", 7, area, resolution));
  EXPECT_EQ(area, CRect());

  short paper = 2;
  EXPECT_TRUE(data.GetBorderlessPaperSize("Office", paper, area));
  EXPECT_EQ(paper, 3);
  EXPECT_EQ(area, CRect(0, 0, 800, 780));
  paper = 1;
  EXPECT_FALSE(data.GetBorderlessPaperSize("Office", paper, area));
  EXPECT_EQ(paper, -1);
  EXPECT_FALSE(data.GetPrintableArea("Store", 1, area, resolution)) << "another printer";
  const auto info = CPrinterData::GetPrinterInfo2("Office");
  ASSERT_TRUE(info);
  EXPECT_EQ(std::u16string_view(info->pPortName), u"USB001");
  EXPECT_FALSE(CPrinterData::GetPrinterInfo2("Store"));
}

}  // namespace
}  // namespace kiv
