/*
 * Hands out the prepared answers through one shared Diary, which looks at the answer file anew for
 * each request and counts the used lines by name.
 */
#include "outside/scw/Diary.h"

namespace kiv {

Diary& diary() {
  static Diary diary;
  return diary;
}

std::optional<std::vector<std::string>> Diary::takeAnswer(const std::string& name) {
  const std::string text = answers_.readTrusted().value_or("");
  // Lines added at the end keep the counts; any other change starts them afresh.
  if (!text.starts_with(seen_)) used_.clear();
  seen_ = text;

  std::vector<std::vector<std::string>> answers;
  for (const std::string& line : splitLines(text)) {
    std::vector<std::string> words = splitWords(line);
    if (words.size() > 1 && words[0] == name) answers.emplace_back(words.begin() + 1, words.end());
  }
  size_t& used = used_[name];
  const bool isLeft = used < answers.size();
  if (!isLeft && (answers.empty() || name != "status")) return {};
  std::vector<std::string> answer = isLeft ? answers[used++] : answers.back();
  if (answer[0] == "-") return {};
  return answer;
}

}  // namespace kiv
