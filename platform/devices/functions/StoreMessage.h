#pragma once
// What a Bpd scanner and its host tell each other, as texts whose lines end in CR LF:
//
//   <?xml version="1.0"?>
//   <method name="callMethod" requestID="37001">
//     <arg name="objName">system</arg>
//     <arg name="method">exitHostUSBSendMode</arg>
//     <arg name="params">                               elements; only calls have them
//     ...
//   </arg>
//   </method>
//
//   <response requestID="37001">                        or <exception requestID="37001">
//     <IntegerElem>0</IntegerElem>
//   </response>

#include <optional>
#include <string>

namespace platform {

struct StoreRequest {
  std::string kind;    // callMethod, addObserver, removeObserver
  std::string number;  // which the answer repeats
  std::string object;
  std::string subject;  // the method, or the event that an observer is for
  std::string observer = {};

  /// Nothing when it is not written as hosts write it.
  static std::optional<StoreRequest> parse(const std::string& text);
};

/// `element` is what the host gets, "<IntegerElem>0</IntegerElem>".
std::string storeAnswer(const std::string& kind, const std::string& number, const std::string& element);
std::string storeEvent(const std::string& observer, const std::string& object, const std::string& event,
                       const std::string& element);
std::string textElement(const std::string& text);

}  // namespace platform
