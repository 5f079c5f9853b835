#pragma once
// Resources to be written: into a section for a module with code, or as a file of their own, a module without code.
// The resource compiler writes with it, and tests that make a library while they run.

#include <map>
#include <string>
#include <string_view>
#include <utility>

#include "platform/modules/Resources.h"

namespace platform {

class PLATFORM_INNER ResourceFile {
public:
  /// False, and nothing changes, when there is one of that type and name.
  bool add(const ResourceName& type, const ResourceName& name, std::string data);
  bool addString(WORD id, std::u16string_view text);
  bool addString(WORD id, std::string_view text);

  /// The section ".winres" (Resources.h).
  std::string section() const;
  /// Makes the file or takes the place of an older one, which stays whole for those who have it loaded. Throws
  /// std::system_error.
  void write(const std::string& path) const;

private:
  std::map<std::pair<ResourceName, ResourceName>, std::string> resources_;
  std::map<WORD, std::u16string> strings_;
};

}  // namespace platform
