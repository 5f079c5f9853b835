/*
 * Brings the Windows file calls to Linux files and to devices. A path goes through placeOf() to a
 * place under Linux, or straight to openDevice() if it has a device prefix; what is opened becomes
 * a File behind a handle. Reading, writing and control then find that File again and leave the
 * work to it. Failures return FALSE or the call's own invalid value and set the last error, for
 * which errno is translated with a look at missing discs and folders.
 */
#include <fcntl.h>
#include <sys/stat.h>

#include <cerrno>
#include <cstdio>

#include "platform/files/Drives.h"
#include "platform/files/Links.h"
#include "platform/files/NewFile.h"
#include "platform/files/Paths.h"
#include "platform/files/PlainFile.h"
#include "platform/security/Access.h"
#include "platform/usb/DeviceFile.h"

using namespace platform;

namespace {

// Where a caller's path lies; empty with the last error set for what is none.
std::string placeOf(LPCSTR path) {
  // A null path is treated as an empty one.
  std::string_view name = path ? path : "";
  std::string place = linuxPath(name);
  if (place.empty())
    SetLastError(name.empty()               ? ERROR_PATH_NOT_FOUND
                 : name.starts_with("\\\\") ? ERROR_FILE_NOT_FOUND
                                            : ERROR_INVALID_NAME);
  return place;
}

// A missing folder has a code of its own, which errno does not tell.
DWORD codeOfOpening(const std::string& place, int error) {
  // Asked first, because without a disc the folder is missing as well.
  if (error == ENOENT && isWithoutDisc(place)) return ERROR_NOT_READY;
  // Looks at what is before the last slash: for "/r/a/b.txt" at "/r/a". The error comes as an
  // argument, since access() may change errno.
  bool folderMissing = error == ENOENT && access(place.substr(0, place.rfind('/')).c_str(), F_OK) != 0;
  return folderMissing ? ERROR_PATH_NOT_FOUND : codeOfErrno(error);
}

int directionOf(DWORD access) {
  bool reads = access & (GENERIC_READ | GENERIC_ALL), writes = access & (GENERIC_WRITE | GENERIC_ALL);
  // Reading and writing give O_RDWR. Access that names neither opens for reading.
  return writes ? (reads ? O_RDWR : O_WRONLY) : O_RDONLY;
}

bool make(const std::string& place, mode_t mode) {
  // Leaves errno as the reason of a failure, which the callers go on to look at.
  HeldPlace name = holdName(place);
  return name.file && makeFile(name.path, mode);
}

std::shared_ptr<File> openPlainFile(const std::string& place, DWORD access, DWORD disposition, mode_t mode) {
  using Result = std::shared_ptr<File>;
  if (disposition < CREATE_NEW || disposition > TRUNCATE_EXISTING)
    return fail<Result>(ERROR_INVALID_PARAMETER);
  // The file must be made by this call; one that exists is an error. The new file is then opened
  // below like any other.
  if (disposition == CREATE_NEW && !make(place, mode))
    return fail<Result>(errno == EEXIST ? ERROR_FILE_EXISTS : codeOfOpening(place, errno));

  bool empties = disposition == CREATE_ALWAYS || disposition == TRUNCATE_EXISTING;
  bool creates = disposition == CREATE_ALWAYS || disposition == OPEN_ALWAYS;
  // A pipe that somebody has laid there must not stop who opens it.
  auto open = [&] { return openPlace(place, directionOf(access) | (empties ? O_TRUNC : 0) | O_NONBLOCK); };
  Descriptor file = open();
  // If somebody else makes the file between the two attempts, EEXIST is no failure: that file is
  // opened instead.
  if (!file && errno == ENOENT && creates && (make(place, mode) || errno == EEXIST)) file = open();
  if (!file) return fail<Result>(codeOfOpening(place, errno));
  struct stat kind;
  // Asks the open file and not its path, which could lead to something else by now. Folders and
  // pipes are refused.
  if (fstat(file, &kind) != 0 || S_ISDIR(kind.st_mode) || S_ISFIFO(kind.st_mode))
    return fail<Result>(ERROR_ACCESS_DENIED);
  // Takes O_NONBLOCK away again, so that reading from a character device waits for its bytes.
  if (S_ISCHR(kind.st_mode)) fcntl(file, F_SETFL, 0);
  return std::make_shared<PlainFile>(std::move(file));
}

bool isDevice(std::string_view path) {
  return path.starts_with("\\\\?\\") || path.starts_with("\\\\.\\");
}

// `use` moves bytes between the file and the caller, and tells how many.
template <class Use>
BOOL onFile(HANDLE handle, LPDWORD done, Use use) {
  auto file = find<File>(handle);
  if (!file) return FALSE;
  // Without `done` the count goes into a local variable. Code 997, for what completes later, also
  // gives FALSE, with that code as the last error.
  DWORD count = 0, code = use(*file, done ? *done : count);
  return code == ERROR_SUCCESS ? TRUE : fail(code);
}

}  // namespace

// What a caller is ready to share is not looked at: nobody relies on being refused.
HANDLE WINAPI CreateFileA(LPCSTR path, DWORD access, DWORD, LPSECURITY_ATTRIBUTES security, DWORD disposition,
                          DWORD flags, HANDLE) {
  std::shared_ptr<File> file;
  if (path && isDevice(path)) {
    file = openDevice(path, access, flags);
  } else if (std::string place = placeOf(path); !place.empty()) {
    file =
        openPlainFile(place, access, disposition, opensToEveryone(security) ? kForEveryone : kForItsCreator);
  }
  // Failure is INVALID_HANDLE_VALUE here, not null.
  HANDLE handle = file ? publish(std::move(file)) : nullptr;
  return handle ? handle : INVALID_HANDLE_VALUE;
}

BOOL WINAPI ReadFile(HANDLE handle, LPVOID buffer, DWORD size, LPDWORD done, LPOVERLAPPED overlapped) {
  return onFile(handle, done,
                [&](File& file, DWORD& count) { return file.read(buffer, size, count, overlapped); });
}

BOOL WINAPI WriteFile(HANDLE handle, LPCVOID data, DWORD size, LPDWORD done, LPOVERLAPPED overlapped) {
  return onFile(handle, done,
                [&](File& file, DWORD& count) { return file.write(data, size, count, overlapped); });
}

BOOL WINAPI DeviceIoControl(HANDLE handle, DWORD code, LPVOID input, DWORD inputSize, LPVOID output,
                            DWORD outputSize, LPDWORD done, LPOVERLAPPED overlapped) {
  // A null input counts as empty, whatever size is given with it.
  std::string_view given(static_cast<const char*>(input), input ? inputSize : 0);
  return onFile(handle, done, [&](File& file, DWORD& count) {
    return file.control(code, given, output, outputSize, count, overlapped);
  });
}

BOOL WINAPI CancelIo(HANDLE handle) {
  auto file = find<File>(handle);
  // Ends only what the calling thread has begun, and succeeds even if there was nothing to end.
  if (file) file->cancel(GetCurrentThreadId(), nullptr);
  return file != nullptr;
}

BOOL WINAPI CancelIoEx(HANDLE handle, LPOVERLAPPED overlapped) {
  auto file = find<File>(handle);
  if (!file) return FALSE;
  // 0 means the calls of all threads, and a null record any of them. Here it is an error if none
  // was waiting.
  return file->cancel(0, overlapped) ? TRUE : fail(ERROR_NOT_FOUND);
}

DWORD WINAPI SetFilePointer(HANDLE handle, LONG distance, PLONG distanceHigh, DWORD origin) {
  auto file = find<PlainFile>(handle);
  if (!file) return INVALID_SET_FILE_POINTER;
  // With a high half, the low one must not spread its sign: 0 and -1 make 4294967295. Alone, -1 is
  // one byte back.
  int64_t place = distanceHigh ? int64_t{*distanceHigh} << 32 | static_cast<DWORD>(distance) : distance;
  if (DWORD code = file->seek(place, origin, place)) return fail(code, INVALID_SET_FILE_POINTER);
  if (distanceHigh)
    *distanceHigh = static_cast<LONG>(place >> 32);
  else if (place > 0xFFFFFFFF)
    return fail(ERROR_INVALID_PARAMETER, INVALID_SET_FILE_POINTER);
  // A low half of 0xFFFFFFFF looks like the failure value; a last error of 0 tells the caller that
  // it is a position.
  if (static_cast<DWORD>(place) == INVALID_SET_FILE_POINTER) SetLastError(NO_ERROR);
  return static_cast<DWORD>(place);
}

BOOL WINAPI DeleteFileA(LPCSTR path) {
  std::string place = placeOf(path);
  if (place.empty()) return FALSE;
  HeldPlace name = holdName(place);
  return name.file && unlink(name.path.c_str()) == 0 ? TRUE : fail(codeOfOpening(place, errno));
}

BOOL WINAPI MoveFileA(LPCSTR from, LPCSTR to) {
  // The second path is looked at only if the first is good, so the last error belongs to the first
  // bad one.
  std::string place = placeOf(from), newPlace = place.empty() ? "" : placeOf(to);
  if (newPlace.empty()) return FALSE;
  HeldPlace name = holdName(place), newName;
  if (name.file) newName = holdName(newPlace);
  // RENAME_NOREPLACE makes an existing target an error, EEXIST, where a plain rename would replace
  // it.
  if (newName.file && renameat2(0, name.path.c_str(), 0, newName.path.c_str(), RENAME_NOREPLACE) == 0)
    return TRUE;
  return fail(errno == EEXIST ? ERROR_ALREADY_EXISTS : codeOfOpening(place, errno));
}

DWORD WINAPI GetFileAttributesA(LPCSTR path) {
  std::string place = placeOf(path);
  if (place.empty()) return INVALID_FILE_ATTRIBUTES;
  // O_PATH needs no right to read the file, so files closed to the caller have attributes, too.
  Descriptor held = openPlace(place, O_PATH);
  struct stat file;
  if (!held || fstat(held, &file) != 0) return fail(codeOfOpening(place, errno), INVALID_FILE_ATTRIBUTES);
  return S_ISDIR(file.st_mode) ? FILE_ATTRIBUTE_DIRECTORY : FILE_ATTRIBUTE_NORMAL;
}

BOOL WINAPI CreateDirectoryA(LPCSTR path, LPSECURITY_ATTRIBUTES) {
  std::string place = placeOf(path);
  if (place.empty()) return FALSE;
  HeldPlace name = holdName(place);
  if (name.file && mkdir(name.path.c_str(), 0755) == 0) return TRUE;
  // ENOENT can only mean the folder above, since the new one is not expected to exist.
  return fail(errno == EEXIST   ? ERROR_ALREADY_EXISTS
              : errno == ENOENT ? ERROR_PATH_NOT_FOUND
                                : codeOfErrno(errno));
}

HFILE WINAPI OpenFile(LPCSTR path, OFSTRUCT* file, UINT how) {
  // Opens for reading only; any other way is refused.
  if (how != OF_READ || !file) return fail<HFILE>(ERROR_INVALID_PARAMETER, HFILE_ERROR);
  HANDLE handle = CreateFileA(path, GENERIC_READ, FILE_SHARE_READ, nullptr, OPEN_EXISTING, 0, nullptr);
  bool isOpen = handle != INVALID_HANDLE_VALUE;
  *file = {sizeof *file, TRUE, static_cast<WORD>(isOpen ? 0 : GetLastError()), 0, 0, ""};
  // A path too long for the record is cut. The record was filled with zeros just before, so the
  // name stays ended.
  std::string_view(path ? path : "").copy(file->szPathName, sizeof file->szPathName - 1);
  return isOpen ? static_cast<HFILE>(reinterpret_cast<uintptr_t>(handle)) : HFILE_ERROR;
}
