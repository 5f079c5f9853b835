#pragma once
#include "framework/libraries/OutsideLibrary.h"
#include "outside/rlqx/PrinterReport.h"
#include "ui/status/StatusCentre.h"

namespace kiv {

/// The library with the windows. Where it is missing, what they would show is printed instead, a record after the
/// other. Calls and answers are those of StatusCentre.h.
class Centre {
public:
  Centre();

  bool isThere() const { return bool{library_}; }

  int init(const char* printer, int topic, PrinterReport& report, TSACallback* callback) const;
  int displayTopic(int topic, PrinterReport& report) const;
  int changeCart(const char* printer, PrinterReport& report, TSACallback* callback) const;
  int updateStatus(PrinterReport& report) const;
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
