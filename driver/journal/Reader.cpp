#include "driver/journal/Reader.h"

#include <algorithm>

namespace kiv::journal {
namespace {

constexpr size_t kHead = 2 * sizeof(DWORD);  // type and size
constexpr size_t kFirst = 4;                 // behind "QEMF"

template <class Number>
Number take(std::string_view& bytes) {
  Number number{};
  std::memcpy(&number, bytes.data(), std::min(bytes.size(), sizeof number));
  bytes.remove_prefix(std::min(bytes.size(), sizeof number));
  return number;
}

}  // namespace

void Reader::check(bool isRight, const char* what) {
  if (!isRight) throw Damaged(std::string("the journal has ") + what);
}

DWORD Reader::numberAt(size_t at) const {
  check(at <= journal_.size() && journal_.size() - at >= sizeof(DWORD), "an end in its middle");
  DWORD number;
  std::memcpy(&number, &journal_[at], sizeof number);
  return number;
}

std::string_view Reader::recordAt(size_t at) const {
  numberAt(at);
  const DWORD size = numberAt(at + sizeof(DWORD));
  check(size >= kHead && size <= journal_.size() - at, "a record of no possible size");
  return journal_.substr(at, size);
}

Reader::Reader(std::string_view journal) : journal_(journal) {
  check(journal.starts_with("QEMF"), "another beginning");
  readHeader();
  readTable();
}

void Reader::readHeader() {
  constexpr DWORD kPageFields = 14;
  constexpr size_t kHeaderHead = 64;
  std::string_view header = recordAt(kFirst);
  check(numberAt(kFirst) == kHeader && header.size() >= kHeaderHead, "no header");
  for (std::string_view rest = header.substr(kHeaderHead); rest.size() > kHead;) {
    const std::string_view whole = rest;
    const auto number = take<DWORD>(rest), size = take<DWORD>(rest);
    check(size > kHead && size <= whole.size(), "a damaged header");
    std::string_view fields = whole.substr(kHead, size - kHead);
    options_.push_back({number, take<DWORD>(fields)});
    if (number == kPageFields) {
      check(options_.back().second <= fields.size() / sizeof(Field), "a damaged header");
      for (DWORD i = 0; i < options_.back().second; ++i) fields_.push_back(take<Field>(fields));
    }
    rest = whole.substr(size);
  }
  for (const Field& field : fields_)
    check(field.size == sizeof(DWORD) && field.offset <= sizeof(DriverDevMode) - sizeof(DWORD),
          "pages with values of their own for nothing");
}

void Reader::readTable() {
  constexpr size_t kTableHead = 12;
  check(journal_.size() >= sizeof(DWORD), "no table");
  const size_t size = numberAt(journal_.size() - sizeof(DWORD));
  check(size >= kTableHead + sizeof(DWORD) && size <= journal_.size(), "no table");
  const size_t at = journal_.size() - size;
  check(numberAt(at) == kTable && recordAt(at).size() == size, "no table");
  const DWORD counts = numberAt(at + kHead);
  const size_t pages = counts & 0xFFFF, entrySize = counts >> 16;
  check(entrySize == sizeof(DWORD) * (1 + fields_.size()) &&
            size == kTableHead + pages * entrySize + sizeof(DWORD),
        "another table than its header says");
  uint64_t offset = 0;
  for (std::string_view entries = journal_.substr(at + kTableHead, pages * entrySize); !entries.empty();
       entries.remove_prefix(entrySize)) {
    std::string_view entry = entries.substr(0, entrySize);
    const uint64_t round = offset & ~uint64_t{0xFFFFFFFF};
    const uint64_t next = round + take<DWORD>(entry);
    offset = next < offset ? next + (uint64_t{1} << 32) : next;  // long journals go round
    readPage(offset, entry);
  }
}

void Reader::readPage(uint64_t offset, std::span<const char> values) {
  check(offset < journal_.size(), "a page behind its end");
  Page page{pages_.empty() ? 0 : pages_.back().settings, offset, {}};
  while (numberAt(page.begin) == kSettings) {
    page.settings = page.begin;
    page.begin += recordAt(page.begin).size();
  }
  check(numberAt(page.begin) == kPageHead, "no page where one should be");
  check(page.settings != 0 && recordAt(page.settings).size() == kHead + sizeof(DriverDevMode),
        "a page without settings");
  for (std::string_view rest(values.data(), values.size()); !rest.empty();)
    page.values.push_back(take<DWORD>(rest));
  pages_.push_back(page);
}

DWORD Reader::option(DWORD number) const {
  const auto found = std::ranges::find(options_, number, &std::pair<DWORD, DWORD>::first);
  return found == options_.end() ? 0 : found->second;
}

DriverDevMode Reader::settings(const Page& page) const {
  DriverDevMode settings;
  std::memcpy(&settings, &journal_[page.settings + kHead], sizeof settings);
  for (size_t i = 0; i < fields_.size(); ++i)
    std::memcpy(reinterpret_cast<char*>(&settings) + fields_[i].offset, &page.values[i],
                sizeof page.values[i]);
  return settings;
}

std::vector<Reader::RecordView> Reader::drawing(const Page& page) const {
  std::vector<RecordView> records;
  for (size_t at = page.begin + recordAt(page.begin).size(); numberAt(at) != kPageEnd;) {
    const std::string_view record = recordAt(at);
    records.push_back({numberAt(at), record.substr(kHead)});
    at += record.size();
  }
  return records;
}

}  // namespace kiv::journal
