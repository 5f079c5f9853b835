#pragma once
#include <sys/types.h>

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "platform/base/Descriptor.h"

namespace platform {

/// SQLite finds the newest state of a page in the log (NAME-wal) through an index (NAME-shm) that all connections
/// share. As a rule they map it. But whoever may write that file may also cut it off: a signal would then end every
/// program at its next look, and over a page of zeros two writers could pass each other. So here each connection has a
/// copy, which follows the file whenever a lock is taken or given back.
///
///   byte   0   the head: how many frames of the log count, and more
///         48   the head again; while the two differ, somebody is just changing them
///         96   marks: how far the log is in the database already, and how far each reader looks
///        120   the locks, one byte each; 128 is held by all who use the index
///        136   the page of each frame: 4062 numbers, in further parts 4096
///      16384   8192 places in which a page is looked for; each names a frame
///      32768   the next part
///
/// The heads, and what stands behind the marks, change only under the lock "write". A file that has lost something
/// gives itself away by its zeros. Then the copy gets heads of zeros, and SQLite makes the index anew from the log.
class LogIndex {
public:
  /// With the database's name and mode.
  LogIndex(const std::string& database, mode_t mode)
      : log_(database + "-wal"), path_(database + "-shm"), mode_(mode) {}
  ~LogIndex() { close(); }

  // What SQLite asks for; they answer its codes.

  int map(size_t part, volatile void** found);
  int lock(int first, int count, short type);
  int unlock(int first, int count);
  /// Tells the others what has changed here, and takes over what they have changed.
  void exchange();
  void close();
  void remove();

private:
  struct Head {
    uint32_t various[3];
    uint16_t flags;
    uint16_t pageSize;
    uint32_t frames;
    uint32_t others[7];

    bool operator==(const Head&) const = default;
  };
  struct Start {
    Head heads[2];
    uint32_t marks[10];  // the locks are among them, but have no value

    bool hasHeadsOf(const Start& other) const {
      return heads[0] == other.heads[0] && heads[1] == other.heads[1];
    }
  };
  static constexpr size_t kPartSize = 32768;
  using Part = std::unique_ptr<uint32_t[]>;

  int open();
  Start start() const;
  void tell();
  void listen();
  bool load(size_t part, uint32_t frames);
  void write(const void* bytes, size_t size, size_t place);
  bool isLogCutOff() const;

  const std::string log_, path_;
  const mode_t mode_;
  Descriptor file_;
  std::vector<Part> parts_;
  Start known_{};  // of the file
  bool isWriter_ = false;
};

}  // namespace platform
