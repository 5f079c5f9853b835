#include "bce/Frame.h"

namespace kiv::bce {
namespace {

constexpr struct {
  Result result;
  const char* name;
} kNames[] = {{kOkay, "BCE_OKAY"},
              {kFail, "BCE_FAIL"},
              {kInvalidHandle, "DEVERR_INVHANDLE"},
              {kConnect, "DEVERR_CONNECT"},
              {kNoServer, "BCE_NOSERVER"},
              {kProtocol, "DEVERR_PROTOCOL"},
              {kBadFunction, "BCE_BADFUNCTION"},
              {kMoreData, "BCE_MOREDATA"},
              {kPrinterBusy, "BCE_PRNBUSY"}};

}  // namespace

Result finish(Trace& trace, Result result) {
  for (const auto& known : kNames)
    if (known.result == result) trace.setResult(known.name);
  return result;
}

Result translate(int code, std::initializer_list<Translation> known) {
  if (code == ERROR_SUCCESS) return kOkay;
  for (const auto& translation : known)
    if (translation.code == code) return translation.result;
  return kFail;
}

}  // namespace kiv::bce
