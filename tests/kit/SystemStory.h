#pragma once
// For stories that cross rooms: the whole system as it is delivered, on a computer of its own.

#include <gmock/gmock.h>

#include <algorithm>
#include <fstream>
#include <sstream>

#include "framework/settings/RegistryKey.h"
#include "setup/Installation.h"
#include "tests/kit/Library.h"

namespace kiv {

/// The product "vr__" is installed and its host registered, nothing runs yet. Programs load the client library; this
/// one does, too.
class SystemStory : public testing::Test {
protected:
  inline static const std::string kProduct = "Software\\VornInkJet\\Kiv\\Local\\vr__\\";

  SystemStory() {
    installProduct();
    log("All", 0);
  }
  static platform::Computer& computer() { return platform::Computer::own(); }

  static void set(const std::string& key, const char* name, DWORD value) {
    RegistryKey(kProduct + key, true).setValue(name, value);
  }
  /// Switches a category on, before anything has started.
  static void log(const char* category, DWORD levels) {
    set("Logger", "startLog", 1);
    set("Logger", "Clocktime_In_Header", 0);
    set("Logger", category, levels);
  }
  /// The texts in the product's log, without time, category and the blanks before them.
  static std::vector<std::string> readLog() {
    std::ifstream file(computer().file("C:\\vr__.log"));
    std::vector<std::string> texts;
    for (std::string line; std::getline(file, line);) {
      if (line.ends_with('\r')) line.pop_back();
      bool hasTime = line.size() > 4 && line[4] == '/';
      std::istringstream words(line);
      std::string skipped, text;
      if (hasTime) words >> skipped;
      words >> skipped >> std::ws;
      std::getline(words, text);
      texts.push_back(text);
    }
    return texts;
  }

  /// How many of them have that in them.
  static long countLines(const std::string& part) {
    const std::vector<std::string> lines = readLog();
    return std::ranges::count_if(lines, [&](auto& line) { return line.find(part) != line.npos; });
  }

  /// In KB: what a process has now ("VmRSS"), or the most that it has ever had ("VmHWM").
  static long getMemory(uint32_t process, const std::string& kind) {
    std::ifstream status("/proc/" + std::to_string(process) + "/status");
    for (std::string line; std::getline(status, line);)
      if (line.starts_with(kind + ":")) return std::stol(line.substr(kind.size() + 1));
    return 0;
  }

  /// The host's process; 0 when there is none.
  static uint32_t getHost() {
    for (auto& [process, program] : computer().getProcesses())
      if (program == "VR__duze.exe") return process;
    return 0;
  }
  static void killHost() {
    if (uint32_t host = getHost()) computer().kill(host);
  }

  /// What the device has received until now, a text for each document.
  static std::vector<std::string> getDocuments(const std::string& serial = "AB12") {
    return getDocumentsIn("allinone\\" + serial);
  }
  /// The same for any device: its folder on C:.
  static std::vector<std::string> getDocumentsIn(const std::string& folder) {
    std::vector<std::string> documents;
    for (int number = 1;; ++number) {
      std::ifstream file(computer().file("C:\\" + folder + "\\document-" + std::to_string(number) + ".prn"),
                         std::ios::binary);
      if (!file) return documents;
      documents.emplace_back(std::istreambuf_iterator<char>(file), std::istreambuf_iterator<char>());
    }
  }
  /// The n-th of them; empty when there are not so many.
  static std::string getDocument(size_t number, const std::string& serial = "AB12") {
    std::vector<std::string> documents = getDocuments(serial);
    return number <= documents.size() ? documents[number - 1] : "";
  }

  /// Calls the client library as any program does: call<api::KivOpenPrinter>(7, 8193).
  template <class Call, class... Values>
  LONG call(Values... values) {
    if (!library_) library_.emplace();
    return library_->call<Call>(values...);
  }

private:
  std::optional<ClientLibrary> library_;
};

}  // namespace kiv
