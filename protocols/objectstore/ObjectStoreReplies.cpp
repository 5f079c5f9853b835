/*
 * Turns what a scanner sends into types, ids, results and events. getMessageType screens a block
 * and hands it to parseReply, which parseResponse also uses to reduce a reply to one number;
 * parseEventMessage and parseScanEvent read events and markers on their own. Children are looked
 * up through findChild and findChildText, which turn a missing one into null or an empty text, so
 * the parsers need no checks for it.
 */
#include "protocols/objectstore/ObjectStoreReplies.h"

#include <cstdlib>

#include "framework/base/Exception.h"
#include "protocols/xml/XMLMessageReader.h"

namespace kiv {

std::string messageTypeName(MessageType type) {
  switch (type) {
    case MessageType::kResponse:
      return "Response";
    case MessageType::kMethod:
      return "Method";
    case MessageType::kException:
      return "Exception";
    case MessageType::kScanData:
      return "Scan Data";
    default:
      return "unknown message type " + std::to_string(static_cast<int>(type));
  }
}

ObjectStoreReply getMessageType(std::string_view block) {
  constexpr size_t kLongest = 10000;
  return block.starts_with("<?") && block.size() <= kLongest ? parseReply(block) : ObjectStoreReply();
}

ObjectStoreReply parseReply(std::string_view message) {
  XMLMessageReader reader;
  // A bad number is raised from here, since findChildText catches that exception.
  if (!reader.parse(message)) return {};
  std::string type = findChildText(reader.root(), "messageType");
  // Id 0 belongs to no request, as nextRequestId never gives it.
  if (type != "response" && type != "exception") return {MessageType::kMethod, 0, ""};
  std::string id = findChildText(reader.root(), "requestID");
  ObjectStoreReply reply{MessageType::kException, static_cast<int>(std::strtoul(id.c_str(), nullptr, 10)),
                         ""};
  if (type == "response") {
    reply.type = MessageType::kResponse;
    reply.text = findChildText(reader.root(), "result");
  }
  return reply;
}

int parseResponse(std::string_view message) {
  ObjectStoreReply reply = parseReply(message);
  if (reply.type == MessageType::kException) return kAnsweredByException;
  if (reply.type != MessageType::kResponse) return kNoReply;
  // A text that is no number gives 0: "job1" is 0, "5" is 5.
  return reply.text.empty() ? kNoTextResult : std::atoi(reply.text.c_str());
}

EventMessage parseEventMessage(std::string_view message) {
  XMLMessageReader reader;
  if (!reader.parse(message)) return {};
  const Element* root = reader.root();
  const Element* data = findChild(root, "data");
  EventMessage event{findChildText(root, "observer"), findChildText(root, "objName"),
                     findChildText(root, "event"), "", findChildText(data, "job type")};
  if (event.objectName == "system") {
    event.detail = findChildText(root, "data");
  } else {
    // Without data in the message the pointer is null, and the detail stays empty.
    event.detail = findChildText(data, event.event == "pageScanned" ? "source" : "state");
  }
  return event;
}

std::optional<ScanEvent> parseScanEvent(std::string_view block) {
  static constexpr struct {
    const char* name;
    ScanEvent::Code code;
  } kMarkers[] = {
      {"Job.Start", ScanEvent::kJobStart},   {"Job.End", ScanEvent::kJobEnd},
      {"Page.Start", ScanEvent::kPageStart}, {"Page.End", ScanEvent::kPageEnd},
      {"Scan.Data", ScanEvent::kScanData},
  };
  // The 32 bytes include both brackets, so a name has at most 30 characters.
  block = block.substr(0, 32);
  size_t begin = block.find('<'), end = block.find('>');
  // Without a '<', begin is npos and so greater than end, which covers that case too.
  if (end == block.npos || begin > end) return std::nullopt;

  // In "..<Scan.Data>" the '>' is at 12, so the data begins at 13.
  ScanEvent event{std::string(block.substr(begin + 1, end - begin - 1)), ScanEvent::kUnknown, end + 1};
  if (event.name.starts_with('?')) event.code = ScanEvent::kMessage;
  for (const auto& marker : kMarkers) {
    if (event.name == marker.name) event.code = marker.code;
  }
  return event;
}

const Element* findChild(const Element* element, const std::string& name) {
  try {
    return element ? &element->getChildRaw(name) : nullptr;
  } catch (const Win32Exception&) {
    return nullptr;
  }
}

std::string findChildText(const Element* element, const std::string& name) {
  try {
    const Element* child = findChild(element, name);
    return child ? child->stringValue() : "";
  } catch (const Win32Exception&) {
    return "";
  }
}

}  // namespace kiv
