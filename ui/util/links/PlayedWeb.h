#pragma once
// The roads to the web on a test's computer: options of its own, a browser that notes what it is to open, and the
// libraries that count visits.

#include <gtest/gtest.h>

#include <filesystem>

#include "platform/computer/TestKey.h"
#include "ui/util/options/PlayedOptions.h"
#include "ui/util/registry/StatusRecords.h"

namespace kiv {

class PlayedWeb : public testing::Test {
protected:
  static constexpr char kSupplies[] = "SOFTWARE\\VORN\\SUPPLIES\\" PRODUCT_NAME;

  PlayedWeb() {
    for (const char* file : {"C:\\web.txt", "C:\\usage.txt"}) std::filesystem::remove(computer_.file(file));
    computer_.install("iexplore.exe", "../../Program Files/Internet Explorer/iexplore.exe");
    computer_.install("winhlp32.exe", "../winhlp32.exe");
    computer_.install("port.dll", "spool/drivers/w32x86/3/vrkaport.dll");
    computer_.install("rec.dll", "spool/drivers/w32x86/3/vrkarec.dll");
  }

  /// Ink comes from a shop, which is told what the printer has and who asks.
  static constexpr char kShop[] = "www.vorn-supplies.example/";
  static constexpr char kOrder[] =
      "-nohome|www.vorn-supplies.example/?cc=00000409&ST=7%22%20-k%20B%26C&prn=580&C1=90&L1=55&C2=71&L2=130";
  PlayedOptions& sellFromShop() {
    TestKey(kSupplies).set("key_name_unitbadge", "7\" -k B&C");
    ink_.iLogCartID1 = 0x81;
    ink_.iLogCartID2 = 0x71;
    LONG* level = &ink_.InkPercent1;
    for (const LONG percent : {70, 40, 255, 55, 12, 9, 130}) *level++ = percent;
    return options_.set("IDO_QUENLORURL", kShop)
        .set("IDO_CTRY_URLPARAM", "?cc=")
        .set("IDO_PRTR_URLPARAM", "&prn=");
  }

  /// Waits for the browser.
  std::string opened() {
    std::string line;
    while (!(line = computer_.read("C:\\web.txt")).ends_with("\r\n")) Sleep(10);
    std::filesystem::remove(computer_.file("C:\\web.txt"));
    return line.substr(0, line.size() - 2);
  }
  std::string usage() const { return computer_.read("C:\\usage.txt"); }

  platform::Computer& computer_ = platform::Computer::own();
  PlayedOptions options_;
  INKINFO ink_{};
};

}  // namespace kiv
