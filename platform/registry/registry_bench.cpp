/*
 * Measures what it costs to open a key, read three values and close it through the registry
 * functions, beside finding the same names in two nested maps. enterValues makes the key and the
 * values that the reading needs.
 */
#include <windows.h>

#include <map>
#include <string>

#include "measure/Bench.h"

static constexpr char kKey[] = "Software\\VornInkJet\\Kiv\\Local\\vr__\\Logger";
static const char* const kValues[] = {"startLog", "All", "Server"};

static void enterValues() {
  HKEY key;
  RegCreateKeyExA(HKEY_LOCAL_MACHINE, kKey, 0, nullptr, 0, KEY_ALL_ACCESS, nullptr, &key, nullptr);
  DWORD one = 1;
  for (auto name : kValues)
    RegSetValueExA(key, name, 0, REG_DWORD, reinterpret_cast<BYTE*>(&one), sizeof one);
  RegCloseKey(key);
}

static Bench read(
    "registry/read", "open a key, read three values, close it",
    [] {
      HKEY key;
      RegOpenKeyExA(HKEY_LOCAL_MACHINE, kKey, 0, KEY_ALL_ACCESS, &key);
      for (auto name : kValues) {
        DWORD value, size = sizeof value;
        RegQueryValueExA(key, name, nullptr, nullptr, reinterpret_cast<BYTE*>(&value), &size);
      }
      RegCloseKey(key);
    },
    "find them in two maps",
    [] {
      // Static, so that the maps are built once and later rounds measure only the search.
      static const std::map<std::string, std::map<std::string, DWORD, std::less<>>, std::less<>> keys = {
          {kKey, {{"startLog", 1}, {"All", 1}, {"Server", 1}}}};
      auto& key = keys.find(kKey)->second;
      for (auto name : kValues) {
        // Volatile, or the compiler could leave out the search.
        [[maybe_unused]] volatile DWORD value = key.find(name)->second;
      }
    },
    enterValues);
