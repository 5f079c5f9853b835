#include "platform/sync/Named.h"

#include <map>
#include <mutex>
#include <string>

#include "platform/base/FileLock.h"
#include "platform/base/Immortal.h"
#include "platform/base/Root.h"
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

/// `openFile` gives the object's file. Answers a code: 183 for an object that was there, 0 for a new one.
DWORD open(std::string_view name, Kind kind,
           const std::function<std::unique_ptr<NamedFile>(const std::string&)>& openFile,
           const MakeNamed& make, std::shared_ptr<Waitable>& object) {
  auto& objects = immortal<OpenObjects>();
  std::lock_guard lock(objects.mutex);
  std::erase_if(objects.byName, [](auto& entry) { return entry.second.object.expired(); });
  auto& entry = objects.byName[std::string(name)];
  object = entry.object.lock();
  DWORD code = ERROR_ALREADY_EXISTS;
  if (!object) {
    FolderLock folder("obj/");
    auto file = openFile(pathOf(name));
    if (!file) return GetLastError();
    if (file->isNew()) code = ERROR_SUCCESS;
    entry.kind = file->page().kind;
    // Without a kind it is new, or somebody has cut it off. Where everybody may write, the kind says nothing: a
    // stranger may have chosen another one, and all would be kept out.
    if (entry.kind == Kind{} || file->isOpenToEveryone()) file->page().kind = entry.kind = kind;
    if (entry.kind == kind) entry.object = object = make(std::move(file));
  }
  return entry.kind == kind ? code : ERROR_INVALID_HANDLE;
}

}  // namespace

HANDLE createNamed(LPCSTR name, Kind kind, const SECURITY_ATTRIBUTES* security, const MakeNamed& make) {
  std::shared_ptr<Waitable> object;
  DWORD code = open(
      name, kind, [&](auto& path) { return NamedFile::open(path, opensToEveryone(security)); }, make, object);
  if (code && code != ERROR_ALREADY_EXISTS) return fail<HANDLE>(code);
  HANDLE handle = publish(std::move(object));
  if (handle) SetLastError(code);
  return handle;
}

HANDLE openNamed(LPCSTR name, Kind kind, const MakeNamed& make) {
  std::shared_ptr<Waitable> object;
  DWORD code = open(name, kind, NamedFile::openExisting, make, object);
  return code == ERROR_ALREADY_EXISTS ? publish(std::move(object)) : fail<HANDLE>(code);
}

}  // namespace platform
