#pragma once
#include <winspool.h>

#include "tests/kit/OfficePrinter.h"

namespace kiv {

/// A device context on the printer "Office", with the half of its driver that draws. The other half is missing, so the
/// settings are what the test gives. Documents go into a file. The test program has to NEED vrkadr5c, pcfg_office and
/// cfg.
class OfficeContext {
public:
  /// Null when the driver refuses the settings.
  explicit OfficeContext(const DriverDevMode& settings)
      : context_(CreateDCW(nullptr, printer().name.data(), nullptr, &settings.general)) {}
  ~OfficeContext() {
    if (context_) DeleteDC(context_);
  }
  OfficeContext(const OfficeContext&) = delete;
  OfficeContext& operator=(const OfficeContext&) = delete;
  operator HDC() const { return context_; }

  bool startDoc(const WCHAR* file = u"C:\\document") {
    const DOCINFOW document{sizeof document, u"document", file, nullptr, 0};
    return StartDocW(context_, &document) > 0;
  }
  /// The last one that was ended.
  static std::string document() { return platform::Computer::own().read("C:\\document"); }

  bool reset(const DriverDevMode& settings) { return ResetDCW(context_, &settings.general) == context_; }
  template <class Input, class Output = DWORD>
  int escape(int code, const Input& input, Output* output = nullptr) {
    return ExtEscape(context_, code, sizeof input, reinterpret_cast<const char*>(&input),
                     output ? sizeof *output : 0, reinterpret_cast<char*>(output));
  }

  /// Of the printer itself, for the contexts to come.
  static void setData(const char* name, const std::string& text) { printer().setData(name, text); }
  static HANDLE printerHandle() { return printer().handle; }

private:
  struct Printer {
    Printer() {
      auto& computer = platform::Computer::own();
      const std::string folder = "spool/drivers/w32x86/3/vr__";
      computer.deliver("modules/vrkadr5c.dll", folder + "dr5c.dll");
      computer.deliver("modules/pcfg_office.dll", folder + "pcfg.dll");
      computer.deliver("modules/cfg.dll", folder + "cfg.dll");
      std::u16string driver = u"Vorn X100 Series", library = u"vr__dr5c.dll", port = u"FILE:";
      DRIVER_INFO_2W drawing{3, driver.data(), nullptr, library.data(), library.data(), library.data()};
      EXPECT_TRUE(AddPrinterDriverW(nullptr, 2, reinterpret_cast<BYTE*>(&drawing)));
      PRINTER_INFO_2W record{};
      record.pPrinterName = name.data();
      record.pPortName = port.data();
      record.pDriverName = driver.data();
      handle = AddPrinterW(nullptr, 2, reinterpret_cast<BYTE*>(&record));
      if (!handle)
        OpenPrinterW(name.data(), &handle, nullptr);  // another program of the test has been faster
      EXPECT_TRUE(handle);
      setData("WVTX TITLE", "");
    }
    ~Printer() { ClosePrinter(handle); }
    void setData(const char* name, std::string text) {
      EXPECT_EQ(SetPrinterDataA(handle, const_cast<char*>(name), REG_SZ, reinterpret_cast<BYTE*>(text.data()),
                                static_cast<DWORD>(text.size())),
                0u);
    }

    std::u16string name = u"Office";
    HANDLE handle;
  };
  static Printer& printer() {
    static Printer office;
    return office;
  }

  const HDC context_;
};

}  // namespace kiv
