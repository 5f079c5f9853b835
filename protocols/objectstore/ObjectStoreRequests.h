#pragma once
// What the host asks of a scanner's object store. Any thread may build requests.

#include <windows.h>

#include "protocols/xml/Element.h"

namespace kiv {

struct ObjectStoreRequest {
  int id;  // the scanner's reply repeats it: see ObjectStoreCommand
  std::string text;
};

/// Unique in this library and never 0.
int nextRequestId();

/// Without parameters the method gets an empty list.
ObjectStoreRequest makeCallMethodMessage(const std::string& objectName, const std::string& method,
                                         const Element* parameters = nullptr);
ObjectStoreRequest makeAddObserverMessage(const std::string& observer, const std::string& objectName,
                                          const std::string& event);
ObjectStoreRequest makeRemoveObserverMessage(const std::string& observer, const std::string& objectName,
                                             const std::string& event);

/// Creates a scan job with the client's settings (ScanParameters.h).
ObjectStoreRequest makeHostSendJobMessage(const std::string& settings);
/// While the scanner is in host send mode it sends its scans to this host.
ObjectStoreRequest makeEnterHostModeMessage(const std::string& settings);
ObjectStoreRequest makeExitHostModeMessage();

/// "8593_Observer": under this name a scanner's events are asked for.
std::string makeObserverName(DWORD id);

}  // namespace kiv
