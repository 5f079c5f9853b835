/*
 * Turns a tag text into a sorted map and back. Reading goes through a TagReader for each level of
 * nesting, and all levels fill the same map.
 */
#include "protocols/properties/TagMap.h"

#include "protocols/properties/TagReader.h"

namespace kiv {

void TagMap::read(std::string_view text, int level) {
  // Texts come from clients and devices: without an end to the levels a crafted one overflows the stack.
  constexpr int kDeepest = 64;
  TagReader reader(text);
  while (auto element = reader.next()) {
    if (!element->isNested()) {
      // A value without a name is skipped. Since setValue does not overwrite, the first of two
      // equal tags wins.
      if (!element->name.empty()) setValue(element->name, element->value);
    } else if (level < kDeepest) {
      // The nested element's own name is dropped: "<N><B>2</B></N>" leaves only B.
      read(element->value, level + 1);
    }
  }
}

bool TagMap::getValue(std::string_view tag, std::string& value) const {
  auto found = values_.find(tag);
  if (found == values_.end()) return false;
  value = found->second;
  return true;
}

bool TagMap::updateValue(std::string_view tag, std::string_view value) {
  auto found = values_.find(tag);
  if (found == values_.end()) return false;
  found->second = value;
  return true;
}

void TagMap::setValue(std::string_view tag, std::string_view value) {
  // emplace does nothing when the tag is already there.
  values_.emplace(tag, value);
}

void TagMap::replaceValue(std::string_view tag, std::string_view value) {
  if (!updateValue(tag, value)) setValue(tag, value);
}

void TagMap::removeValue(std::string_view tag) {
  auto found = values_.find(tag);
  if (found != values_.end()) values_.erase(found);
}

std::string TagMap::toString() const {
  std::string text;
  for (const auto& [tag, value] : values_) text += "<" + tag + ">" + value + "</" + tag + ">";
  return text;
}

bool getTagValue(std::string_view text, std::string_view tag, std::string& value) {
  // Parses the whole text for each call; for many values one TagMap is cheaper.
  return TagMap(text).getValue(tag, value);
}

}  // namespace kiv
