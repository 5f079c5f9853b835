#include "tools/common/CommandLine.h"

namespace kiv {

std::string CommandLine::getArgument(std::string_view option) const {
  const size_t at = text_.find(option);
  if (at == text_.npos) return "";
  const size_t begin = at + option.size() + (option.ends_with(' ') ? 0 : 1);
  return begin < text_.size() ? text_.substr(begin, text_.find(' ', begin) - begin) : "";
}

}  // namespace kiv
