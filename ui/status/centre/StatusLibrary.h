#pragma once
#include <memory>

#include "ui/util/dialogs/getText.h"
#include "ui/util/services/ActivityTracker.h"

namespace kiv {

/// What the whole library shares while it is loaded.
struct StatusShared {
  CSpy spy;
  QnlProduct product;
  ActivityTracker usage;
};
StatusShared& shared();

// The product's options.

inline CString getOption(const char* name) {
  return shared().product.getText(name);
}
inline bool isOption(const char* name, DWORD value = 1) {
  return shared().product.CompareSetting(name, value);
}

/// "vrkatsa.hlp", beside this library.
CString getHelpFile();

/// A centre's hold on the texts and dialogs, "vrkatsar.dll", beside this library. While there is one they are the
/// resources of this module, together with the pictures, "vrkatsab.dll", which stay until they are let go.
class StatusLibrary {
public:
  StatusLibrary();
  ~StatusLibrary();
  StatusLibrary(const StatusLibrary&) = delete;

  /// Without its texts there is nothing to show.
  explicit operator bool() const { return isLoaded_; }

  static void letPicturesGo();

private:
  bool isLoaded_;
};

/// Keeps an object until nothing of this library is under way any more. They go in the order in which they came.
void discardLater(std::shared_ptr<void> object);

}  // namespace kiv
