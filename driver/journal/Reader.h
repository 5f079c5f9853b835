#pragma once
#include <cstdint>
#include <span>
#include <stdexcept>
#include <vector>

#include "driver/journal/Journal.h"
#include "driver/settings/DriverDevMode.h"

namespace kiv::journal {

/// Finds the pages of a journal, which may come from anybody: nothing is read beyond its end, and what cannot be right is
/// refused. The journal must stay as long as the reader.
class Reader {
public:
  struct Damaged : std::runtime_error {
    using std::runtime_error::runtime_error;
  };

  /// Throws Damaged.
  explicit Reader(std::string_view journal);

  /// What holds for the whole document, by its number in the header: 5 copies, 9 two-sided, 10 collated, 15 last page first, 16
  /// with an instruction.
  DWORD option(DWORD number) const;

  struct RecordView {
    DWORD type;
    std::string_view fields;
  };
  struct Page {
    size_t settings;            // where they stand
    size_t begin;               // of its head
    std::vector<DWORD> values;  // that it has for itself
  };
  const std::vector<Page>& pages() const { return pages_; }
  /// Not yet checked, but for their size.
  DriverDevMode settings(const Page& page) const;
  /// All that is drawn on it, in the journal's order, with the state that it begins with.
  std::vector<RecordView> drawing(const Page& page) const;

private:
  struct Field {
    WORD size, offset;
  };

  static void check(bool isRight, const char* what);
  DWORD numberAt(size_t at) const;
  /// With its head; it lies in the journal.
  std::string_view recordAt(size_t at) const;
  void readHeader();
  void readTable();
  void readPage(uint64_t offset, std::span<const char> values);

  std::string_view journal_;
  std::vector<std::pair<DWORD, DWORD>> options_;
  std::vector<Field> fields_;
  std::vector<Page> pages_;
};

}  // namespace kiv::journal
