#pragma once
#include <windows.h>

#include <optional>
#include <string_view>

namespace kiv {

/// The data that a library has under that name or MAKEINTRESOURCE number, as long as it stays loaded.
inline std::optional<std::string_view> findData(HMODULE library, const char* name) {
  HRSRC resource = FindResourceA(library, name, RT_RCDATA);
  if (!resource) return {};
  return std::string_view(static_cast<const char*>(LockResource(LoadResource(library, resource))),
                          SizeofResource(library, resource));
}

}  // namespace kiv
