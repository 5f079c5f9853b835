#pragma once
#include "framework/base/Data.h"

namespace kiv {

/// What a Cpd printer says about itself: its reply to GetCacheCommand.
///
///   0   header of the packet: A5, length, flags, E0 81 00, and F0 or FF
///   8   7 bytes that mean nothing to the host
///   15  records: id (2 bytes, high byte first), length of the value (1 byte), value
class CpdPrinterCache {
public:
  static constexpr size_t kHeaderSize = 8;
  // Records that are known. The first two are what status alerts bring.
  static constexpr WORD kStatus = 17;         // 1 byte; 1 while a job prints
  static constexpr WORD kStatusDetails = 18;  // 2 bytes
  static constexpr WORD kDeviceId = 19;       // vendor's and product's id, 2 bytes each, high byte first

  /// Raises a Win32Exception with code 87 for anything else.
  explicit CpdPrinterCache(const Data& data);
  static bool isValid(const Data& data);

  /// Changes the first record with that id. Answers 0; 87 when its value has another size, and 1168 when
  /// there is none: records are never added.
  int setField(WORD id, const Data& value);
  /// Answers 0, or 1168 and an empty value.
  int getRecord(WORD id, Data& value) const;
  // These leave the id alone when they fail.
  int getVid(WORD& id) const { return getDeviceId(0, id); }
  int getPid(WORD& id) const { return getDeviceId(2, id); }

  const Data& data() const { return data_; }

private:
  /// Where the value lies; false when there is none. A record that is cut off ends the search.
  bool find(WORD id, size_t& at, size_t& size) const;
  int getDeviceId(size_t at, WORD& id) const;

  Data data_;
};

}  // namespace kiv
