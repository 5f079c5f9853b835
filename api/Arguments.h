#pragma once
// The arguments that the public calls take, a type each: what it is in C, how it travels between processes,
// who refuses it when it is missing, and its name in traces. Calls.h puts them together.

#include <algorithm>
#include <string>

#include "api/Callbacks.h"

namespace kiv::api {

/// How an argument gets from the caller to the system library in another process, and back.
enum class Travel {
  kNumber,
  kText,     // up to its NUL; may be null
  kBytes,    // as many as the next argument says
  kBuffer,   // comes back filled; as large as the next argument says
  kResult,   // a number that comes back
  kInOut,    // one that goes there, too
  kDevices,  // the callback stays here, and is called for each handle in the list that comes back
  kWindows,  // the same for Windows printers
  kEvents,   // the callback stays here; an event sink goes
  kNowhere,  // is not used by anybody
};

/// Who refuses the argument when it is null or 0. The client library looks first, so what it lets pass is
/// answered by the system library, in the other process.
enum Side { kNobody = 0, kSystem = 1, kClient = 2, kBoth = 3 };

/// The order in which arguments are looked at.
enum class Turn { kFirst, kSecond, kLast };

template <class T, Travel travel, Side refuser = kNobody>
struct Argument {
  using Type = T;
  static constexpr Travel kTravel = travel;
  static constexpr Side kRefuser = refuser;

  // What derived arguments may say otherwise.

  static constexpr int kRefusal = ERROR_INVALID_PARAMETER;
  static constexpr Turn kTurn = Turn::kSecond;
  static constexpr bool kIsSize = false;
  static constexpr bool kIsClient = false;
  static constexpr bool kIsOwnClient = false;
  /// Goes before the value in the trace of a call's begin or end; null hides the value there.
  static constexpr const char* kBegin = nullptr;
  static constexpr const char* kEnd = nullptr;
  static constexpr bool kIsSecret = false;
};

/// Negative ones are refused by everybody.
template <Side refuser>
struct SizeArgument : Argument<LONG, Travel::kNumber, refuser> {
  static constexpr bool kIsSize = true;
};

template <class Token>
constexpr int refuse(Side side, typename Token::Type value) {
  if constexpr (Token::kIsSize)
    if (value < 0) return ERROR_INVALID_PARAMETER;
  return (Token::kRefuser & side) && value == typename Token::Type{} ? Token::kRefusal : ERROR_SUCCESS;
}

// Who calls, and for which device.

/// A call acts in its client's name: the host takes only an id that came through the same connection. Ids are easily
/// guessed, and nobody shall write into another one's document.
template <Side refuser>
struct ClientArgument : Argument<LONG, Travel::kNumber, refuser> {
  static constexpr bool kIsClient = true;
  static constexpr bool kIsOwnClient = true;
};
struct ClientId : ClientArgument<kNobody> {};
/// For calls that are everybody's, among them the cancel of a print job: status windows live by it.
struct AnyClientId : ClientId {
  static constexpr bool kIsOwnClient = false;
};
struct NonzeroClientId : ClientArgument<kBoth> {};
struct NonzeroClientIdInSystem : ClientArgument<kSystem> {};
struct NonzeroClientIdInClient : ClientArgument<kClient> {};
struct NewClientId : Argument<LONG*, Travel::kInOut, kBoth> {};

struct Handle : Argument<DWORD, Travel::kNumber, kSystem> {
  static constexpr int kRefusal = ERROR_INVALID_HANDLE;
  static constexpr Turn kTurn = Turn::kFirst;
};
struct HandleAtLast : Handle {
  static constexpr Turn kTurn = Turn::kLast;
};

// Texts.

#define KIV_TEXT(name, refuser, begin, end)                     \
  struct name : Argument<const char*, Travel::kText, refuser> { \
    static constexpr const char *kBegin = begin, *kEnd = end;   \
  }
KIV_TEXT(Transport, kBoth, nullptr, " transport=");
KIV_TEXT(Filter, kNobody, nullptr, nullptr);
KIV_TEXT(PortName, kBoth, " portname=", " name=");
KIV_TEXT(DeviceName, kBoth, " deviceName= ", " name=");
KIV_TEXT(CheckedPortName, kBoth, nullptr, nullptr);
KIV_TEXT(Computer, kNobody, nullptr, nullptr);
KIV_TEXT(DiscoveryParameters, kNobody, nullptr, nullptr);
KIV_TEXT(Defaults, kBoth, nullptr, " defaults=");
KIV_TEXT(Key, kBoth, nullptr, " key=");
KIV_TEXT(Text, kBoth, nullptr, " value=");
KIV_TEXT(PrintObject, kBoth, nullptr, " printObject=");
KIV_TEXT(MachineName, kBoth, nullptr, nullptr);
KIV_TEXT(DocumentName, kBoth, nullptr, nullptr);
KIV_TEXT(UserName, kBoth, nullptr, nullptr);
KIV_TEXT(JobParameters, kNobody, nullptr, nullptr);
KIV_TEXT(Plugin, kBoth, nullptr, " transport=");
#undef KIV_TEXT

/// Travels as the bytes that the next argument counts, and may lack its NUL.
struct CountedText : Argument<const char*, Travel::kBytes, kBoth> {
  static constexpr const char* kEnd = " value=";
};
/// The same for a property of this computer, the PIN among them.
struct HostText : CountedText {
  static constexpr bool kIsSecret = true;
};
/// Below 1 the text has its NUL.
struct TextLength : Argument<LONG, Travel::kNumber> {};

/// The text may end before its length.
inline std::string readText(const char* text, LONG length) {
  return length < 1 ? std::string(text) : std::string(text, std::find(text, text + length, '\0'));
}

// Numbers.

#define KIV_NUMBER(name, type, refuser, begin, end)           \
  struct name : Argument<type, Travel::kNumber, refuser> {    \
    static constexpr const char *kBegin = begin, *kEnd = end; \
  }
KIV_NUMBER(SpoolerJobId, LONG, kNobody, nullptr, " spoolerJobId=");
KIV_NUMBER(Number, LONG, kNobody, nullptr, " value=");
KIV_NUMBER(NonzeroNumber, LONG, kSystem, nullptr, " value=");
KIV_NUMBER(Category, LONG, kNobody, nullptr, " category=");
#undef KIV_NUMBER
/// One bit for each kind of event; traced as its four bytes.
struct Mask : Argument<LONG, Travel::kNumber> {
  static constexpr const char* kEnd = " mask=";
};

// Bytes and buffers, each followed by its size, and buffers by the length of what they were filled with.

struct Data : Argument<const BYTE*, Travel::kBytes, kBoth> {};
struct DataSize : SizeArgument<kBoth> {
  static constexpr const char* kBegin = " bufferSize=";
};
struct Request : Argument<const BYTE*, Travel::kBytes, kBoth> {};
struct Bytes : Argument<const BYTE*, Travel::kBytes, kBoth> {
  static constexpr const char* kEnd = " value=";
};
struct Reply : Argument<BYTE*, Travel::kBuffer, kBoth> {};
struct Cache : Argument<BYTE*, Travel::kBuffer, kBoth> {
  static constexpr const char* kEnd = " cache=";
};
struct ByteBuffer : Argument<BYTE*, Travel::kBuffer, kBoth> {
  static constexpr const char* kEnd = " value=";
};
struct TextBuffer : Argument<char*, Travel::kBuffer, kBoth> {
  static constexpr const char* kEnd = " value=";
};
struct HostBuffer : Argument<char*, Travel::kBuffer, kBoth> {};
struct WideBuffer : Argument<char16_t*, Travel::kBuffer, kBoth> {
  static constexpr const char* kEnd = " value=";
};
struct DefaultsBuffer : Argument<char*, Travel::kBuffer, kBoth> {
  static constexpr const char* kEnd = " default=";
};

struct Size : SizeArgument<kBoth> {};
struct SizeInSystem : SizeArgument<kSystem> {};
struct SizeInClient : SizeArgument<kClient> {};
struct SizeOrNothing : SizeArgument<kNobody> {};
struct RequestSize : SizeArgument<kBoth> {};
struct RequestSizeOrNothing : SizeArgument<kNobody> {};

// Numbers that come back.

#define KIV_RESULT(name, type, travel, end)              \
  struct name : Argument<type*, Travel::travel, kBoth> { \
    static constexpr const char* kEnd = end;             \
  }
KIV_RESULT(Length, LONG, kInOut, nullptr);
KIV_RESULT(HostLength, LONG, kInOut, " value=");
KIV_RESULT(Written, LONG, kInOut, " bytesWritten=");
KIV_RESULT(FoundHandle, DWORD, kInOut, " handle=");
KIV_RESULT(FoundNumber, LONG, kInOut, " value=");
KIV_RESULT(PrinterState, LONG, kInOut, " state=");
KIV_RESULT(ScannerState, LONG, kInOut, nullptr);
KIV_RESULT(HidState, LONG, kInOut, ", state=");
#undef KIV_RESULT

// Functions of the client.

struct EachDevice : Argument<EnumPrintersCallback*, Travel::kDevices, kBoth> {};
struct EachWindowsPrinter : Argument<EnumWindowsCallback*, Travel::kWindows, kBoth> {};
struct OnAlert : Argument<AlertCallback*, Travel::kEvents, kBoth> {};
struct OnNotification : Argument<NotificationCallback*, Travel::kEvents, kBoth> {};
struct OnAsyncData : Argument<AsyncDataCallback*, Travel::kEvents, kClient> {};
struct OnReport : Argument<ReportCallback*, Travel::kEvents, kClient> {};
struct Unused : Argument<const void*, Travel::kNowhere> {};

// What events bring besides: whoever calls the client's function has looked at them.

struct EventKind : Argument<LONG, Travel::kNumber> {};
struct EventId : Argument<LONG, Travel::kNumber> {};
struct EventValue : Argument<LONG, Travel::kNumber> {};
struct Event : Argument<const BYTE*, Travel::kBytes> {};

}  // namespace kiv::api
