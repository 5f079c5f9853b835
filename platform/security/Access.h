#pragma once
// The one question about security that the layer enforces: may everybody use the object, or only its creator
// (registry keys: the administrators)?

#include "platform/include/aclapi.h"

namespace platform {

/// No list at all opens an object to Everyone, an empty one to nobody.
bool opensToEveryone(const ACL* list);

/// Without attributes, or without a descriptor in them, an object is its creator's.
bool opensToEveryone(const SECURITY_ATTRIBUTES* attributes);

}  // namespace platform
