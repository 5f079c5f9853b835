/*
 * Logs which visit was refused and leaves ERROR_INVALID_FUNCTION as the visitor's result, without
 * touching the component visited.
 */
#include "transports/usb/connections/Usb1NullVisitor.h"

#include "framework/log/Logger.h"

namespace kiv {

void Usb1NullVisitor::refuse(const char* operation) {
  TraceScope trace(category::kUsb1Transport,
                   [&] { return StringBuilder("Usb1NullVisitor::") << operation << ": "; });
  trace.setResult("QEN_ERROR_INVALID_FUNCTION");
  setResult(ERROR_INVALID_FUNCTION);
}

}  // namespace kiv
