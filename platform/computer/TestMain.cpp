// The main of every test program. The tests run in a second process, on a fresh computer that is removed
// after them, however they end.
//
// A test whose suite is named ..On98, ..OnNt4 or ..On2000 finds that system: the version is read when a
// process starts, so these tests get a process of their own.

#include <fnmatch.h>
#include <gtest/gtest.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <string>
#include <vector>

#include "platform/laws/ClockControl.h"

namespace {

struct System {
  const char* suffix;
  const char* settings;
};
constexpr System kSystems[] = {
    {"On98", "version=98"}, {"OnNt4", "version=4.0;servicepack=6"}, {"On2000", "version=5.0"}, {"", ""}};

const System& systemOf(const std::string& suite) {
  const System* found = kSystems;
  while (!suite.ends_with(found->suffix)) ++found;
  return *found;
}

// Google Test's own rule for its filter, "this:that-but:not", which it keeps to itself.
bool isChosen(const std::string& filter, const std::string& test) {
  auto inList = [&](std::string list) {
    for (size_t end; !list.empty(); list.erase(0, end == list.npos ? end : end + 1)) {
      end = list.find(':');
      if (fnmatch(list.substr(0, end).c_str(), test.c_str(), 0) == 0) return true;
    }
    return false;
  };
  auto dash = filter.find('-');
  std::string wanted = filter.substr(0, dash);
  return (wanted.empty() || inList(wanted)) && (dash == filter.npos || !inList(filter.substr(dash + 1)));
}

std::string temporaryFolder() {
  std::string name = (std::filesystem::temp_directory_path() / "computer-XXXXXX").string();
  if (!mkdtemp(name.data())) throw std::filesystem::filesystem_error("no temporary folder", {});
  return name;
}

// The tests of one system in a process of their own.
int runOn(const System& system, const std::string& filter, char** arguments) {
  std::string root = temporaryFolder();
  platform::setClockSpeed(root, 1);  // so that the tests can set the clock later
  setenv("WINROOT", root.c_str(), 1);
  setenv("WINCONF", system.settings, 1);
  setenv("GTEST_FILTER", filter.c_str(), 1);
  pid_t child;
  int status = 1;
  if (posix_spawn(&child, "/proc/self/exe", nullptr, nullptr, arguments, environ) == 0)
    while (waitpid(child, &status, 0) < 0 && errno == EINTR) continue;
  std::error_code ignored;
  std::filesystem::remove_all(root, ignored);
  if (WIFSIGNALED(status)) fprintf(stderr, "the tests ended by signal %d\n", WTERMSIG(status));
  return status == 0 ? 0 : 1;
}

}  // namespace

int main(int count, char** arguments) {
  bool alone = std::getenv("WINROOT") != nullptr;
  std::vector<char*> passedOn(arguments, arguments + count + 1);
  testing::InitGoogleTest(&count, arguments);
  if (alone || testing::GTEST_FLAG(list_tests)) return RUN_ALL_TESTS();

  // InitGoogleTest has read the filter; each process gets the chosen tests of its system by name.
  std::string chosen = testing::GTEST_FLAG(filter);
  std::erase_if(passedOn, [](char* a) { return a && std::string_view(a).starts_with("--gtest_filter"); });
  int result = 0;
  auto& tests = *testing::UnitTest::GetInstance();
  for (const System& system : kSystems) {
    std::string filter;
    for (int s = 0; s < tests.total_test_suite_count(); ++s) {
      auto& suite = *tests.GetTestSuite(s);
      if (&systemOf(suite.name()) != &system) continue;
      for (int t = 0; t < suite.total_test_count(); ++t) {
        std::string name = std::string(suite.name()) + "." + suite.GetTestInfo(t)->name();
        if (isChosen(chosen, name)) filter += name + ":";
      }
    }
    if (!filter.empty()) result |= runOn(system, filter, passedOn.data());
  }
  return result;
}
