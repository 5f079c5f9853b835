#pragma once
#include "transports/common/protocols/Protocol.h"
#include "transports/common/protocols/TraceFile.h"

namespace kiv {

/// Passes everything on unchanged, and copies it into files named after the device's port when the settings say
/// so: what was written to C:\USB001.prn ("TracePrintData"), and the image data of scans, without the headers of
/// its blocks, to C:\USB001.raw ("TraceScanData").
class DataTraceProtocol : public ForwardingProtocol {
public:
  explicit DataTraceProtocol(const std::string& deviceProperties);

  using ForwardingProtocol::doAccept;
  void doAccept(Data& data) override;
  void doWrite(Data& data) override;

private:
  TraceFile printTrace_;
  TraceFile scanTrace_;
};

/// The parameters of all scan data frames that the block begins with.
Data collectImageData(const Data& block);

}  // namespace kiv
