#pragma once
// Where a computer's servers listen. There is no mapper to ask, but an entry for each interface:
//
//   run/rpc/{7D775E13-BC1E-49EC-A627-95EABE6D528B}.1      the interface and its major version
//
//   127.7.0.1 41475                                       a line for each address, with its port
//
// An entry counts as long as its process holds a lock on it. An administrator's is there for everybody; another user's
// bears his number behind its name, as in NAME~1000, and is there for him alone.

#include <string>
#include <vector>

#include "platform/base/Descriptor.h"
#include "platform/base/Inner.h"
#include "platform/include/rpc.h"
#include "platform/winsock/InternetPlace.h"

namespace platform::rpc {

/// Takes the place of an earlier entry, and counts while the answer is open. None when it cannot be written.
Descriptor publishEndpoints(const RPC_SYNTAX_IDENTIFIER& interface, const std::vector<InternetPlace>& places);

/// On the computer in that folder.
PLATFORM_INNER std::vector<InternetPlace> findEndpoints(const std::string& computer,
                                                        const RPC_SYNTAX_IDENTIFIER& interface);

}  // namespace platform::rpc
