#include "host/CriticalLog.h"

#include "framework/BasicLogger.h"
#include "framework/Brand.h"
#include "framework/Exception.h"
#include "framework/Singleton.h"

namespace kiv {
namespace {

constexpr LogCategory kCategory{"ServerLoaderCOM", kLogError};

Singleton<BasicLogger> logger;

}  // namespace

void criticalLog(const std::string& text) {
  std::string localId;
  if (!getLocalId(nullptr, localId))
    throw Win32Exception("CriticalLog(): GetModuleFileName failed", 0, "CriticalLog", 41);
  logger.get([&] { return new BasicLogger(localId + ".log"); }).log(kCategory, kLogError, text);
}

}  // namespace kiv
