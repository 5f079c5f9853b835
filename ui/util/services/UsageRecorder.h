#pragma once
// How use is counted. The recorder and the portal that opens it are objects of other libraries, made by other
// compilers: what counts is the place of an operation in its table, so places that have no name here stay empty. All
// answer 0 for success.

#include <windows.h>

namespace kiv {

struct UsageRecorder {
  virtual int unused0() = 0;
  virtual int unused1() = 0;
  virtual int Release() = 0;
  virtual int SetSerialNumber(const char* serialNumber) = 0;
  virtual int unused4() = 0;
  /// What was written before counts from now on.
  virtual int Commit() = 0;
  /// The item says when another one was written last.
  virtual int WriteDate(WORD item, int, int) = 0;
  virtual int WriteText(WORD item, const char* text, DWORD length) = 0;
  virtual int WriteNumber(WORD item, int value, DWORD count) = 0;
};

struct UsagePortal {
  virtual int unused0() = 0;
  virtual int unused1() = 0;
  virtual int Release() = 0;
  virtual int OpenRecorder(const char* library) = 0;
  virtual int unused4() = 0;
  virtual int unused5() = 0;
  virtual int unused6() = 0;
  /// The numbers say which recorder: 6, 3, 0x2003.
  virtual int CreateRecorder(int, int, int, UsageRecorder** recorder) = 0;
};

/// The export "GetDriftmoorPortal" of the portal's library.
using GetUsagePortalFunction = int(UsagePortal** portal);

}  // namespace kiv
