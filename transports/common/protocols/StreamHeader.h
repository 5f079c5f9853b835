#pragma once
#include "framework/base/Data.h"

namespace kiv {

/// The blocks in which Bpd scanners send everything:
///
///   0     AA Job.Start   BB Page.Start   CC scan data as it is   DD Scan.Data   EE Page.End   FF Job.End
///   1     of no interest
///   2..3  0
///   4..7  length of what follows, high byte first; at most 98303
///
/// unwrapObjectStoreData takes the header off.
struct StreamHeader {
  static constexpr size_t kSize = 8;
  static constexpr DWORD kMaximumLength = 0x17FFF;

  /// Whether so many bytes of the buffer are a header. `length` is what its place says, in any case.
  static bool parse(const Data& buffer, size_t available, DWORD& length);
  /// Data for the scanner, as a block.
  static Data wrapScanData(const Data& data);
  /// "<Job.Start>" and the like; empty for what is no mark.
  static std::string typeName(BYTE type);
};

}  // namespace kiv
