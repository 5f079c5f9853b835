#pragma once
// What a HANDLE names. The handle table holds one reference; every call takes another for its own length, so
// a thread may still be inside SetEvent while the woken waiter closes the handle.

#include <memory>

#include "platform/base/LastError.h"
#include "platform/include/windef.h"

namespace platform {

class Object {
public:
  Object() = default;
  Object(const Object&) = delete;
  Object& operator=(const Object&) = delete;
  virtual ~Object() = default;

  /// Its handle has just been closed, on the closing thread with no lock held. Calls on other threads may
  /// still use the object: end what they wait for.
  virtual void closed() {}

  /// Another call than CloseHandle ends it, which takes its handles for closed ones.
  virtual bool hasOwnEnd() const { return false; }

  /// Opens the object to every user, or closes it to all but its creator; answers a code. What has no name is
  /// reached through its handles alone, so there is nothing to do.
  virtual DWORD setOpenToEveryone(bool) { return ERROR_SUCCESS; }
};

/// A new handle for the object: a small number, a multiple of 4 below 2^32, never 0 or -1.
HANDLE publish(std::shared_ptr<Object> object);

/// The object behind a handle. For a closed or foreign value: null. A value once closed never finds a newer
/// object.
std::shared_ptr<Object> findObject(HANDLE handle);

/// The same for one kind of object; otherwise null with last error 6.
template <class T>
std::shared_ptr<T> find(HANDLE handle) {
  auto object = std::dynamic_pointer_cast<T>(findObject(handle));
  if (!object) SetLastError(ERROR_INVALID_HANDLE);
  return object;
}

/// Takes the handle away. For the calls that end objects; answers what was behind it, if there was anything.
std::shared_ptr<Object> withdraw(HANDLE handle);

}  // namespace platform
