#pragma once
#include <windows.h>

#include <map>
#include <string>

#include "framework/base/Guarded.h"
#include "framework/base/SingleInstance.h"

namespace kiv {

/// Printers that have left a question unanswered. Whoever searches waits seconds for each, so none is asked again for a
/// minute, unless it was plugged in anew: no search need have seen its port empty in between. Any thread may call.
class SilentPrinters : public SingleInstance<SilentPrinters> {
public:
  /// The name that Windows has given to the device of that interface when it was plugged in, another one each time.
  /// Empty when it is gone.
  static std::string nameOf(const std::string& path);

  void add(const std::string& name);
  bool has(const std::string& name);

private:
  friend SingleInstance;
  SilentPrinters() = default;

  using Silences = std::map<std::string, DWORD>;  // since when, by name

  Guarded<Silences> silences_;
};

}  // namespace kiv
