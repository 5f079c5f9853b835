#pragma once
#include "framework/base/Guarded.h"
#include "transports/vud3/connections/Vud3Session.h"

namespace kiv {

/// The top of the connection to a scanner. It opens the channel of the device's panel first, which has to be in use for
/// that, and closes it last. The many small blocks of scan data go up as a few large ones.
class Vud3ScanSession : public Vud3Session {
public:
  explicit Vud3ScanSession(const std::string& transportString);

  /// One ESC frame at a time.
  void doAccept(Data& frame) override;
  void doAccept(Visitor& visitor) override { visitAs(&Vud3Visitor::doAtVud3ScanSession, *this, visitor); }
  void doWrite(Data& data) override { passDown(data); }
  int doOpen() override;
  int doClose() override;

  /// What was gathered is lost.
  int onConnectionLost();

private:
  struct ScanData {
    bool isComing = false;  // until the scanner tells its status
    Data gathered;
  };

  int closePanel();
  void passBatch(Data batch);

  const std::string panel_;                 // its property text
  Connectable* panelConnection_ = nullptr;  // from open to close
  Guarded<ScanData> scanData_;
};

}  // namespace kiv
