#pragma once
#include <string>

namespace kiv {

/// Lowers A to Z only, whatever the language of the computer.
inline std::string toLower(std::string text) {
  for (char& c : text)
    if (c >= 'A' && c <= 'Z') c += 'a' - 'A';
  return text;
}

}  // namespace kiv
