#include "transports/zez1/connections/Zez1ConfigurationSession.h"

#include "framework/log/Logger.h"

namespace kiv {

int Zez1ConfigurationSession::refuse(const char* text) {
  log(category::kZez1Transport, kLogDetail, text);
  return ERROR_BUSY;
}

}  // namespace kiv
