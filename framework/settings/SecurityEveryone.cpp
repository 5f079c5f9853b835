#include "framework/settings/SecurityEveryone.h"

#include "framework/base/Exception.h"

namespace kiv {

SecurityEveryone::SecurityEveryone(bool inherit) {
  if (!enabled_) return;
  if (!InitializeSecurityDescriptor(&descriptor_, SECURITY_DESCRIPTOR_REVISION))
    throwLastError("SecurityEveryone::SecurityEveryone() InitializeSecurityDescriptor failed");

  PSID everyone = nullptr;
  if (!AllocateAndInitializeSid(&SECURITY_WORLD_SID_AUTHORITY, 1, SECURITY_WORLD_RID, 0, 0, 0, 0, 0, 0, 0,
                                &everyone))
    throwLastError("SecurityEveryone::setSecurityIdEveryone() AllocateAndInitializeSid failed");
  everyone_.reset(everyone);
  if (!IsValidSid(everyone)) throwLastError("SecurityEveryone::SecurityEveryone() IsValidSid failed");

  // The entry's own place for the first four bytes of the identifier is counted in.
  list_.resize(sizeof(ACL) + sizeof(ACCESS_ALLOWED_ACE) - sizeof(DWORD) + GetLengthSid(everyone));
  auto list = reinterpret_cast<PACL>(list_.data());
  void* entry = nullptr;
  if (!InitializeAcl(list, static_cast<DWORD>(list_.size()), ACL_REVISION) ||
      !AddAccessAllowedAce(list, ACL_REVISION, GENERIC_ALL, everyone) ||
      !SetSecurityDescriptorDacl(&descriptor_, TRUE, list, FALSE) || !GetAce(list, 0, &entry))
    throwLastError("SecurityEveryone::SecurityEveryone() failed to build the access list");
  if (inherit) static_cast<ACE_HEADER*>(entry)->AceFlags |= CONTAINER_INHERIT_ACE;

  attributes_.lpSecurityDescriptor = &descriptor_;
}

}  // namespace kiv
