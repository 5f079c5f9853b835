// The first byte says how many of the others are a client's request; the rest is what a device sends. Nothing
// is read beyond the end of either.

#include <algorithm>
#include <cstdlib>

#include "protocols/npa/NpaCommands.h"
#include "protocols/objectstore/ObjectStoreData.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  using namespace kiv;
  if (size == 0) return 0;
  size_t requestSize = std::min<size_t>(bytes[0], size - 1);
  NpaCommand request(bytes + 1, requestSize);
  Data received(bytes + 1 + requestSize, size - 1 - requestSize);

  if (request.isComplete() && !request.isResponse(request.data())) abort();
  request.isResponse(received);
  request.isAlert();

  int id = -1, maxPacketSize = -1;
  unsigned char versions[3];
  if (StartJobCommand().getPrinterJobId(received, id) && id < 0) abort();
  if (DcSummaryCommand().getMaxPacketSize(received, maxPacketSize) && maxPacketSize < 0) abort();
  DcSummaryCommand().getNpaVersions(received, versions);
  std::string serialNumber;
  DcSummaryCommand().getSerialNumber(received, serialNumber);
  GetCacheCommand().isResponse(received);
  if (unwrapObjectStoreData(received).size() > received.size()) abort();
  return 0;
}
