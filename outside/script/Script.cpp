#include "outside/script/Script.h"

namespace kiv {

std::vector<std::string> Script::peek() const {
  size_t position = position_;
  return find(position);
}

std::vector<std::string> Script::take() {
  return find(position_);
}

std::vector<std::string> Script::wait() {
  std::vector<std::string> words;
  while ((words = take()).empty() && exists()) Sleep(kPause);
  return words;
}

std::vector<std::string> Script::find(size_t& position) const {
  const std::string text = file_.readTrusted().value_or("");
  std::vector<std::string> words;
  for (size_t end; words.empty() && (end = text.find('\n', position)) != text.npos; position = end + 1)
    words = splitWords(text.substr(position, end - position));
  return words;
}

}  // namespace kiv
