#pragma once
// The kernel's locks on files. They end with the process that holds them, however it ends: so what lies in run/
// counts only as long as somebody holds a lock on it.

#include <fcntl.h>

#include <string>
#include <string_view>

#include "platform/base/Descriptor.h"

namespace platform {

/// Locks bytes of an open file for reading (F_RDLCK) or writing (F_WRLCK), or gives them back (F_UNLCK). The
/// lock belongs to the open file, so a child that inherits it holds the lock too. False when somebody else has
/// the byte; with F_OFD_SETLKW it waits instead.
bool lockBytes(int file, short type, off_t first = 0, off_t count = 1, int command = F_OFD_SETLK);

/// Whether another open file has that byte locked in any way. When in doubt it has.
bool isLockedElsewhere(int file, off_t byte = 0);
/// Whether any byte is locked for writing, which takes the right to write. When in doubt none is.
bool hasWriterElsewhere(int file);

/// run/locks/NAME~USER: what the processes of one user have in common for a lock that strangers can take, and keep.
/// When one of them has waited for that one in vain, the others only try for a minute.
class OwnLock {
public:
  explicit OwnLock(std::string name);

  /// Keeps out the user's other processes.
  void take();
  bool isPause() const;
  void beginPause();

private:
  Descriptor file_;  // none when a stranger has taken the name; an administrator takes it back
};

/// Held by the one process of the computer that is just changing what lies in a folder of run/.
class FolderLock {
public:
  /// "obj/"; the folder is made when missing. Waits for others, who hold it only for moments. But any account can take
  /// the lock and keep it: so the processes of this one wait 2 s, once a minute, and then go on without. Among
  /// themselves they have a lock that no stranger can take.
  explicit FolderLock(std::string_view folder);

private:
  OwnLock own_;
  Descriptor folder_;
};

}  // namespace platform
