/*
 * Builds the texts of requests to a scanner's object store. Each request takes a fresh id from
 * nextRequestId, passes it to an XMLVisitor and returns it with the finished text, so that the
 * reply can be matched. Method calls go through makeCallMethodMessage and observer messages
 * through makeObserverMessage; the other builders only choose names and parameters.
 */
#include "protocols/objectstore/ObjectStoreRequests.h"

#include <atomic>

#include "protocols/esc/ScanParameters.h"
#include "protocols/xml/ListElem.h"
#include "protocols/xml/XMLVisitor.h"

namespace kiv {

int nextRequestId() {
  // The first id differs from start to start, lest a late reply to the last process is taken for one to this.
  static std::atomic<int> next = 0;
  // While next is 0, the first id comes from the clock: a tick count of 1037 gives 37 * 1000 =
  // 37000, and next becomes 37001. A remainder of 0 gives id 0, so the loop goes round until the
  // clock moves on. When another thread was faster, the exchange fails and loads its value into
  // expected.
  for (int expected = next;;) {
    int id = expected != 0 ? expected : static_cast<int>(GetTickCount() % 500 * 1000);
    if (id != 0 && next.compare_exchange_weak(expected, id + 1)) return id;
  }
}

ObjectStoreRequest makeCallMethodMessage(const std::string& objectName, const std::string& method,
                                         const Element* parameters) {
  int id = nextRequestId();
  XMLVisitor message(XMLVisitor::kCallMethod, id, objectName, method);
  // Stands in for missing parameters, so it must live until accept has run.
  const ListElem none;
  (parameters ? *parameters : none).accept(message);
  return {id, message.finish()};
}

static ObjectStoreRequest makeObserverMessage(XMLVisitor::Kind kind, const std::string& observer,
                                              const std::string& objectName, const std::string& event) {
  int id = nextRequestId();
  return {id, XMLVisitor(kind, id, objectName, event, observer).finish()};
}

ObjectStoreRequest makeAddObserverMessage(const std::string& observer, const std::string& objectName,
                                          const std::string& event) {
  return makeObserverMessage(XMLVisitor::kAddObserver, observer, objectName, event);
}

ObjectStoreRequest makeRemoveObserverMessage(const std::string& observer, const std::string& objectName,
                                             const std::string& event) {
  return makeObserverMessage(XMLVisitor::kRemoveObserver, observer, objectName, event);
}

ObjectStoreRequest makeHostSendJobMessage(const std::string& settings) {
  ListElem parameters;
  // makeEnterHostModeMessage sends the same kind of parameters without a string in front.
  parameters.appendString("HostSendJob");
  parameters.appendChild(makeScanParameters(settings));
  return makeCallMethodMessage("jobFactory", "create", &parameters);
}

ObjectStoreRequest makeEnterHostModeMessage(const std::string& settings) {
  ListElem parameters;
  parameters.appendChild(makeScanParameters(settings));
  return makeCallMethodMessage("system", "enterHostUSBSendMode", &parameters);
}

ObjectStoreRequest makeExitHostModeMessage() {
  return makeCallMethodMessage("system", "exitHostUSBSendMode");
}

std::string makeObserverName(DWORD id) {
  return std::to_string(id) + "_Observer";
}

}  // namespace kiv
