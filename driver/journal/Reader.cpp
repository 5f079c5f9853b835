/*
 * Opens a journal from its two ends: the constructor takes the options and the per-page fields
 * from the header at the front, then finds the table through the size in the last four bytes and
 * builds the page list from it. Later calls for settings or a drawing go back to the source with
 * the offsets kept there. The header has to come first, because the number of its fields decides
 * how long a table entry is. A check that fails throws Damaged.
 */
#include "driver/journal/Reader.h"

#include <algorithm>

namespace kiv::journal {
namespace {

constexpr size_t kHead = 2 * sizeof(DWORD);  // type and size
constexpr size_t kFirst = 4;                 // behind "QEMF"

// Takes a number off the front. Bytes that are missing count as 0, so the caller has to notice a
// short rest by itself.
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

template <class Number>
Number Reader::numberAt(uint64_t at) const {
  // Compared by subtraction, since at + sizeof(Number) could overflow for a huge `at`.
  check(at <= size_ && size_ - at >= sizeof(Number), "an end in its middle");
  Number number;
  std::memcpy(&number, read_(at, sizeof number).data(), sizeof number);
  return number;
}

Reader::Head Reader::headAt(uint64_t at) const {
  const Head head = numberAt<Head>(at);
  // A size of at least the head also keeps a walk from record to record moving forward.
  check(head.size >= kHead && head.size <= size_ - at, "a record of no possible size");
  return head;
}

std::string Reader::recordAt(uint64_t at) const {
  return read_(at, headAt(at).size);
}

Reader::Reader(std::string_view journal)
    : Reader(journal.size(),
             [journal](uint64_t offset, size_t size) { return std::string(journal.substr(offset, size)); }) {}

Reader::Reader(uint64_t size, Read read) : size_(size), read_(std::move(read)) {
  check(size >= kFirst && read_(0, kFirst) == "QEMF", "another beginning");
  // A program has ended its document without a page.
  if (const Head head = headAt(kFirst); head.type == kTable && head.size == size - kFirst) return;
  readHeader();
  readTable();
}

void Reader::readHeader() {
  constexpr size_t kHeaderHead = 64;
  const Head head = headAt(kFirst);
  check(head.type == kHeader && head.size >= kHeaderHead, "no header");
  const std::string header = recordAt(kFirst);
  // An option is its number, its size with these 8 bytes counted in, and its values. A rest of 8
  // bytes or fewer ends the loop unread.
  for (std::string_view rest = std::string_view(header).substr(kHeaderHead); rest.size() > kHead;) {
    const std::string_view whole = rest;
    const auto number = take<DWORD>(rest), size = take<DWORD>(rest);
    check(size > kHead && size <= whole.size(), "a damaged header");
    std::string_view fields = whole.substr(kHead, size - kHead);
    if (number == kPageValues) {
      const auto count = take<DWORD>(fields);
      check(count <= fields.size() / sizeof(Field), "a damaged header");
      // The fields come off the front, so what follows them becomes this option's values below.
      for (DWORD i = 0; i < count; ++i) fields_.push_back(take<Field>(fields));
    }
    options_.push_back({number, {}});
    while (!fields.empty()) options_.back().second.push_back(take<DWORD>(fields));
    rest = whole.substr(size);
  }
  // settings() copies four bytes to each of these offsets, so they have to end within the
  // structure.
  for (const Field& field : fields_)
    check(field.size == sizeof(DWORD) && field.offset <= sizeof(DriverDevMode) - sizeof(DWORD),
          "pages with values of their own for nothing");
}

void Reader::readTable() {
  constexpr size_t kTableHead = 12;
  check(size_ >= sizeof(DWORD), "no table");
  // The journal's last four bytes repeat the table's size, which leads back to its beginning.
  const uint64_t size = numberAt<DWORD>(size_ - sizeof(DWORD));
  check(size >= kTableHead + sizeof(DWORD) && size <= size_, "no table");
  const uint64_t at = size_ - size;
  const Head head = headAt(at);
  check(head.type == kTable && head.size == size, "no table");
  const std::string table = recordAt(at);
  std::string_view entries = std::string_view(table).substr(kHead);
  const size_t count = take<WORD>(entries), entrySize = take<WORD>(entries);
  // An entry is the page's offset and one DWORD for each field: with two fields it has 12 bytes,
  // so three pages make a table of 12 + 3*12 + 4 = 52.
  check(entrySize == sizeof(DWORD) * (1 + fields_.size()) &&
            size == kTableHead + count * entrySize + sizeof(DWORD),
        "another table than its header says");

  std::vector<uint64_t> offsets;
  for (size_t i = 0; i < count; ++i) {
    std::string_view entry = entries.substr(i * entrySize, entrySize);
    const uint64_t before = offsets.empty() ? 0 : offsets.back();
    // The table has the low 32 bits alone: after FFFFFF00 an entry of 100 first gives 100, which
    // is less, and so becomes 100000100.
    const uint64_t next = (before & ~uint64_t{0xFFFFFFFF}) + take<DWORD>(entry);
    offsets.push_back(next < before ? next + (uint64_t{1} << 32) : next);  // long journals go round
  }
  // The last page ends where the table begins.
  offsets.push_back(at);
  for (size_t i = 0; i < count; ++i)
    addPage(offsets[i], offsets[i + 1],
            std::string_view(entries).substr(i * entrySize + sizeof(DWORD), entrySize - sizeof(DWORD)));
}

void Reader::addPage(uint64_t offset, uint64_t end, std::span<const char> values) {
  check(offset < end && end <= size_, "pages without an order");
  Page page{pages_.empty() ? 0 : pages_.back().settings, offset, end, {}};
  // Settings stand before a page's head and hold for the following pages until others come. Of
  // several in a row the last counts.
  for (Head head; (head = headAt(page.begin)).type == kSettings; page.begin += head.size)
    page.settings = page.begin;
  check(headAt(page.begin).type == kPageHead && page.begin < end, "no page where one should be");
  // 0 means that no page so far has had any; no record can stand there, for the journal begins
  // with "QEMF".
  check(page.settings != 0 && headAt(page.settings).size == kHead + sizeof(DriverDevMode),
        "a page without settings");
  for (std::string_view rest(values.data(), values.size()); !rest.empty();)
    page.values.push_back(take<DWORD>(rest));
  pages_.push_back(std::move(page));
}

const std::vector<DWORD>* Reader::findOption(Option option) const {
  const auto found = std::ranges::find(options_, option, &std::pair<DWORD, std::vector<DWORD>>::first);
  return found == options_.end() ? nullptr : &found->second;
}

DWORD Reader::option(Option option, size_t index) const {
  const std::vector<DWORD>* values = findOption(option);
  return values && index < values->size() ? (*values)[index] : 0;
}

DriverDevMode Reader::settings(const Page& page) const {
  DriverDevMode settings;
  std::memcpy(&settings, read_(page.settings + kHead, sizeof settings).data(), sizeof settings);
  // The page's own values replace those of the settings record, which pages may share. There are
  // as many values as fields, because readTable has compared the entry size with them.
  for (size_t i = 0; i < fields_.size(); ++i)
    std::memcpy(reinterpret_cast<char*>(&settings) + fields_[i].offset, &page.values[i],
                sizeof page.values[i]);
  return settings;
}

Reader::Drawing Reader::drawing(const Page& page) const {
  const uint64_t begin = page.begin + headAt(page.begin).size;
  check(begin < page.end, "a page without an end");
  // The records are views into this string, so it lies on the heap and stays where it is when the
  // Drawing is moved.
  Drawing drawing{std::make_unique<const std::string>(read_(begin, page.end - begin)), {}};
  for (std::string_view rest = *drawing.bytes;;) {
    const std::string_view whole = rest;
    const auto type = take<DWORD>(rest), size = take<DWORD>(rest);
    // Behind the last byte take() gives 0, so a page without a kPageEnd record is refused here
    // instead of being walked on.
    check(size >= kHead && size <= whole.size(), "a record of no possible size");
    if (type == kPageEnd) return drawing;
    drawing.records.push_back({type, whole.substr(kHead, size - kHead)});
    rest = whole.substr(size);
  }
}

}  // namespace kiv::journal
