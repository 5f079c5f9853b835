/*
 * Compares taking and releasing a named mutex that nobody else contends for with locking and
 * unlocking a byte of a nameless temporary file. The last function prepares both.
 */
#include <fcntl.h>
#include <unistd.h>
#include <windows.h>

#include "measure/Bench.h"

static HANDLE mutex;
static int file;

static void lockFile(short kind) {
  // For locks that belong to the open file, l_pid must be 0, or the kernel refuses the call.
  struct flock whole = {.l_type = kind, .l_whence = SEEK_SET, .l_start = 0, .l_len = 1, .l_pid = 0};
  fcntl(file, F_OFD_SETLK, &whole);
}

static Bench named(
    "sync/named mutex", "take and release a mutex of all processes",
    [] {
      WaitForSingleObject(mutex, INFINITE);
      ReleaseMutex(mutex);
    },
    "lock and unlock a file",
    [] {
      lockFile(F_WRLCK);
      lockFile(F_UNLCK);
    },
    [] {
      mutex = CreateMutexA(nullptr, FALSE, "QNLOG_vr__.log");
      file = open("/tmp", O_TMPFILE | O_RDWR | O_CLOEXEC, 0600);
    });
