#pragma once
#include <afxwin.h>

#include <optional>
#include <vector>

namespace kiv {

/// A program that pictures can be sent to.
struct PictureApplication {
  LPCSTR name;
  /// Where it is, or would be.
  CString (*findPath)();
  LPCSTR missing;  // what people read when it is not there; null for one that they name themselves
  std::vector<LPCSTR> types;
  LPCSTR firstType;
  std::optional<int32_t> kind;  // for the scan core
};

/// In the order of their list.
const std::vector<PictureApplication>& getApplications();

}  // namespace kiv
