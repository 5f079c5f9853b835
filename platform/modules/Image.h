#pragma once
#include <memory>
#include <string>

#include "platform/include/winbase.h"

struct link_map;

namespace platform {

/// A shared library in the process, as the machine's own loader knows it. No lock may be held around any of
/// these calls: while that loader runs static objects, it stops every look-up in the process.
class Image {
public:
  /// Maps a file and runs its static constructors. Null when it is no library or needs something that is
  /// missing; a line on standard error says what.
  static std::unique_ptr<Image> load(const std::string& file);
  /// The layer's own library.
  static std::unique_ptr<Image> ofPlatform();

  /// The file that an address in the process belongs to: "" for the program's own, null for none.
  static const char* fileAt(const void* address);

  /// Runs the static destructors and unmaps the file. When something keeps it in the process all the same,
  /// the process ends here: the next load would go on with the statics of this one.
  ~Image();
  Image(const Image&) = delete;
  Image& operator=(const Image&) = delete;

  /// An export by name; null when there is none. What the libraries beneath this one export does not count.
  FARPROC find(const char* name) const;

  using EntryPoint = BOOL(APIENTRY*)(HINSTANCE module, DWORD reason, LPVOID reserved);
  /// DllMain, or null. It is the entry point of the file, not an export: no other library's can be taken for
  /// it.
  EntryPoint entryPoint() const;

private:
  explicit Image(void* library);

  void* library_;
  const link_map* map_;
};

}  // namespace platform
