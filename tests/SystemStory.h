#pragma once
// For stories that cross rooms: the whole system as it is delivered, on a computer of its own.

#include <gmock/gmock.h>

#include <fstream>
#include <sstream>

#include "api/Calls.h"
#include "framework/RegistryKey.h"
#include "tests/Installation.h"

namespace kiv {

/// The product "vr__" is installed and its host registered, nothing runs yet. Programs load the client library; this
/// one does, too.
class SystemStory : public testing::Test {
protected:
  inline static const std::string kProduct = "Software\\VornInkJet\\Kiv\\Local\\vr__\\";

  SystemStory() {
    installProduct();
    run("regedit /s /i C:\\WINDOWS\\system32\\vr__.loc");
    log("All", 0);
  }
  ~SystemStory() override {
    if (library_) FreeLibrary(library_);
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

  /// Calls the client library as any program does: call<api::KivOpenPrinter>(7, 8193).
  template <class Call, class... Values>
  LONG call(Values... values) {
    if (!library_) library_ = LoadLibraryA("VR__vevo.dll");
    return reinterpret_cast<typename Call::Function*>(GetProcAddress(library_, Call::kName))(values...);
  }

private:
  HMODULE library_ = nullptr;
};

}  // namespace kiv
