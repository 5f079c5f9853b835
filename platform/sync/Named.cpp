#include "platform/sync/Named.h"

#include <map>
#include <mutex>
#include <string>

#include "platform/laws/FileLock.h"
#include "platform/laws/Immortal.h"
#include "platform/laws/Root.h"
#include "platform/security/Access.h"

namespace platform {
namespace {

struct OpenObjects {
  struct Entry {
    Kind kind;
    std::weak_ptr<Waitable> object;
  };
  std::mutex mutex;
  std::map<std::string, Entry, std::less<>> byName;  // guarded by mutex
};

// Object names may hold any character; in a file's name "/" and a first "." mean something.
std::string pathOf(std::string_view name) {
  std::string file;
  for (char c : name)
    if (c == '%' || c == '/' || (c == '.' && file.empty()))
      file += c == '%' ? "%25" : c == '/' ? "%2F" : "%2E";
    else
      file += c;
  return runPath("obj/" + file);
}

}  // namespace

HANDLE createNamed(LPCSTR name, Kind kind, const SECURITY_ATTRIBUTES* security,
                   const std::function<std::shared_ptr<Waitable>(std::unique_ptr<NamedFile>)>& make) {
  auto& objects = immortal<OpenObjects>();
  std::lock_guard lock(objects.mutex);
  std::erase_if(objects.byName, [](auto& entry) { return entry.second.object.expired(); });
  auto& entry = objects.byName[name];
  auto object = entry.object.lock();
  DWORD code = ERROR_ALREADY_EXISTS;
  if (!object) {
    FolderLock folder("obj/");
    auto file = NamedFile::open(pathOf(name), opensToEveryone(security));
    if (!file) return nullptr;
    if (file->isNew()) {
      file->page().kind = kind;
      code = ERROR_SUCCESS;
    }
    entry.kind = file->page().kind;
    if (entry.kind == kind) entry.object = object = make(std::move(file));
  }
  if (entry.kind != kind) return fail<HANDLE>(ERROR_INVALID_HANDLE);
  HANDLE handle = publish(std::move(object));
  if (handle) SetLastError(code);
  return handle;
}

}  // namespace platform
