#pragma once
#include <string>
#include <string_view>

namespace rescomp {

/// The bytes of a resource, one after the other.
struct Bytes : std::string {
  template <class Number>
  void add(const Number& number) {
    append(reinterpret_cast<const char*>(&number), sizeof number);
  }
  /// With its zero.
  void addWide(std::u16string_view text) {
    append(reinterpret_cast<const char*>(text.data()), text.size() * sizeof text[0]);
    add(u'\0');
  }
  void align(size_t to) { resize((size() + to - 1) / to * to); }
};

}  // namespace rescomp
