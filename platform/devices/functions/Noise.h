#pragma once
#include <cstdint>
#include <deque>
#include <random>
#include <string>

namespace platform {

/// Makes up what faulty and hostile devices send: nonsense, and what is nearly right. The same in every run.
class Noise {
public:
  /// Something that has been sent in earnest: the next ones may look like it.
  void learn(const std::string& bytes);
  std::string next();

private:
  size_t below(size_t limit) { return chance_() % limit; }
  std::string nonsense(size_t size);

  std::mt19937 chance_;
  std::deque<std::string> known_;
};

}  // namespace platform
