#pragma once
#include "platform/include/winsock2.h"

namespace platform {

// gethostname, gethostbyname and gethostbyaddr of winsock2.h.

int ownHostName(char* buffer, int size);
HOSTENT* findHostEntry(const char* name);
HOSTENT* findHostEntryByAddress(const char* address, int size, int family);

}  // namespace platform
