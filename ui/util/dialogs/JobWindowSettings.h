#pragma once
#include <afxwin.h>

namespace kiv {

/// How the window that follows a document behaves for one printer. It belongs to another program, which finds this in
/// the printer's registry key.
struct JobWindowSettings {
  enum Show { kAlways, kMinimized, kNever };
  Show show = kAlways;
  bool hasSound = false;

  /// What is missing there gets the product's default, and is there from now on.
  static JobWindowSettings read(const CString& printer);
  void store(const CString& printer) const;
};

}  // namespace kiv
