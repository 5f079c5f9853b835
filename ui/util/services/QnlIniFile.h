#pragma once
#include "ui/util/registry/CSpy.h"

namespace kiv {

/// Reads and writes files of settings such as the telephone numbers. Mind the order: reading takes the key before the
/// section, writing behind it.
class QnlIniFile {
public:
  QnlIniFile();
  virtual ~QnlIniFile() = default;

  /// Up to 255 characters. Empty when there is no such file; "Default" (the option IDO_DEFAULTSTRING) when it does not
  /// have the key.
  CString ReadINI(const CString& file, const CString& key, const CString& section);
  /// The second key counts where the first one is missing.
  CString ReadINI(const CString& file, const CString& key, const CString& section, const CString& secondKey);
  BOOL WriteINI(const CString& file, const CString& section, const CString& key, const CString& value);

private:
  CString default_;
  CSpy spy_;
};

}  // namespace kiv
