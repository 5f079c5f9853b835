#include "outside/ins/Step.h"

#include <cstdlib>

namespace kiv {
namespace {

bool readNumber(const std::string& word, int& number) {
  char* end;
  number = static_cast<int>(strtol(word.c_str(), &end, word.starts_with("0x") ? 16 : 10));
  return *end == '\0';
}

template <size_t kSize>
bool readText(const std::string& word, char (&field)[kSize]) {
  if (word != "-") word.copy(field, kSize);
  return word.size() <= kSize;
}

}  // namespace

std::optional<Step> Step::read(int kind, const std::vector<std::string>& words) {
  Step step;
  int meant;
  if (words.size() < 2 || !readNumber(words[0], meant) || meant != kind || !readNumber(words[1], step.result))
    return std::nullopt;
  if (words.size() == 2) return step;
  if (kind == dialog::kPeerSetup) {
    step.share = words[2];
    for (size_t i = 3; i < words.size(); ++i) *step.share += ' ' + words[i];
    return step;
  }
  if (kind != dialog::kPinEntry || words.size() != 5) return std::nullopt;
  dialog::PinScreenRecord& record = step.record.emplace();
  bool fits = readText(words[2], record.pcName) && readText(words[3], record.pin) &&
              readNumber(words[4], record.codePage);
  return fits ? std::optional(step) : std::nullopt;
}

}  // namespace kiv
