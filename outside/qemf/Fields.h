#pragma once
#include <windows.h>

#include <algorithm>
#include <string_view>
#include <vector>

namespace kiv {

/// Takes a record's fields, one after the other. Those that it does not have are 0, and no list is longer than the
/// record.
class Fields {
public:
  explicit Fields(std::string_view fields) : all_(fields), rest_(fields) {}

  template <class Field>
  Field take() {
    Field field{};
    rest_.copy(reinterpret_cast<char*>(&field), sizeof field);
    skip(sizeof field);
    return field;
  }
  void skip(size_t size) { rest_.remove_prefix(std::min(rest_.size(), size)); }

  /// So many of them, at most.
  template <class Field>
  std::vector<Field> takeList(size_t count) {
    std::vector<Field> list(std::min(count, rest_.size() / sizeof(Field)));
    rest_.copy(reinterpret_cast<char*>(list.data()), list.size() * sizeof(Field));
    skip(list.size() * sizeof(Field));
    return list;
  }
  /// Bytes by their place, as records name it: counted from the record's head.
  std::string_view part(size_t offset, size_t size) const {
    constexpr size_t kHead = 2 * sizeof(DWORD);
    if (offset < kHead || offset - kHead > all_.size()) return {};
    return all_.substr(offset - kHead, size);
  }

private:
  std::string_view all_, rest_;
};

}  // namespace kiv
