#include "protocols/npa/CpdPrinterCache.h"

#include <algorithm>

#include "framework/base/Exception.h"
#include "protocols/bytes/ByteReader.h"

namespace kiv {
namespace {

constexpr size_t kFirstRecord = 15;
constexpr size_t kRecordHeaderSize = 3;

}  // namespace

CpdPrinterCache::CpdPrinterCache(const Data& data) : data_(data) {
  if (!isValid(data))
    throw Win32Exception("CpdPrinterCache - data is not valid", ERROR_INVALID_PARAMETER, SourcePlace::here());
}

bool CpdPrinterCache::isValid(const Data& data) {
  ByteReader bytes(data);
  DWORD kind = bytes.big32(4);
  return bytes.size() > kHeaderSize && (kind == 0xE08100F0 || kind == 0xE08100FF);
}

int CpdPrinterCache::setField(WORD id, const Data& value) {
  size_t at, size;
  if (!find(id, at, size)) return ERROR_NOT_FOUND;
  if (size != value.size()) return ERROR_INVALID_PARAMETER;
  std::copy_n(value.data(), size, data_.data() + at);
  return ERROR_SUCCESS;
}

int CpdPrinterCache::getRecord(WORD id, Data& value) const {
  size_t at, size;
  bool isThere = find(id, at, size);
  value = isThere ? Data(data_.data() + at, size) : Data();
  return isThere ? ERROR_SUCCESS : ERROR_NOT_FOUND;
}

int CpdPrinterCache::getDeviceId(size_t at, WORD& id) const {
  Data value;
  if (getRecord(kDeviceId, value) || value.size() < 4) return ERROR_NOT_FOUND;
  id = ByteReader(value).big16(at);
  return ERROR_SUCCESS;
}

bool CpdPrinterCache::find(WORD id, size_t& at, size_t& size) const {
  ByteReader bytes(data_);
  for (at = kFirstRecord + kRecordHeaderSize; at <= bytes.size(); at += size + kRecordHeaderSize) {
    size = bytes.byte(at - 1);
    if (at + size > bytes.size()) return false;
    if (bytes.big16(at - kRecordHeaderSize) == id) return true;
  }
  return false;
}

}  // namespace kiv
