#pragma once
// run/obj/NAME~USER: the file through which processes share a named object, and who has made it. What a dead process
// has left only its own user can take away, so each one has a file of his own for a name; at most one is in use. When
// somebody else has taken that place, the file is NAME~USER.ANY, which nobody can know before.
//
//   byte   locked by
//   0      every process that has the object open (shared)
//   1      the process that owns the mutex, or that is just changing the event (exclusive)
//
// The kernel drops these locks when a process ends, however it ends. So the file by itself says nothing: one
// whose byte 0 is free is left over, and is replaced instead of used again.
//
// Every user may write the page of an object that is open to everyone. So it holds plain numbers only, and
// whoever reads one can live with any value.

#include <atomic>
#include <memory>
#include <string>

#include "platform/base/Descriptor.h"
#include "platform/base/SharedPage.h"
#include "platform/include/windef.h"

namespace platform {

enum class Kind : uint32_t { kEvent = 1, kMutex = 2, kSemaphore = 3 };

struct NamedPage {
  std::atomic<Kind> kind;
  std::atomic<uint32_t> futex;
  std::atomic<uint32_t> state;
  std::atomic<uint32_t> setting;  // an event: whether it is reset by hand; a semaphore: its highest count
};

class NamedFile {
public:
  /// Opens the file of an object, run/obj/NAME, or makes a new one when nobody has it open; one process at a time. Null
  /// with the last error when it cannot: 5 for another user's that is not open to everyone. Who does not open it to
  /// everyone wants no stranger's either: he would take over a lock of the administrators', say, by being first.
  static std::unique_ptr<NamedFile> open(const std::string& object, bool toEveryone);
  /// The file of an object that somebody has open; null with last error 2 when there is none.
  static std::unique_ptr<NamedFile> openExisting(const std::string& object);
  ~NamedFile();

  bool isNew() const { return isNew_; }
  NamedPage& page() const { return *page_; }

  bool isOpenToEveryone() const;
  DWORD setOpenToEveryone(bool everyone);

  /// Byte 1. Keeps out other processes, not other threads of this one.
  bool tryLock();
  void lock();
  void unlock();

private:
  NamedFile() = default;
  static std::unique_ptr<NamedFile> take(Descriptor file, bool isNew);

  Descriptor file_;
  SharedPage<NamedPage> page_;
  bool isNew_ = false;
  std::atomic<bool> isKept_ = false;  // by a stranger, since the last lock()
};

}  // namespace platform
