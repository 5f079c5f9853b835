#include "framework/settings/Security.h"

#include "framework/base/Exception.h"
#include "framework/base/OsVersion.h"

namespace kiv {

Security::Security()
    : attributes_{sizeof attributes_, nullptr, TRUE}, enabled_(OsVersion::getInstance().isNT()) {}

Security::~Security() = default;

SECURITY_ATTRIBUTES* Security::getSecurityAttributes() {
  return &attributes_;
}

void Security::doApply(HANDLE kernelObject) {
  if (!enabled_) return;
  if (!SetKernelObjectSecurity(kernelObject, DACL_SECURITY_INFORMATION, attributes_.lpSecurityDescriptor))
    throwLastError("Security::doApply() SetKernelObjectSecurity failed ");
}

void Security::doApply(HKEY key) {
  if (!enabled_) return;
  BOOL present = FALSE, defaulted = FALSE;
  PACL list = nullptr;
  if (!GetSecurityDescriptorDacl(attributes_.lpSecurityDescriptor, &present, &list, &defaulted))
    throwLastError("Security::doApply() GetSecurityDescriptorDacl failed ");
  DWORD result =
      SetSecurityInfo(key, SE_REGISTRY_KEY, DACL_SECURITY_INFORMATION, nullptr, nullptr, list, nullptr);
  if (result != ERROR_SUCCESS)
    throw Win32Exception("Security::doApply() SetSecurityInfo failed ", result, SourcePlace::here());
}

void Security::applyIfEnabled(HKEY key) {
  if (enabled_) doApply(key);
}

}  // namespace kiv
