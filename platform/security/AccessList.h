#pragma once
// An access list is its header and AceCount entries behind it, each as long as it says:
//
//   ACL (8 bytes) | ACE_HEADER, mask, SID | ACE_HEADER, mask, SID | free up to AclSize

#include "platform/include/aclapi.h"

namespace platform {

/// The entry at an index; at AceCount the free place behind the last one, which may have no room at all. Null
/// for a higher index and for a list whose sizes contradict each other.
ACE_HEADER* entryAt(const ACL* list, DWORD index);

}  // namespace platform
