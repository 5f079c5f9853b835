#include "platform/include/aclapi.h"
#include "platform/laws/LastError.h"

using platform::fail;

namespace {

constexpr WORD kListPresent = 4;
constexpr WORD kListDefaulted = 8;

SECURITY_DESCRIPTOR* recordOf(PSECURITY_DESCRIPTOR descriptor) {
  auto* record = static_cast<SECURITY_DESCRIPTOR*>(descriptor);
  if (!record) return fail<SECURITY_DESCRIPTOR*>(ERROR_INVALID_PARAMETER);
  if (record->Revision != SECURITY_DESCRIPTOR_REVISION)
    return fail<SECURITY_DESCRIPTOR*>(ERROR_UNKNOWN_REVISION);
  return record;
}

}  // namespace

BOOL WINAPI InitializeSecurityDescriptor(PSECURITY_DESCRIPTOR descriptor, DWORD revision) {
  if (!descriptor) return fail(ERROR_INVALID_PARAMETER);
  if (revision != SECURITY_DESCRIPTOR_REVISION) return fail(ERROR_UNKNOWN_REVISION);
  *static_cast<SECURITY_DESCRIPTOR*>(descriptor) = {SECURITY_DESCRIPTOR_REVISION, 0, 0, {}, {}, {}, {}};
  return TRUE;
}

BOOL WINAPI SetSecurityDescriptorDacl(PSECURITY_DESCRIPTOR descriptor, BOOL present, PACL list,
                                      BOOL defaulted) {
  SECURITY_DESCRIPTOR* record = recordOf(descriptor);
  if (!record) return FALSE;
  record->Control &= ~(kListPresent | kListDefaulted);
  if (present) record->Control |= kListPresent | (defaulted ? kListDefaulted : 0);
  record->Dacl = present ? list : nullptr;
  return TRUE;
}

BOOL WINAPI GetSecurityDescriptorDacl(PSECURITY_DESCRIPTOR descriptor, LPBOOL present, PACL* list,
                                      LPBOOL defaulted) {
  SECURITY_DESCRIPTOR* record = recordOf(descriptor);
  if (!record) return FALSE;
  if (!present || !list || !defaulted) return fail(ERROR_INVALID_PARAMETER);
  *present = (record->Control & kListPresent) != 0;
  *list = record->Dacl;
  *defaulted = (record->Control & kListDefaulted) != 0;
  return TRUE;
}
