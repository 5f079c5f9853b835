#pragma once
#include <cstring>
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

  BOOL deliver(LPBYTE buffer, DWORD size, LPDWORD needed, LPDWORD count = nullptr) {
    *needed = static_cast<DWORD>(records_.size() * sizeof(Record) + size_);
    if (count) *count = 0;
    if (size < *needed || (*needed && !buffer)) return fail(ERROR_INSUFFICIENT_BUFFER);
    auto* place = reinterpret_cast<Character*>(buffer + records_.size() * sizeof(Record));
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
  std::vector<Record> records_;
  std::vector<Text> texts_;
  size_t size_ = 0;
};

}  // namespace platform
