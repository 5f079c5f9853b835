#pragma once
#include <functional>
#include <string>

#include "api/IKiv.h"

namespace kiv {

// Enumerations. The host answers a whole list; the client's function is called for each entry on the call's
// worker, which still holds the host. What it answers is noted and changes nothing. A list that does not fit
// answers 122, and calls nobody.

using AskForList = std::function<HRESULT(IKiv& host, LONG* code, ListBuffer list)>;

LONG listDevices(const char* call, LONG clientId, EnumPrintersCallback* client, const AskForList& ask);
LONG listWindowsPrinters(const char* call, LONG clientId, EnumWindowsCallback* client, const AskForList& ask);

/// Calls `entry` with the name and the port of each printer in the block. The block comes from another process:
/// the first entry that does not fit into it ends the list.
void walkWindowsPrinters(const std::string& block,
                         const std::function<void(const std::string& name, const std::string& port)>& entry);

}  // namespace kiv
