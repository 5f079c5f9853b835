#pragma once
#include <algorithm>
#include <string_view>
#include <tuple>

#include "api/Calls.h"
#include "framework/base/StringBuilder.h"

namespace kiv {

/// What the log says of a method of CoKiv that has met an exception, in the spelling that its readers know:
///
///   CoKiv::closePrinter() handle=8193 exception=8
template <class Call, class... Values>
std::string getFailureLine(DWORD code, const Values&... values) {
  auto isAny = [](std::initializer_list<std::string_view> methods) {
    return std::ranges::count(methods, Call::kMethod) > 0;
  };
  StringBuilder line("CoKiv::");
  line << Call::kMethod
       << (isAny({"setClientInfo", "cancelJobScanner"})                              ? ": "
           : isAny({"registerForNotificationsHid", "unregisterForNotificationsHid"}) ? "(): "
                                                                                     : "()");
  auto subject = std::get<1>(std::tie(values...));  // what follows the client's id
  if constexpr (std::is_same_v<decltype(subject), DWORD>) {
    if (!isAny({"openPrinter"})) line << " handle=" << subject;
  } else {
    std::string text = subject ? subject : "";
    if (isAny({"enumSpecificPrinter", "validatePortName", "enumSpecificHid"})) line << " portName=" << text;
    if (isAny({"getDiscoveryDefaults", "setDiscoveryDefaults"})) line << " transport=" << text;
    if (isAny({"setClientInfo"})) line << " key=" << text;
  }
  return (line << " exception=" << code).str();
}

}  // namespace kiv
