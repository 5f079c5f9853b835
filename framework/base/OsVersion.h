#pragma once
#include <windows.h>

namespace kiv {

/// Which system runs. The two families differ in security and in how registry keys are made.
class OsVersion {
public:
  /// Read once, at the first use.
  static const OsVersion& getInstance();

  bool isWin9x() const { return record_.dwPlatformId == VER_PLATFORM_WIN32_WINDOWS; }
  bool isNT() const { return record_.dwPlatformId == VER_PLATFORM_WIN32_NT; }
  bool isWin2000OrLater() const { return isNT() && record_.dwMajorVersion > 4; }
  bool isWinXPOrLater() const;
  DWORD getMajorVersion() const { return record_.dwMajorVersion; }
  DWORD getMinorVersion() const { return record_.dwMinorVersion; }
  /// 0 on the systems that do not tell: all before Windows 2000.
  WORD getServicePackMajor() const { return record_.wServicePackMajor; }

  /// 1 Windows 95, 2 98, 3 Me, 4 NT 4.0, 5 2000, 6 XP, 7 Server 2003, 0 any other.
  int getVersion() const;

private:
  OsVersion();

  OSVERSIONINFOEXA record_ = {};
};

}  // namespace kiv
