#include "transports/common/protocols/DataTraceProtocol.h"

#include <algorithm>

#include "protocols/bytes/ByteReader.h"
#include "protocols/esc/EscCommand.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"

namespace kiv {
namespace {

std::string getPortName(const std::string& deviceProperties) {
  std::string name;
  getStringProperty(deviceProperties, property::kPortname, name);
  return name;
}

}  // namespace

Data collectImageData(const Data& block) {
  constexpr size_t kHeader = EscCommand::kHeaderSize;
  ByteReader bytes(block);
  Data image;
  size_t length;
  for (size_t at = 0; at + kHeader < bytes.size() && bytes.part(at, 3) == "\x1Bsd"; at += kHeader + length) {
    length = bytes.little16(at + 3);
    if (length > bytes.size() - at - kHeader) break;
    image.append(block.data() + at + kHeader, length);
  }
  return image;
}

DataTraceProtocol::DataTraceProtocol(const std::string& deviceProperties)
    : printTrace_("TracePrintData", getPortName(deviceProperties), ".prn"),
      scanTrace_("TraceScanData", getPortName(deviceProperties), ".raw") {}

void DataTraceProtocol::doAccept(Data& data) {
  if (!scanTrace_.isOn()) return passUp(data);
  const Data image = collectImageData(data);
  passUp(data);
  if (image.size() > 0) scanTrace_.append(image);
}

void DataTraceProtocol::doWrite(Data& data) {
  if (!printTrace_.isOn()) return passDown(data);
  const Data unwritten(data);
  passDown(data);
  const size_t written = std::min<size_t>(std::max(data.getAttribute(), 0), unwritten.size());
  if (written > 0) printTrace_.append(Data(unwritten.data(), written));
}

}  // namespace kiv
