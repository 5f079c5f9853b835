#pragma once
// What a scanner sends back: replies and events of its object store, and the markers between its image data.
// A reply with a bad number raises the Win32Exception of StringToi.

#include <windows.h>

#include <optional>

#include "protocols/xml/Element.h"

namespace kiv {

enum class MessageType { kNone, kResponse, kMethod, kException, kScanData };

std::string messageTypeName(MessageType type);

struct ObjectStoreReply {
  MessageType type = MessageType::kNone;
  int id = 0;        // of the request, in a response or an exception
  std::string text;  // the result, in a response that has one as text
};

/// Tells what a received block is. Only blocks of at most 10,000 bytes that begin with "<?" are messages;
/// what is neither response nor exception is a method, such as an event.
ObjectStoreReply getMessageType(std::string_view block);
/// The same for what is known to be a message.
ObjectStoreReply parseReply(std::string_view message);

/// A response's result as a number, or one of these.
int parseResponse(std::string_view message);
constexpr int kAnsweredByException = -500000;
constexpr int kNoTextResult = -500001;
constexpr int kNoReply = -500002;

/// Everything is empty that the message does not have.
struct EventMessage {
  std::string observer;
  std::string objectName;
  std::string event;
  std::string detail;  // the data of the system's events, the source of a scanned page, else the job's state
  std::string jobType;
};
EventMessage parseEventMessage(std::string_view message);

struct ScanEvent {
  enum Code {
    kUnknown = 0,
    kMessage = 200,  // the block is an object-store message
    kScanData = 0x1064,
    kJobStart = 0x2001,
    kJobEnd = 0x2002,
    kPageStart = 0x2003,
    kPageEnd = 0x2004,
  };

  std::string name;
  Code code = kUnknown;
  size_t end = 0;  // where the data behind the marker begins
};

/// The marker of a block of scan data: "<Page.End>" and the like within the first 32 bytes.
std::optional<ScanEvent> parseScanEvent(std::string_view block);

/// Null when there is no element, or no such child.
const Element* findChild(const Element* element, const std::string& name);
/// Empty when there is no such child, or when it has no text.
std::string findChildText(const Element* element, const std::string& name);

}  // namespace kiv
