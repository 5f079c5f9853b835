#pragma once
#include <string>

namespace kiv {

namespace detail {
template <class Text>
Text lower(Text text) {
  for (auto& c : text)
    if (c >= 'A' && c <= 'Z') c += 'a' - 'A';
  return text;
}
}  // namespace detail

/// Lowers A to Z only, whatever the language of the computer.
inline std::string toLower(std::string text) {
  return detail::lower(std::move(text));
}
inline std::u16string toLower(std::u16string text) {
  return detail::lower(std::move(text));
}

}  // namespace kiv
