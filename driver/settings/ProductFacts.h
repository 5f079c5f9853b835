#pragma once
#include <windows.h>

#include <string>

#include "driver/settings/ConfigLibrary.h"
#include "driver/settings/DriverDevMode.h"

namespace kiv {

/// What is known about the printer, by number: what it can do is data in one library that comes with its driver, and
/// what it is called and its print modes are answers of another one. Either may be missing, or too old to know all.
class ProductFacts {
public:
  /// Numbers of the library that comes with the driver, pcfg.rc, which says more about each.
  enum Feature : int {
    kTurnsPages = 10001,
    kCountsLifePages,
    kLifePageThreshold,
    kPagesPerMinute,
    kHasSuppliesMonitor,
    kDetectsEdges,
    kHasDuplex,
    kMostCopies,
    kFirstResolution = 10010,
    kNeedsAlignmentFile,
    kHasProgramGroup,
    kHelpTopic,
    kCountsUsage,
    // Lists.
    kBins = 20000,
    kQualities,
    kQualityDetails = 20004,
    kPrintModes,
    kTraySelect,
    kSensingBins,
    // Texts.
    kSuppliesKey = 30006
  };
  /// Numbers of the other one. Some are the same, and mean something else.
  enum Item : DWORD {
    kModel = 10000,
    kMaker,
    kRegistryBase,
    kUsageFile = 10006,
    kPrinterHasOptions = 10201,  // that it wants in the journal
    kModeCount = 10401,
    kRenderResolution,   // of each print mode
    kReportedResolution  // the one that it is said to have
  };

  /// The driver's folder, with a "\" at its end, and the letters that its files' names begin with.
  ProductFacts(const std::string& folder, const std::string& prefix);

  /// 0 when it is not known.
  WORD getValue(Feature id) const;
  /// One that is absent has nothing else. No more than ten values are read.
  FeatureList getList(Feature id) const;
  /// Empty when it is not known.
  std::string getFeatureText(Feature id) const;
  /// What a print mode or another item says; 0 and an empty text when it is not known. Print modes count from 1.
  DWORD getNumber(Item item, DWORD index = 0) const;
  std::string getText(Item item) const;

private:
  OutsideLibrary features_;
  ConfigLibrary configuration_;
};

}  // namespace kiv
