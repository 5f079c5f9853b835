#pragma once
#include <windows.h>

#include <string>

#include "driver/settings/ConfigLibrary.h"
#include "driver/settings/DriverDevMode.h"

namespace kiv {

/// What is known about the printer, by number: what it can do is data in one library that comes with its driver, and what it
/// is called and its print modes are answers of another one. Either may be missing, or too old to know all.
class ProductFacts {
public:
  /// The driver's folder, with a "\" at its end, and the letters that its files' names begin with.
  ProductFacts(const std::string& folder, const std::string& prefix);

  /// 0 when it is not known.
  WORD getValue(int id) const;
  /// One that is absent has nothing else. No more than ten values are read.
  FeatureList getList(int id) const;
  /// Empty when it is not known.
  std::string getFeatureText(UINT id) const;
  /// What a print mode or another item says; 0 and an empty text when it is not known. Print modes count from 1.
  DWORD getNumber(DWORD item, DWORD index = 0) const;
  std::string getText(DWORD item) const;

private:
  OutsideLibrary features_;
  ConfigLibrary configuration_;
};

}  // namespace kiv
