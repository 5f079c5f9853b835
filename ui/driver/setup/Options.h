#pragma once
#include <string>

namespace kiv {

/// What an administrator may have written about installations, in the file PLC.INI of the product.
class Options {
public:
  Options();

  bool isThere = false;
  bool becomesDefault;           // the new printer
  bool minimizesStatus;          // the window that shows how far a document is
  bool showsStatus;              // when all is done, with the topic of installations
  bool showsStatusWithoutTopic;  // instead of that
};

}  // namespace kiv
