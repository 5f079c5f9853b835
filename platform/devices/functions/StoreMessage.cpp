#include "platform/devices/functions/StoreMessage.h"

namespace platform {
namespace {

constexpr char kDeclaration[] = "<?xml version=\"1.0\"?>\r\n";

/// Takes what stands in front of `end` off the text. False when it does not begin with `begin`, or has no end.
bool cut(std::string& text, const std::string& begin, const std::string& end, std::string& part) {
  size_t size = text.find(end, begin.size());
  if (!text.starts_with(begin) || size == std::string::npos) return false;
  part = text.substr(begin.size(), size - begin.size());
  text.erase(0, size + end.size());
  return true;
}

std::string argument(const std::string& name, const std::string& value) {
  return "  <arg name=\"" + name + "\">" + value + "</arg>\r\n";
}

}  // namespace

std::optional<StoreRequest> StoreRequest::parse(const std::string& text) {
  StoreRequest request;
  std::string rest = text, elements;
  const std::string method = std::string(kDeclaration) + "<method name=\"", last = "</method>\r\n";
  if (!cut(rest, method, "\" requestID=\"", request.kind) || !cut(rest, "", "\">\r\n", request.number) ||
      request.number.find_first_not_of("0123456789") != std::string::npos ||
      !cut(rest, "  <arg name=\"objName\">", "</arg>\r\n", request.object))
    return std::nullopt;
  bool isRight = request.kind == "callMethod"
                     ? cut(rest, "  <arg name=\"method\">", "</arg>\r\n", request.subject) &&
                           cut(rest, "  <arg name=\"params\">\r\n", "\r\n</arg>\r\n", elements)
                     : cut(rest, "  <arg name=\"event\">", "</arg>\r\n", request.subject) &&
                           cut(rest, "  <arg name=\"observer\">", "</arg>\r\n", request.observer);
  return isRight && rest == last ? std::optional(request) : std::nullopt;
}

std::string storeAnswer(const std::string& kind, const std::string& number, const std::string& element) {
  return kDeclaration + ('<' + kind) + " requestID=\"" + number + "\">\r\n  " + element + "\r\n</" + kind +
         ">\r\n";
}

std::string storeEvent(const std::string& observer, const std::string& object, const std::string& event,
                       const std::string& element) {
  return kDeclaration + std::string("<method name=\"event\">\r\n") + argument("observer", observer) +
         argument("objName", object) + argument("event", event) + argument("data", element) + "</method>\r\n";
}

std::string textElement(const std::string& text) {
  return "<StringElem>" + text + "</StringElem>";
}

}  // namespace platform
