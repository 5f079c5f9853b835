#pragma once
#include <map>
#include <string>
#include <string_view>

namespace kiv {

/// The tags of a text with their values. The text that it gives back is sorted by tag (plain byte order) and
/// holds each tag once, whatever was read.
class TagMap {
public:
  TagMap() = default;
  /// Of a tag that occurs twice the first value stays. The elements inside a nested element stand under their
  /// own tags; what lies deeper than 64 levels is left out.
  explicit TagMap(std::string_view text) { read(text, 1); }

  /// False, and `value` untouched, when there is no such tag.
  bool getValue(std::string_view tag, std::string& value) const;
  /// Changes an existing tag only.
  bool updateValue(std::string_view tag, std::string_view value);
  /// Adds a missing tag only.
  void setValue(std::string_view tag, std::string_view value);
  void replaceValue(std::string_view tag, std::string_view value);
  void removeValue(std::string_view tag);

  std::string toString() const;

private:
  void read(std::string_view text, int level);

  std::map<std::string, std::string, std::less<>> values_;
};

/// One value of a text: TagMap::getValue.
bool getTagValue(std::string_view text, std::string_view tag, std::string& value);

}  // namespace kiv
