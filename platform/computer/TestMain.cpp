// The main of every test program. Each test runs in a process of its own, on a fresh computer that is removed after it,
// however it ends: nothing that one leaves behind is there for the next.
//
// A test whose suite is named ..On98, ..OnNt4 or ..On2000 finds that system. One named ..OnLan finds a network with
// real broadcasts, see Lan.h; where the machine does not allow that, its tests are skipped. Of a suite with parameters,
// an instantiation can have such a name: OnLan/Story.

#include <fnmatch.h>
#include <gtest/gtest.h>

#include <fstream>
#include <iostream>
#include <sstream>
#include <string>
#include <vector>

#include "platform/computer/Computer.h"
#include "platform/computer/Lan.h"
#include "platform/computer/SecondProcess.h"
#include "platform/computer/TestProgram.h"

namespace {

using platform::Computer;
using platform::SecondProcess;
using platform::TestProgram;

struct System {
  const char* suffix;
  const char* version;
  const char* servicePack;
  bool isOnLan = false;
};
constexpr System kSystems[] = {{"On98", "98", "0"},
                               {"OnNt4", "4.0", "6"},
                               {"On2000", "5.0", "0"},
                               {"OnLan", "5.1", "2", true},
                               {"", "5.1", "2"}};

const System& systemOf(const std::string& suite) {
  const System* found = kSystems;
  while (!suite.ends_with(found->suffix) && !suite.starts_with(std::string(found->suffix) + '/')) ++found;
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

// What programs without a console had to say. A fault that a sanitizer found in one of them fails the tests.
bool isQuiet(const Computer& computer) {
  std::stringstream errors;
  errors << std::ifstream(computer.root() / "run/errors.log").rdbuf();
  if (!errors.str().empty()) std::cerr << "Programs without a console wrote:\n" << errors.str();
  return errors.str().find("Sanitizer") == std::string::npos;
}

constexpr char kOnLan[] = "TEST_ON_LAN";

// A test in a process of its own.
bool passes(const std::string& test, const System& system, const std::vector<std::string>& words,
            SecondProcess& second) {
  Computer computer;
  computer.set("version", system.version);
  computer.set("servicepack", system.servicePack);
  std::vector<std::string> variables = {"GTEST_FILTER=" + test};
  // A person who wants to watch says so.
  if (!std::getenv("WINSCREEN")) variables.push_back("WINSCREEN=none");
  if (system.isOnLan) {
    computer.set("interface", platform::kLanInterface);
    variables.push_back(std::string(kOnLan) + "=1");
  }
  const uint32_t code = second.run(computer, words, variables);
  return isQuiet(computer) && code == 0;
}

}  // namespace

int main(int count, char** arguments) {
  // Before anything may start a thread. What the tests start is there already.
  if (std::getenv(kOnLan) && unsetenv(kOnLan) == 0 && !platform::enterLan()) {
    puts("[  SKIPPED ] the machine does not let users have networks of their own");
    return 0;
  }
  std::vector<std::string> words(arguments, arguments + count);
  if (auto program = TestProgram::find(words[0])) {
    setvbuf(stdout, nullptr, _IONBF, 0);
    return static_cast<int>(program(words));
  }
  testing::InitGoogleTest(&count, arguments);
  if (SecondProcess::isThis() || testing::GTEST_FLAG(list_tests)) return RUN_ALL_TESTS();
  SecondProcess second;

  // InitGoogleTest has read the filter.
  const std::string chosen = testing::GTEST_FLAG(filter);
  std::erase_if(words, [](auto& word) { return word.starts_with("--gtest_filter"); });
  std::string failed;
  auto& tests = *testing::UnitTest::GetInstance();
  for (int s = 0; s < tests.total_test_suite_count(); ++s) {
    auto& suite = *tests.GetTestSuite(s);
    for (int t = 0; t < suite.total_test_count() && !second.isStopped(); ++t) {
      const std::string test = std::string(suite.name()) + "." + suite.GetTestInfo(t)->name();
      if (isChosen(chosen, test) && !passes(test, systemOf(suite.name()), words, second))
        failed += "  " + test + "\n";
    }
  }
  if (!failed.empty() && !second.isStopped()) std::cerr << "failed:\n" << failed;
  return failed.empty() ? 0 : 1;
}
