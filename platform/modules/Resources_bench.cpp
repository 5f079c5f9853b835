// Windows read the product's options anew at each repaint, dozens of them.

#include <windows.h>

#include <cstring>
#include <map>

#include "measure/Bench.h"
#include "platform/computer/Computer.h"
#include "platform/modules/ResourceFile.h"

namespace {

constexpr int kOptions = 521;
constexpr int kRounds = 200;

std::vector<std::string> names;
std::map<std::string, std::string> bare;
HMODULE options;
// Both loops add sizes here, so each look-up goes on to read its result.
size_t found;

// Fills the names, the map and the module's handle, so it has to run before either loop.
void write() {
  platform::ResourceFile file;
  for (int i = 0; i < kOptions; ++i) {
    // 7919 and 10000 have no common divisor, so the numbers do not repeat: 0, 7919, 5838 and so
    // on, out of order.
    names.push_back("IDO_OPTION_" + std::to_string(i * 7919 % 10000));
    bare[names.back()] = "1";
    file.add(RT_RCDATA, names.back().c_str(), "1");
  }
  file.write(platform::Computer::own().file("C:\\WINDOWS\\system32\\options.dll"));
  options = LoadLibraryA("options");
}

Bench lookUp(
    "windows/options", "look 521 options up, 200 times",
    [] {
      for (int round = 0; round < kRounds; ++round)
        for (auto& name : names) {
          HRSRC resource = FindResourceA(options, name.c_str(), RT_RCDATA);
          found += SizeofResource(options, resource);
        }
    },
    "in a map of the same names",
    [] {
      // Passing a C string makes the map build a std::string per look-up, as FindResourceA has to
      // make a name from its text.
      for (int round = 0; round < kRounds; ++round)
        for (auto& name : names) found += bare.find(name.c_str())->second.size();
    },
    write, [] { FreeLibrary(options); });

}  // namespace
