#pragma once
// For the tests of the spooler.

#include <gtest/gtest.h>
#include <windows.h>

#include <fstream>
#include <iterator>
#include <optional>

#include "platform/computer/Computer.h"

namespace platform {

inline std::string contentOf(const std::filesystem::path& path) {
  std::ifstream file(path, std::ios::binary);
  return std::string(std::istreambuf_iterator<char>(file), {});
}

/// What the registry says when that printer has the toy driver's print processor.
inline std::string toyProcessorFor(const std::string& printer) {
  const std::string key = "[HKEY_LOCAL_MACHINE\\SYSTEM\\CurrentControlSet\\Control\\Print\\";
  return "REGEDIT4\n\n" + key +
         "Environments\\Windows NT x86\\Print Processors\\Toy Processor]\n\"Driver\"=\"toydriver.dll\"\n\n" +
         key + "Printers\\" + printer + "]\n\"Print Processor\"=\"Toy Processor\"\n";
}

/// A spooler with the toy monitor and printers P1 to P4 on its ports, on a computer of its own.
struct ToySpooler {
  ToySpooler() {
    computer_.install("toymonitor.dll", "toymon.dll");
    computer_.install("toymonitor_old.dll", "toyold.dll");
    computer_.importRegistry(
        "REGEDIT4\n\n[HKEY_LOCAL_MACHINE\\SYSTEM\\CurrentControlSet\\Control\\Print\\Monitors\\Toy]\n"
        "\"Driver\"=\"toymon.dll\"\n");
    start();
    for (const char* n : {"1", "2", "3", "4"})
      EXPECT_EQ(spool("printer add P" + std::string(n) + " --port TOY" + n), "");
  }

  /// For that printer, which is on port TOY1 from then on.
  void addToyDriver(const std::string& printer, const std::string& more = "") {
    computer_.deliver("modules/toydriver.dll", "spool/drivers/w32x86/3/toydriver.dll");
    EXPECT_EQ(spool("driver add \"Toy Driver\" toydriver.dll toydriver.dll"), "");
    EXPECT_EQ(spool("printer add " + printer + " --port TOY1 --driver \"Toy Driver\"" + more), "");
    computer_.importRegistry(toyProcessorFor(printer));
  }

  void start() {
    spoolsv_.emplace(computer_.start("spoolsv"));
    spoolsv_->waitForOutput("ready");
    waitFor("monitors", "toymon.dll       works");
  }
  void kill() { spoolsv_->kill(); }

  /// What it says; with its exit code when that is not 0. None of these commands may wait for a printer.
  std::string spool(const std::string& command) {
    Program program = computer_.start("spool " + command);
    uint32_t code = program.wait(std::chrono::seconds(20));
    return program.output() + (code ? "exit " + std::to_string(code) : "");
  }
  /// Time flies meanwhile: the spooler's rests are seconds long.
  void waitFor(const std::string& command, const std::string& text) {
    for (auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
         spool(command).find(text) == std::string::npos;) {
      ASSERT_LT(std::chrono::steady_clock::now(), end) << text << " does not appear in:\n" << spool(command);
      computer_.jumpClock(std::chrono::seconds(1));
    }
  }

  /// A file with that content, as a shell names it.
  std::string file(const std::string& name, const std::string& content) {
    std::string path = computer_.root() / name;
    std::ofstream(path, std::ios::binary) << content;
    return path;
  }
  std::string print(const std::string& printer, const std::string& content, const std::string& more = "") {
    return spool("print " + printer + " " + file("letter.prn", content) + more);
  }
  void trouble(const std::string& what, DWORD code) {
    computer_.importRegistry("REGEDIT4\n\n[HKEY_LOCAL_MACHINE\\SOFTWARE\\Toy]\n\"" + what +
                             "\"=dword:" + (std::ostringstream() << std::hex << code).str() + "\n");
  }
  std::string port(const std::string& name) { return contentOf(computer_.file("C:\\" + name + ".out")); }

  Computer computer_;
  std::optional<Program> spoolsv_;
};

inline std::string pages(size_t size) {
  std::string text(size, '\0');
  for (size_t i = 0; i < size; ++i) text[i] = static_cast<char>('a' + i * i / 7 % 26);
  return text;
}

}  // namespace platform
