#pragma once
#include <functional>

#include "driver/journal/Journal.h"

namespace kiv::journal {

/// Brings a journal to the spooler, in pieces worth a call. After the first failure nothing more is written: a journal
/// with a hole must not look like a whole one.
class Output {
public:
  /// Answers 0 when all was taken.
  using Write = std::function<DWORD(const char* bytes, DWORD size)>;

  explicit Output(Write write) : write_(std::move(write)) {}

  void add(std::string_view bytes);
  void add(Record& record) { add(record.bytes()); }
  void flush();

  /// From the journal's beginning. Large ones go round, and every reader knows.
  DWORD offset() const { return offset_; }
  DWORD error() const { return error_; }

private:
  static constexpr size_t kMost = 0x8000;

  void write(std::string_view bytes);

  Write write_;
  std::string waiting_;
  DWORD offset_ = 0, error_ = 0;
};

}  // namespace kiv::journal
