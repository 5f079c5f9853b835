#pragma once
// The same files serve several brands. The first four letters of a file's delivered name are its local id
// (VR__dude.dll: "vr__"); the first two of them choose the brand, and with it the registry key under which
// the whole configuration lives:
//
//   Software\VornInkJet\                 the brand
//     Kiv\                               the system
//       Local\vr__\                      the product; as long as it exists, the product is installed
//       Shared\                          what all products of the brand share
//
// The functions here work for a module alone; null is the program. See Localize for the module's own object.

#include <windows.h>

#include <string>

namespace kiv {

struct Brand {
  char code[3];
  const char* registryKey;
  bool laserOrScanner;
  const char* company;
};

/// The first row with a module's code counts, so two of them are never chosen.
inline constexpr Brand kBrands[] = {
    {"qn", "QuenlorInkjet", false, "Quenlor"}, {"vr", "VornInkJet", false, "Vorn"},
    {"pa", "PavoInkJet", false, "Pavo"},       {"rt", "RetkaInkjet", false, "Retka"},
    {"ob", "OblenInkJet", false, "Oblen"},     {"hy", "HyllaInkJet", false, "Tessa"},
    {"qm", "QuenlorLaser", true, "Quenlor"},   {"kz", "KZVLaser", true, "KZV"},
    {"gn", "KivLaser", true, "Generic"},       {"gn", "KivScanner", true, "Generic"},
    {"kz", "KZVScanner", true, "KZV"},         {"wd", "WodenInkJet", false, ""},
};

/// Which part of the registry a setting belongs to.
enum KeySelector { kProductKey = 0, kSharedKey = 1, kScratchKey = 2 };

/// Empty when it cannot be had.
std::string getModulePath(HMODULE module);
/// False when the module's file name cannot be had.
bool getLocalId(HMODULE module, std::string& id);
/// False when no brand has the module's code: then it is "Software\Quenlor Tools".
bool getBrandRootKey(HMODULE module, std::string& path);
/// The root of the system's tree, ending in "\" like the next one.
bool getProductRootKey(HMODULE module, std::string& path);
bool getLocalizedKeyPath(HMODULE module, int selector, std::string& path);
bool isNonInkjetProduct(HMODULE module);

/// Read a value of any type from the product's key "Runtime", as text with its NUL or as a number that is 0
/// when there is none. They answer the registry's code; 87 for null, 234 for a text that is too long.
DWORD getLocalizedString(HMODULE module, const char* localId, const char* name, char* buffer, DWORD size);
DWORD getLocalizedLong(HMODULE module, const char* localId, const char* name, DWORD* value);

}  // namespace kiv
