#pragma once
// What the library learns about its surroundings when it is loaded. The trace of a failed installation shows it;
// nothing else depends on it.

#include <windows.h>

#include <map>
#include <string>

namespace kiv {

/// The languages of the system and of the user.
struct CLangInfo {
  const LANGID system, user;

  CLangInfo();
};

/// Which Windows this is: "98SE" of the family "9X". Both are empty for one that is not known.
struct COSInfo {
  std::string name, family;

  COSInfo();
};

/// What a product says about itself; there is none yet.
struct CProduct {
  std::map<std::string, std::string> values;
};

/// The options in the command line of the program that installs: "-LOG=2" is LOG with 2.
struct CRunTimeParameters {
  std::map<std::string, std::string> options;

  CRunTimeParameters();
};

struct Surroundings {
  const CLangInfo language;
  const COSInfo system;
  const CProduct product;
  const CRunTimeParameters parameters;
};

}  // namespace kiv
