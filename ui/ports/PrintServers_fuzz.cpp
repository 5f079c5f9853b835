// The first byte says in what pieces the file is read; its records do not depend on that.

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <cstring>
#include <vector>

#include "ui/ports/RecordReader.h"

namespace {

// The lambda hands out the least of what is left, what the reader's block takes and one piece, so
// it answers 0 once the bytes are used up.
std::vector<std::string> readRecords(const uint8_t* bytes, size_t size, size_t piece) {
  std::vector<std::string> records;
  auto read = [&](char* block, size_t room) {
    const size_t count = std::min({size, room, piece});
    std::memcpy(block, bytes, count);
    bytes += count;
    size -= count;
    return count;
  };
  kiv::RecordReader reader;
  for (std::string record; reader.next(record, read);) records.push_back(record);
  return records;
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  if (size == 0) return 0;
  // A piece is 1 to 256 bytes, never 0, which the reader would take for the end.
  const auto records = readRecords(bytes + 1, size - 1, bytes[0] + 1);
  // Here the piece is larger than the rest, so only the reader's block limits it.
  if (records != readRecords(bytes + 1, size - 1, size)) abort();
  for (const std::string& record : records)
    if (record.empty() || record.size() > kiv::RecordReader::kLongest) abort();
  return 0;
}
