/*
 * Cuts a text into its top-level elements, one a call, and leaves the inside of each to the
 * caller.
 */
#include "protocols/properties/TagReader.h"

#include <string>

namespace kiv {

std::optional<TagReader::Element> TagReader::next() {
  size_t open = rest_.find('<');
  size_t close = rest_.find('>', open);
  // Covers a missing "<" too, since a search from npos finds nothing.
  if (close == rest_.npos) return std::nullopt;
  std::string_view tag = rest_.substr(open + 1, close - open - 1);
  rest_.remove_prefix(close + 1);

  bool isEmpty = tag.ends_with('/');
  if (isEmpty) tag.remove_suffix(1);
  std::string_view name = tag.substr(0, tag.find(' '));
  if (isEmpty) return Element{name, {}};

  std::string closing = "</" + std::string(name) + ">";
  size_t end = rest_.find(closing);
  if (end == rest_.npos) {
    // Clears the rest so that further calls also end.
    rest_ = {};
    return std::nullopt;
  }
  Element element{name, rest_.substr(0, end)};
  rest_.remove_prefix(end + closing.size());
  return element;
}

}  // namespace kiv
