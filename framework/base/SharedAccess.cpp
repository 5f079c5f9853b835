#include "framework/base/SharedAccess.h"

namespace kiv {

SharedAccess::SharedAccess(const std::string& creator, const SourcePlace& place) {
  if (!InitializeSecurityDescriptor(&descriptor_, SECURITY_DESCRIPTOR_REVISION))
    throwLastError(creator + " InitializeSecurityDescriptor failed", place);
  if (!SetSecurityDescriptorDacl(&descriptor_, TRUE, nullptr, FALSE))
    throwLastError(creator + " SetSecurityDescriptorDacl failed", place);
}

}  // namespace kiv
