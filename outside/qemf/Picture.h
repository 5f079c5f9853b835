#pragma once
#include <windows.h>
#include <wingdi.h>

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "outside/qemf/Fields.h"

namespace kiv {

/// A bitmap of a journal, whose header has been held against the bytes that there are.
class Picture {
public:
  /// Where a record says that its parts lie.
  struct Place {
    DWORD header, headerSize, bits, bitsSize;
  };
  /// Nothing when something is missing, or of a form that no driver writes.
  static std::optional<Picture> read(const Fields& record, const Place& place, bool isPacked);

  const BITMAPINFO* info() const { return reinterpret_cast<const BITMAPINFO*>(head_.data()); }
  const void* bits() const { return bits_.data(); }
  int width() const { return info()->bmiHeader.biWidth; }
  int height() const { return std::abs(info()->bmiHeader.biHeight); }
  /// In one piece, as brushes take it.
  std::vector<DWORD> packed() const;

private:
  std::vector<DWORD> head_;  // header and colours
  std::string_view bits_;    // of the journal, or of these
  std::unique_ptr<const std::string> own_;
};

}  // namespace kiv
