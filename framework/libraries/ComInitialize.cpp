#include "framework/libraries/ComInitialize.h"

#include <array>

#include "framework/base/OsVersion.h"
#include "framework/base/StringBuilder.h"

namespace kiv {

std::string ComException::description() const {
  static constexpr std::array<const char*, 16> kFacilities = {
      "NULL",    "RPC",  "DISPATCH", "STORAGE", "ITF",      nullptr,       nullptr, "WIN32",
      "WINDOWS", "SSPI", "CONTROL",  "CERT",    "INTERNET", "MEDIASERVER", "MSMQ",  "SETUPAPI"};
  size_t facility = static_cast<DWORD>(getCode()) >> 16 & 0x1FFF;
  const char* name = facility < kFacilities.size() ? kFacilities[facility] : nullptr;
  StringBuilder text("COM(");
  text << getCode() << ") FACILITY_" << (name ? name : "UNKNOWN") << " " << getSystemMessage(getCode());
  return text.str();
}

ComInitialize::ComInitialize() {
  if (HRESULT result = CoInitializeEx(nullptr, COINIT_MULTITHREADED); FAILED(result))
    throw ComException("CoInitializeEx() failed", result, SourcePlace::here());
}

HRESULT initializeComSecurity() {
  int version = OsVersion::getInstance().getVersion();
  bool isNt = version >= 4 && version <= 7;
  return CoInitializeSecurity(
      nullptr, -1, nullptr, nullptr, isNt ? RPC_C_AUTHN_LEVEL_CONNECT : RPC_C_AUTHN_LEVEL_NONE,
      isNt ? RPC_C_IMP_LEVEL_IDENTIFY : RPC_C_IMP_LEVEL_IMPERSONATE, nullptr, EOAC_NONE, nullptr);
}

}  // namespace kiv
