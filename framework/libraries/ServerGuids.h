#pragma once
#include <windows.h>

#include <string>

namespace kiv {

/// The ids under which host and clients find each other: each product has its own, in its key "Runtime".
struct ServerGuids {
  // Until they are read they name nothing.
  static constexpr GUID kNobody(BYTE tail) {
    return {0xFFFFFFFF, 0xFFFF, 0xFFFF, {0xFF, 0xFF, tail, tail, tail, tail, tail, tail}};
  }
  GUID serverInterface = kNobody(0xF0);  // IKiv; "ServerIID"
  GUID serverClass = kNobody(0xF2);      // the host's object; "ServerCLSID"
  GUID eventSink = kNobody(0xF3);        // IEvents; "EventSinkIID"

  /// Read when they are first asked for. Raises a Win32Exception when one is missing or is no GUID.
  static const ServerGuids& getInstance();
  /// Has them read anew.
  static void destroyInstance();
};

/// For those who go on without: what could not be read names nothing.
ServerGuids getServerGuids();

// The texts as they stand there; a missing one is also noted in the product's log, since there may be no logger
// yet. Raise a Win32Exception with the registry's code.

std::string getServerCLSID();
std::string getServerIID();
std::string getEventsIID();

/// Answers 0, or 499 for a text that is no GUID.
int stringToGUID(const std::string& text, GUID& guid);

}  // namespace kiv
