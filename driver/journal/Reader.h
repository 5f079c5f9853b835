#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <stdexcept>
#include <vector>

#include "driver/journal/Journal.h"
#include "driver/settings/DriverDevMode.h"

namespace kiv::journal {

/// Finds the pages of a journal, which may come from anybody: nothing is read beyond its end, and what cannot be right
/// is refused. Journals can be long: no more than a page of one is in memory.
class Reader {
public:
  struct Damaged : std::runtime_error {
    using std::runtime_error::runtime_error;
  };

  /// Answers so many bytes of the journal from there; they are within its size. What it throws, the reader's calls
  /// throw, too.
  using Read = std::function<std::string(uint64_t offset, size_t size)>;

  /// Throws Damaged.
  Reader(uint64_t size, Read read);
  /// One in memory, which must stay as long as the reader.
  explicit Reader(std::string_view journal);

  /// The first of its values, or a further one; 0 for what is not there.
  DWORD option(Option option, size_t index = 0) const;
  bool hasOption(Option option) const { return findOption(option) != nullptr; }

  struct RecordView {
    DWORD type;
    std::string_view fields;
  };
  struct Page {
    uint64_t settings;          // where they stand
    uint64_t begin;             // of its head
    uint64_t end;               // of the room that it has
    std::vector<DWORD> values;  // that it has for itself
  };
  const std::vector<Page>& pages() const { return pages_; }
  /// Not yet checked, but for their size.
  DriverDevMode settings(const Page& page) const;

  struct Drawing {
    std::unique_ptr<const std::string> bytes;  // in which the records lie
    std::vector<RecordView> records;
  };
  /// All that is drawn on it, in the journal's order, with the state that it begins with.
  Drawing drawing(const Page& page) const;

private:
  struct Field {
    WORD size, offset;
  };
  struct Head {
    DWORD type, size;
  };

  static void check(bool isRight, const char* what);
  const std::vector<DWORD>* findOption(Option option) const;
  template <class Number>
  Number numberAt(uint64_t at) const;
  /// Of the record there, which lies in the journal.
  Head headAt(uint64_t at) const;
  std::string recordAt(uint64_t at) const;
  void readHeader();
  void readTable();
  void addPage(uint64_t offset, uint64_t end, std::span<const char> values);

  const uint64_t size_;
  const Read read_;
  std::vector<std::pair<DWORD, std::vector<DWORD>>> options_;
  std::vector<Field> fields_;
  std::vector<Page> pages_;
};

}  // namespace kiv::journal
