#include "platform/programs/spoolsv/RecordFile.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <utility>

#include "platform/base/Descriptor.h"
#include "platform/sockets/Message.h"

namespace platform {
namespace {

constexpr mode_t kOwnersOnly = 0600;
constexpr uint64_t kLongest = 65536;

}  // namespace

RecordFile::RecordFile(std::string path) : path_(std::move(path)) {
  std::ifstream file(path_, std::ios::binary);
  const std::string bytes(std::istreambuf_iterator<char>(file), {});
  MessageReader records(bytes);
  while (records.number() == 0) {
    const std::string_view record = records.bytes();
    if (record.empty() || records.number() != record.size()) return;  // the rest was never written whole
    last_ = record;
    end_ = static_cast<uint64_t>(record.data() + record.size() - bytes.data()) + sizeof(uint32_t);
  }
  if (end_ > 0) return;
  last_ = bytes;
  end_ = kLongest;  // nothing can stand behind it
}

// A file that has become too long begins anew. That one has to be on the disk before it gets the name.
bool RecordFile::write(const std::string& record) {
  if (record == last_) return true;
  const bool isNew = end_ >= kLongest;
  const std::string path = isNew ? std::filesystem::path(path_).replace_extension("new").string() : path_;
  const std::string bytes = Message(uint32_t{0}, record, static_cast<uint32_t>(record.size())).bytes();
  const auto place = static_cast<off_t>(isNew ? 0 : end_), size = static_cast<off_t>(bytes.size());
  const Descriptor file(open(path.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, kOwnersOnly));
  if (!file) return false;
  // Something may be there that was not written whole.
  if (lseek(file, 0, SEEK_END) != place && ftruncate(file, place) != 0) return false;
  errno = ENOSPC;  // a short write does not say why
  if (pwrite(file, bytes.data(), bytes.size(), place) != size) return false;
  if (isNew && (fdatasync(file) != 0 || rename(path.c_str(), path_.c_str()) != 0)) return false;
  end_ = static_cast<uint64_t>(place + size);
  last_ = record;
  return true;
}

}  // namespace platform
