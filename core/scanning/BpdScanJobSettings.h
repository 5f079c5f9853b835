#pragma once
#include <map>

#include "framework/base/Guarded.h"
#include "framework/base/SingleInstance.h"

namespace kiv {

/// What each client has set for its next scan, on whichever Bpd scanner: tags like
/// <Scan.Param.Resolution>300</Scan.Param.Resolution>. The end of the job forgets them, and so does the client's last
/// close of the scanner that he has set them at. Any thread may use it.
class BpdScanJobSettings : public SingleInstance<BpdScanJobSettings> {
public:
  /// Empty when the client has set nothing.
  std::string get(LONG clientId) const;
  void erase(LONG clientId);
  void eraseSetAt(DWORD scanner, LONG clientId);
  /// False, and `value` untouched, when the client has not set it.
  bool getValue(LONG clientId, const std::string& tag, std::string& value) const;
  void replaceValue(DWORD scanner, LONG clientId, const std::string& tag, const std::string& value);

private:
  friend SingleInstance;
  BpdScanJobSettings() = default;

  struct Settings {
    DWORD scanner = 0;
    std::string tags;
  };

  mutable Guarded<std::map<LONG, Settings>> settings_;
};

}  // namespace kiv
