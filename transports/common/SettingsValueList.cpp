#include "transports/common/SettingsValueList.h"

#include <algorithm>
#include <cstdlib>

#include "framework/settings/LocalizedSettings.h"
#include "protocols/properties/TagMap.h"

namespace kiv {

SettingsValueList::SettingsValueList(bool allows, Source source)
    : allows_(allows), source_(std::move(source)) {}

bool SettingsValueList::accepts(int number) const {
  return values_.empty() || (std::ranges::find(values_, number) != values_.end()) == allows_;
}

void SettingsValueList::addValue(int number) {
  if (std::ranges::find(values_, number) == values_.end()) values_.push_back(number);
}

void SettingsValueList::load() {
  if (source_.tag.empty() || source_.key.empty()) return;
  LocalizedSettings settings;
  std::vector<std::string> texts;
  if (std::string text; source_.valueName.empty())
    settings.getValueNames(source_.key, texts, kProductKey);
  else if (settings.getString(source_.key, source_.valueName, text, kProductKey))
    texts.push_back(text);
  for (const std::string& text : texts) addValues(text);
}

void SettingsValueList::addValues(const std::string& text) {
  const std::string opening = "<" + source_.tag + ">", closing = "</" + source_.tag + ">";
  size_t end;
  for (size_t start = 0; (start = text.find(opening, start)) != text.npos; start = end) {
    end = text.find(closing, start);
    if (end == text.npos) return;
    std::string value;
    if (getTagValue(std::string_view(text).substr(start, end + closing.size() - start), source_.tag, value))
      addValue(static_cast<int>(std::strtol(value.c_str(), nullptr, 10)));
  }
}

}  // namespace kiv
