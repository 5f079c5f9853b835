#pragma once
#include "framework/libraries/OutsideLibrary.h"
#include "outside/rlqx/PrinterRecords.h"
#include "ui/status/StatusCentre.h"

namespace kiv {

/// The library with the windows. Where it is missing, what they would show is printed instead, a record after the other.
/// Calls and answers are those of StatusCentre.h.
class Centre {
public:
  Centre();

  bool isThere() const { return bool{library_}; }

  int init(const char* printer, int topic, PrinterRecords& records, TSACallback* callback) const;
  int displayTopic(int topic, PrinterRecords& records) const;
  int changeCart(const char* printer, PrinterRecords& records, TSACallback* callback) const;
  int updateStatus(PrinterRecords& records) const;
  int choosePrinter(char* printers) const;
  bool filter(MSG& message) const;
  void terminate() const;

private:
  template <class Function, class... Values>
  int call(const char* name, int otherwise, Values... values) const {
    auto* function = library_.find<Function>(name);
    return function ? function(values...) : otherwise;
  }

  OutsideLibrary library_;
};

}  // namespace kiv
