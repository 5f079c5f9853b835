#pragma once
// Measures what the system does against the least that this machine allows for the same work. Both are timed
// in turn in the same run, so the ratio holds on a busy or a slow machine too.
//
//   static Bench registryRead("registry/read", "open a key, read three values",
//                             [] { ... }, "look them up in a map", [] { ... });
//
// A measurement stands beside the code it measures, as <Name>_bench.cpp.

#include <functional>
#include <string>
#include <vector>

struct Bench {
  std::string name;
  std::string what;
  std::function<void()> ours;
  std::string bareWhat;
  std::function<void()> bare;
  /// Runs before both, on the fresh computer that the measurements get.
  std::function<void()> prepare;
  /// Runs after both: what was started ends here.
  std::function<void()> cleanUp;

  Bench(std::string name, std::string what, std::function<void()> ours, std::string bareWhat,
        std::function<void()> bare, std::function<void()> prepare = {}, std::function<void()> cleanUp = {});
  static std::vector<Bench*>& all();
};
