#pragma once
// A second program for a test, written beside it: what another process does meanwhile.
//
//   TEST_PROGRAM(owner) {
//     HANDLE mutex = CreateMutexA(nullptr, TRUE, words[1].c_str());
//     puts("has it");
//     Sleep(INFINITE);
//     return 0;
//   }
//
//   TEST(Mutex, ...) {
//     Program owner = Computer::own().start("owner \"QNLOG_c:/vr__.log\"");
//     owner.waitForOutput("has it");
//     owner.kill();
//
// It is the test program itself, started under that name. Its output is not buffered.

#include <cstdint>
#include <string>
#include <vector>

#include "platform/computer/Computer.h"

namespace platform {

struct Command;

class TestProgram {
public:
  /// The words begin with the program's name; the result is the exit code.
  using Body = uint32_t (*)(const std::vector<std::string>& words);

  TestProgram(const char* name, Body body) : name_(name), body_(body), next_(first) { first = this; }

  /// For the name or path that a program was started by; null when it is none of these.
  static Body find(const std::string& path);
  /// How to start it; without a file when the line begins with another name.
  static Command command(const std::string& commandLine);
  /// Puts a test program onto a computer, for those who start it as Windows programs do:
  /// install("C:\\WINDOWS\\system32\\owner.exe").
  static void install(const std::string& windowsPath, const Computer& computer = Computer::own());

private:
  inline static const TestProgram* first = nullptr;

  const char* name_;
  Body body_;
  const TestProgram* next_;
};

}  // namespace platform

#define TEST_PROGRAM(name)                                             \
  static uint32_t name##Body(const std::vector<std::string>& words);   \
  static const platform::TestProgram name##Program(#name, name##Body); \
  static uint32_t name##Body([[maybe_unused]] const std::vector<std::string>& words)
