#pragma once
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <string>

#include "platform/base/Object.h"
#include "platform/spooler/PrinterDriver.h"
#include "platform/spooler/Spooler.h"
#include "platform/spooler/WrittenDocument.h"

namespace platform {

/// What OpenPrinter gives: a printer, or the way to a monitor's commands, which the spooler keeps open as long as the
/// conversation lasts. Its end closes the monitor's handle, also when this process is killed.
struct OpenedPrinter : Object {
  /// Of the printer's driver; null when there is none. It stays loaded until the handle is closed, for it remembers
  /// what it has heard of a device context.
  DriverForPrograms* driver();

  std::string name;
  std::string datatype;  // of documents that do not say
  bool isPort = false;   // what is written goes to the paper

  /// Gives a document's bytes from a place on, fewer behind its end, and answers a code.
  using Read = std::function<DWORD(uint64_t place, DWORD size, std::string& bytes)>;

  std::mutex one;                             // call at a time: guards all below
  std::optional<SpoolerCall> xcv;             // never changes from there to not there
  Read read;                                  // likewise: of a document
  uint64_t place = 0, size = 0;               // in it
  std::shared_ptr<WrittenDocument> document;  // between StartDocPrinter and its end

private:
  std::mutex loading_;  // guards driver_
  std::optional<DriverForPrograms> driver_;
};

}  // namespace platform
