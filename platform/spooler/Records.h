#pragma once
#include <cstring>
#include <functional>
#include <string>
#include <vector>

#include "platform/base/LastError.h"
#include "platform/include/winbase.h"

namespace platform {

/// Lays records out in a caller's buffer, with their texts behind them: first all is named, then it is delivered or
/// the size needed is told.
template <class Record, class Character = char>
class Records {
public:
  using String = std::basic_string<Character>;

  Record& add() { return records_.emplace_back(); }
  /// A text of the last record.
  void text(Character* Record::*place, const String& value) {
    texts_.push_back({records_.size() - 1, place, value});
    size_ += (value.size() + 1) * sizeof(Character);
  }
  /// Something else that the last record names; it comes before all texts, on an address that fits every type.
  template <class Part>
  void part(Part* Record::*place, const std::string& bytes) {
    parts_.push_back({[place](Record& record, BYTE* at) { record.*place = reinterpret_cast<Part*>(at); },
                      records_.size() - 1, bytes});
    size_ += aligned(bytes.size());
  }

  BOOL deliver(LPBYTE buffer, DWORD size, LPDWORD needed, LPDWORD count = nullptr) {
    *needed = static_cast<DWORD>(records_.size() * sizeof(Record) + size_);
    if (count) *count = 0;
    if (size < *needed || (*needed && !buffer)) return fail(ERROR_INSUFFICIENT_BUFFER);
    BYTE* behind = buffer + records_.size() * sizeof(Record);
    for (auto& part : parts_) {
      part.name(records_[part.record], behind);
      std::memcpy(behind, part.bytes.data(), part.bytes.size());
      behind += aligned(part.bytes.size());
    }
    auto* place = reinterpret_cast<Character*>(behind);
    for (auto& text : texts_) {
      records_[text.record].*text.place = place;
      std::memcpy(place, text.value.c_str(), (text.value.size() + 1) * sizeof(Character));
      place += text.value.size() + 1;
    }
    if (!records_.empty()) std::memcpy(buffer, records_.data(), records_.size() * sizeof(Record));
    if (count) *count = static_cast<DWORD>(records_.size());
    return TRUE;
  }

private:
  struct Text {
    size_t record;
    Character* Record::*place;
    String value;
  };
  struct Part {
    std::function<void(Record&, BYTE*)> name;
    size_t record;
    std::string bytes;
  };
  static constexpr size_t aligned(size_t size) { return (size + 7) / 8 * 8; }

  std::vector<Record> records_;
  std::vector<Text> texts_;
  std::vector<Part> parts_;
  size_t size_ = 0;
};

}  // namespace platform
