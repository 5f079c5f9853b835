#include "transports/vud3/connections/Vud3HidConnection.h"

#include "transports/vud3/connections/Vud3HidReportListener.h"

namespace kiv {

Vud3HidConnection::Vud3HidConnection(const std::string& transportString) : transportString_(transportString) {
  if (auto* listener = Vud3HidReportListener::find()) listener->addHidConnection(transportString_, *this);
}

Vud3HidConnection::~Vud3HidConnection() {
  if (auto* listener = Vud3HidReportListener::find()) listener->removeHidConnection(transportString_, *this);
}

}  // namespace kiv
