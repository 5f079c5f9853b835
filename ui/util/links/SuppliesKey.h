#pragma once
#include <string>

#include "ui/util/options/QnlProduct.h"

namespace kiv {

/// What this computer remembers for buying ink, for each model: HKLM\SOFTWARE\VORN\SUPPLIES\Vorn X100 Series. Everybody
/// may change it, so it names no program.
class SuppliesKey {
public:
  explicit SuppliesKey(QnlProduct& product);

  /// Empty when there is no such text, or this user may not change the key.
  CString read(const CString& name) const;
  /// Makes the key if it has to. What cannot be written is forgotten.
  void write(const CString& name, const CString& text) const;

private:
  std::string path_;
};

}  // namespace kiv
