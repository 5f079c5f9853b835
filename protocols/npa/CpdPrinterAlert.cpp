#include "protocols/npa/CpdPrinterAlert.h"

#include "framework/base/Exception.h"
#include "protocols/bytes/ByteReader.h"
#include "protocols/npa/CpdPrinterCache.h"

namespace kiv {
namespace {

using namespace std::string_view_literals;

/// What tells the alerts apart stands behind the packet's start byte, length and flags.
bool isAlert(const Data& alert, std::string_view kind) {
  ByteReader bytes(alert);
  return bytes.byte(0) == 0xA5 && bytes.part(4, kind.size()) == kind;
}

}  // namespace

bool CpdPrinterAlert::isPorAlert(const Data& alert) {
  return alert.size() == 8 && isAlert(alert, "\xFF\x01\x00\x00"sv);
}

bool CpdPrinterAlert::isCancelAcknowledged(const Data& alert) {
  return alert.size() == 12 && isAlert(alert, "\xF0\x73\x01\x01\x08\x01\x08\x00"sv);
}

bool CpdPrinterAlert::isStatusAlert(const Data& alert) {
  return alert.size() >= 24 && isAlert(alert, "\xF0\x73\x01\x01\x10\x01\x10\x00"sv);
}

bool CpdPrinterAlert::isValid(const Data& alert) {
  return isPorAlert(alert) || isCancelAcknowledged(alert) || isStatusAlert(alert);
}

CpdPrinterAlert::CpdPrinterAlert(const Data& alert) {
  if (!isValid(alert))
    throw Win32Exception("CpdPrinterAlert - data is not valid", ERROR_INVALID_PARAMETER, SourcePlace::here());
  if (!isStatusAlert(alert)) return;
  fields_[CpdPrinterCache::kStatus] = Data(alert.data() + 18, 1);
  fields_[CpdPrinterCache::kStatusDetails] = Data(alert.data() + 22, 2);
}

int CpdPrinterAlert::getField(WORD id, Data& value) const {
  auto field = fields_.find(id);
  if (field == fields_.end()) return ERROR_NOT_FOUND;
  value = field->second;
  return ERROR_SUCCESS;
}

}  // namespace kiv
