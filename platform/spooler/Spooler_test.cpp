#include <gmock/gmock.h>
#include <windows.h>
#include <winspool.h>

#include "platform/computer/Computer.h"
#include "platform/computer/TestKey.h"

using namespace std::string_literals;
using platform::Computer;

namespace {

const std::string kPrint = "SYSTEM\\CurrentControlSet\\Control\\Print\\";

TEST(Printers, AreListedInsideTheCallersBuffer) {
  DWORD needed = 1, count = 1;
  EXPECT_TRUE(EnumPrintersA(PRINTER_ENUM_LOCAL, nullptr, 2, nullptr, 0, &needed, &count));
  EXPECT_EQ(needed + count, 0u) << "no printers";

  TestKey office(kPrint + "Printers\\B\xFCro");
  office.set("Port", "USB001\0"s);
  office.set("Share Name", "Laser\0"s);
  TestKey bare(kPrint + "Printers\\Store");

  EXPECT_FALSE(EnumPrintersA(PRINTER_ENUM_LOCAL, nullptr, 2, nullptr, 0, &needed, &count));
  EXPECT_EQ(GetLastError(), ERROR_INSUFFICIENT_BUFFER);
  std::vector<BYTE> buffer(needed);
  EXPECT_FALSE(EnumPrintersA(PRINTER_ENUM_LOCAL, nullptr, 2, buffer.data(), needed - 1, &needed, &count));
  ASSERT_TRUE(EnumPrintersA(PRINTER_ENUM_LOCAL, nullptr, 2, buffer.data(), needed, &needed, &count));
  ASSERT_EQ(count, 2u);
  auto* printers = reinterpret_cast<PRINTER_INFO_2A*>(buffer.data());
  EXPECT_STREQ(printers[0].pPrinterName, "B\xFCro");
  EXPECT_STREQ(printers[0].pPortName, "USB001");
  EXPECT_STREQ(printers[0].pShareName, "Laser");
  EXPECT_STREQ(printers[1].pPrinterName, "Store");
  EXPECT_STREQ(printers[1].pPortName, "");

  EXPECT_FALSE(EnumPrintersA(PRINTER_ENUM_LOCAL, nullptr, 4, buffer.data(), needed, &needed, &count));
  EXPECT_EQ(GetLastError(), ERROR_INVALID_LEVEL);
}

struct Monitor {
  std::string name = "Vorn X100 Series Port", library = "vr__zivo.dll";

  /// The code; 0 for a success.
  DWORD add(const char* environment = nullptr) {
    MONITOR_INFO_2A record = {name.data(), const_cast<char*>(environment), library.data()};
    return AddMonitorA(nullptr, 2, reinterpret_cast<BYTE*>(&record)) ? 0 : GetLastError();
  }
  DWORD remove(std::string environment = "") {
    return DeleteMonitorA(nullptr, environment.data(), name.data()) ? 0 : GetLastError();
  }
};

TEST(Monitors, AreRecordedOnceTheirLibraryHasLoaded) {
  Monitor monitor;
  std::string key = kPrint + "Monitors\\" + monitor.name;
  EXPECT_EQ(monitor.add(), ERROR_MOD_NOT_FOUND);
  EXPECT_EQ(openKey(key), ERROR_FILE_NOT_FOUND);

  Computer::own().install("pattern.dll", "VR__zivo.dll");
  EXPECT_EQ(monitor.add("Alpha"), ERROR_INVALID_ENVIRONMENT);
  EXPECT_EQ(monitor.add("W32X86"), 0u);
  EXPECT_EQ(TestKey(key).get("Driver"), "vr__zivo.dll\0"s);
  EXPECT_FALSE(GetModuleHandleA("vr__zivo"));
  EXPECT_EQ(monitor.add(), ERROR_PRINT_MONITOR_ALREADY_INSTALLED);

  EXPECT_EQ(monitor.remove(), 0u);
  EXPECT_EQ(openKey(key), ERROR_FILE_NOT_FOUND);
  EXPECT_EQ(monitor.remove(), ERROR_UNKNOWN_PRINT_MONITOR);
  EXPECT_EQ(monitor.add(), 0u);
}

}  // namespace
