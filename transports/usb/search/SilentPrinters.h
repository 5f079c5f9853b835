#pragma once
#include <map>
#include <memory>
#include <string>

#include "framework/base/Guarded.h"
#include "framework/base/SingleInstance.h"
#include "transports/usb/search/UsbInterfaceFile.h"

namespace kiv {

/// Printers that have left a question unanswered. Whoever searches waits seconds for each, so none is asked again for a
/// minute, unless it was plugged in anew. Any thread may call.
///
/// No search need have seen the port empty in between: a file that was opened before stays dead when the same printer
/// comes back. So one is kept for each silent printer, and none longer than the next search after that minute.
class SilentPrinters : public SingleInstance<SilentPrinters> {
public:
  using File = std::shared_ptr<const UsbInterfaceFile>;

  /// To be opened before the question, for whoever is plugged in by then.
  static File open(const std::string& path);

  void add(const std::string& path, File printer);
  bool has(const std::string& path);

private:
  friend SingleInstance;
  SilentPrinters() = default;

  struct Silence {
    File printer;
    DWORD since;
  };
  using Silences = std::map<std::string, Silence>;  // by path

  Guarded<Silences> silences_;
};

}  // namespace kiv
