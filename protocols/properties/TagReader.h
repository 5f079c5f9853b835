#pragma once
#include <optional>
#include <string_view>

namespace kiv {

/// Takes the elements of a tag text one by one:
///
///   text    = { characters without "<" | element }
///   element = "<" name [ " " attributes ] ">" value "</" name ">"
///           | "<" name [ " " attributes ] "/>"
///
/// Nothing is escaped. Reading ends at the first element that has no end; what came before stays good.
class TagReader {
public:
  struct Element {
    std::string_view name;
    std::string_view value;

    /// The value is a tag text itself.
    bool isNested() const { return value.find('<') != value.npos; }
  };

  /// The text must outlive the reader and its elements.
  explicit TagReader(std::string_view text) : rest_(text) {}

  std::optional<Element> next();

private:
  std::string_view rest_;
};

}  // namespace kiv
