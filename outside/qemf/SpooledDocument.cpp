#include "outside/qemf/SpooledDocument.h"

#include "framework/base/Exception.h"

namespace kiv {
namespace {

uint64_t seek(HANDLE job, uint64_t offset, DWORD origin) {
  LARGE_INTEGER distance, place;
  distance.QuadPart = static_cast<LONGLONG>(offset);
  if (!SeekPrinter(job, distance, &place, origin, FALSE)) throwLastError("SpooledDocument SeekPrinter");
  return static_cast<uint64_t>(place.QuadPart);
}

}  // namespace

PrinterHandle::PrinterHandle(std::u16string name) {
  if (!OpenPrinterW(name.data(), &handle_, nullptr)) throwLastError("PrinterHandle OpenPrinter");
}

uint64_t SpooledDocument::size() const {
  return seek(job_, 0, FILE_END);
}

std::string SpooledDocument::read(uint64_t offset, size_t size) const {
  seek(job_, offset, FILE_BEGIN);
  std::string bytes(size, '\0');
  size_t done = 0;
  for (DWORD count = 1; done < size && count > 0; done += count) {
    const auto rest = static_cast<DWORD>(std::min<size_t>(size - done, 1 << 20));
    if (!ReadPrinter(job_, &bytes[done], rest, &count)) throwLastError("SpooledDocument ReadPrinter");
  }
  bytes.resize(done);
  return bytes;
}

}  // namespace kiv
