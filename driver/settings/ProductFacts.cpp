#include "driver/settings/ProductFacts.h"

#include <winuser.h>

#include <cstring>
#include <string_view>

#include "framework/libraries/findData.h"

namespace kiv {
namespace {

std::string_view findFact(const OutsideLibrary& library, int id) {
  if (!library) return {};
  return findData(library.handle(), MAKEINTRESOURCEA(id)).value_or("");
}

SHORT takeWord(std::string_view& data) {
  SHORT word = 0;
  if (data.size() < sizeof word) return data = {}, word;
  std::memcpy(&word, data.data(), sizeof word);
  data.remove_prefix(sizeof word);
  return word;
}

}  // namespace

ProductFacts::ProductFacts(const std::string& folder, const std::string& prefix)
    : features_((folder + prefix + "PCFG.dll").c_str()),
      configuration_((folder + prefix + "cfg.dll").c_str()) {}

WORD ProductFacts::getValue(Feature id) const {
  std::string_view data = findFact(features_, id);
  return static_cast<WORD>(takeWord(data));
}

FeatureList ProductFacts::getList(Feature id) const {
  std::string_view data = findFact(features_, id);
  FeatureList list{};
  list.isPresent = takeWord(data);
  if (!list.isPresent) return list;
  list.preset = takeWord(data);
  const SHORT count = takeWord(data);
  while (list.count < std::min<int>(count, std::size(list.values)) && !data.empty())
    list.values[list.count++] = takeWord(data);
  return list;
}

std::string ProductFacts::getFeatureText(Feature id) const {
  char text[260] = "";
  if (features_) LoadStringA(features_.handle(), id, text, sizeof text);
  return text;
}

DWORD ProductFacts::getNumber(Item item, DWORD index) const {
  DWORD number = 0, size = sizeof number;
  return configuration_.ask(item, index, &number, size) == ERROR_CONFIG_SUCCESS ? number : 0;
}

std::string ProductFacts::getText(Item item) const {
  char text[260] = "";
  DWORD size = sizeof text - 1;
  return configuration_.ask(item, 0, text, size) == ERROR_CONFIG_SUCCESS ? text : "";
}

}  // namespace kiv
