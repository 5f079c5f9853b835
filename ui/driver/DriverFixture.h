/*
 * Gives each test a newly installed driver and one printer, Office. The constructor first clears
 * the registry keys and files that an earlier test may have left, then copies the modules into the
 * driver folder, and only then has the spool program add the driver and the printer, which need
 * those files. Derived classes can therefore open Office in their own constructors and members.
 * The destructor runs after theirs and deletes the printers, so handles and contexts are closed by
 * then.
 */
#pragma once
// For tests: an office whose printers have the driver. All goes through the spooler's commands and the documented
// functions.

#include <gmock/gmock.h>
#include <windows.h>
#include <winspool.h>

#include <filesystem>

#include "driver/settings/DriverDevMode.h"
#include "framework/settings/RegistryKey.h"
#include "platform/computer/Computer.h"
#include "setup/Product.h"

namespace kiv {

class DriverFixture : public testing::Test {
protected:
  static constexpr char kFolder[] = "C:\\WINDOWS\\system32\\spool\\drivers\\w32x86\\3\\";
  static constexpr char kPlace[] = "spool/drivers/w32x86/3/";

  static platform::Computer& computer() { return platform::Computer::own(); }
  static void deliver(const std::string& built, const std::string& name) {
    computer().deliver(built, kPlace + name);
  }

  /// "pcfg" or "pcfg_office": what the printer has.
  explicit DriverFixture(const std::string& profile = "pcfg") {
    RegistryKey::recurseDeleteKey("Software\\VornInkJet");
    RegistryKey::recurseDeleteKey("Printers", HKEY_CURRENT_USER);
    for (const char* file : {"C:\\started.txt", "C:\\WINDOWS\\vr__cnt.ini"})
      std::filesystem::remove(computer().file(file));
    RegistryKey user("Control Panel\\International", true, HKEY_CURRENT_USER);
    user.setValue("iCountry", std::string("1"));
    user.setValue("Locale", std::string("00000409"));
    for (auto [built, name] : {std::pair{"vrkadr5c", "dr5c"},
                               {"qnkaui5c", "ui5c"},
                               {"strn", "strn"},
                               {"cfg", "cfg"},
                               {"vrkbprp", "prp"},
                               {"prpb", "prpb"}})
      deliver(std::string("modules/") + built + ".dll", std::string(PRODUCT_PREFIX) + name + ".dll");
    // Either profile goes under the same name, so the choice shows in nothing but the file's
    // content.
    deliver("modules/" + profile + ".dll", "vr__pcfg.dll");
    deliver("modules/prpr.dll", "vrkbprpr.dll");
    deliver("modules/wvtr.dll", "vrkawvtr.dll");
    computer().deliver("modules/prpb.dll", "vrkbprpb.dll");
    for (const char* program : {"vr__rlqx.exe", "wavs.exe", "qnsupmon.exe"})
      deliver("programs/noted.exe", program);
    EXPECT_EQ(spool("driver add \"" PRODUCT_NAME "\" vr__dr5c.dll vr__ui5c.dll"), "");
    EXPECT_EQ(add("Office", "USB001"), "");
  }
  ~DriverFixture() override {
    // Cellar exists only in tests that add it; what the command says about a missing one is
    // ignored.
    for (const char* printer : {"Office", "Cellar"}) spool(std::string("printer delete ") + printer);
  }

  // Joins the output and a failing exit code in one string, so a comparison with "" proves both
  // silence and success. A silent failure with code 5 gives "exit 5".
  static std::string spool(const std::string& command) {
    platform::Program program = computer().start("spool " + command);
    const uint32_t code = program.wait();
    return program.output() + (code ? "exit " + std::to_string(code) : "");
  }
  static std::string add(const std::string& printer, const std::string& port) {
    return spool("printer add " + printer + " --port " + port + " --driver \"" PRODUCT_NAME "\"");
  }

  /// An open printer, for a scope.
  struct Printer {
    explicit Printer(std::u16string name = u"Office") {
      EXPECT_TRUE(OpenPrinterW(name.data(), &handle, nullptr));
    }
    ~Printer() { ClosePrinter(handle); }
    // A copy would close the same handle a second time.
    Printer(const Printer&) = delete;
    HANDLE handle = nullptr;
  };

  /// What the next document of this user begins with.
  static DriverDevMode settings() {
    const Printer printer;
    DWORD needed = 0;
    // The first call has no room and only tells the size that the record needs.
    GetPrinterW(printer.handle, 2, nullptr, 0, &needed);
    std::vector<BYTE> record(needed);
    EXPECT_TRUE(GetPrinterW(printer.handle, 2, record.data(), needed, &needed));
    const DEVMODEW* found = reinterpret_cast<const PRINTER_INFO_2W*>(record.data())->pDevMode;
    EXPECT_TRUE(found && IsDriverDevMode(*found));
    // pDevMode points into the local record, so the settings leave as a copy.
    return *reinterpret_cast<const DriverDevMode*>(found);
  }
};

}  // namespace kiv
