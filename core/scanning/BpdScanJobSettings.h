#pragma once
#include <map>

#include "framework/base/Guarded.h"
#include "framework/base/SingleInstance.h"

namespace kiv {

/// What each client has set for its next scan, on whichever Bpd scanner: tags like
/// <Scan.Param.Resolution>300</Scan.Param.Resolution>. The end of the job forgets them. Any thread may use it.
class BpdScanJobSettings : public SingleInstance<BpdScanJobSettings> {
public:
  /// Empty when the client has set nothing.
  std::string get(LONG clientId) const;
  void erase(LONG clientId);
  /// False, and `value` untouched, when the client has not set it.
  bool getValue(LONG clientId, const std::string& tag, std::string& value) const;
  void replaceValue(LONG clientId, const std::string& tag, const std::string& value);

private:
  friend SingleInstance;
  BpdScanJobSettings() = default;

  mutable Guarded<std::map<LONG, std::string>> settings_;
};

}  // namespace kiv
