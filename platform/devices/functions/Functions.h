#pragma once
#include <functional>
#include <memory>

#include "platform/devices/functions/Printer.h"
#include "platform/devices/functions/Scanner.h"

namespace platform {

/// A device's printer and scanner, each on a thread of its own, and what people do to them. Lives to the end of the
/// process, as its threads do.
class Functions {
public:
  /// The diary and the documents are in that Linux folder; `name` stands before the lines that are told.
  Functions(const Identity& identity, Line& line, const std::string& folder, const std::string& name = "");
  /// From now on hosts get answers.
  void begin();

  /// Does what a line says: "busy". False when it says nothing that these do. Throws std::invalid_argument when it
  /// cannot be done so.
  bool obey(const std::string& line);
  static std::string help();

  Diary& diary() { return diary_; }
  Wire& wire() { return wire_; }
  Printer& printer() { return printer_; }
  Scanner& scanner() { return *scanner_; }

private:
  Diary diary_;
  Wire wire_;
  Printer printer_;
  const std::unique_ptr<Scanner> scanner_;
};

}  // namespace platform
