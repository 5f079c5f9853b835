#include "protocols/xml/ParserSimple.h"

namespace kiv {

ParserSimple::ParserSimple(const std::string& text) {
  // XML wants one element around all; it collects what stands outside of the settings.
  const std::string around = "zzz_Dummy_zzz";
  parse("<" + around + ">" + text + "</" + around + ">");
  values_.erase(around);
}

bool ParserSimple::lookup(const std::string& name, std::string& value) const {
  auto found = values_.find(name);
  if (found == values_.end()) return false;
  value = found->second;
  return true;
}

}  // namespace kiv
