#pragma once
#include "platform/computer/TestKey.h"
#include "ui/status/PlayedHost.h"
#include "ui/status/centre/CentreSettings.h"
#include "ui/status/resources/dialogs.h"
#include "ui/util/services/CDataRetriever.h"

namespace kiv {

/// The product has installed the printer as OFN1, and the library that knows who takes part in the counting of use is
/// there.
class InstalledPrinter : public PlayedHost {
protected:
  explicit InstalledPrinter(const PlayedOptions& product = PlayedOptions())
      : PlayedHost(product), options_(product.load()) {
    platform::Computer::own().install("part.dll", "vrkapart.dll");
    TestKey("SYSTEM\\CurrentControlSet\\Control\\Print\\Printers\\Office\\PrinterDriverData")
        .set("OriginalFriendlyName", "OFN1");
  }

  /// What the windows remember of this printer.
  static std::string remembered(const std::string& name) {
    const std::string data = TestKey("Software\\VornInkJet\\IJPrtSettings\\OFN1").get(name);
    return data.size() == sizeof(DWORD) ? std::to_string(*reinterpret_cast<const DWORD*>(data.data()))
                                        : data.substr(0, data.find('\0'));
  }
  /// The day may change meanwhile.
  testing::Matcher<std::string> today() const { return testing::AnyOf(day_, getDay()); }

private:
  static std::string getDay() { return CentreSettings::GetSystemDateString().GetString(); }

  const OutsideLibrary options_;
  const std::string day_ = getDay();
};

}  // namespace kiv
