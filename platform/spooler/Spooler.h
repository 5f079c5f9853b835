#pragma once
// The road from everybody to the program `spoolsv`: each call is a conversation of its own, also when a monitor makes
// it from inside a call of the spooler.
//
//   request   number text...      answer   code, and behind a 0 what was asked for
//
// Any request may be answered with 1723: the caller's account has as many conversations as it may, and its turn comes
// when one of them ends. SpoolerCall asks again until then.
//
//   kPrint      printer document type      0, job; then the document in frames, an empty one at its end; then code,
//                                          job. The code comes earlier when something goes wrong
//   kRead       printer job                0, size; then any number of times: place (64 bits), size; 0, bytes
//   kPages      printer job count          the print processor will print so many
//   kJobs       printer job                a job record for each that fits; "" and 0 fit all
//   kFollow     job                        a job record, another at each change, until nothing will change it any more
//   kSetJob     printer job command
//   kPorts                                 a port record for each
//   kMonitors                              a monitor record for each
//   kAddMonitor name library
//   kDeleteMonitor name
//   kAddPort    monitor
//   kXcv        object access              0; then commands: command (UTF-16), input, size of the output; each answered
//                                          with code, status, size needed, output
//   kLookAgain                             printers have changed in the registry
//   kHandOver   share ticket document machine type      from another computer's spooler; spoolsv/HandOver.h tells it

#include <sys/types.h>

#include <optional>

#include "platform/base/Inner.h"
#include "platform/include/winspool.h"
#include "platform/sockets/Conversation.h"
#include "platform/sockets/Message.h"

namespace platform {

inline constexpr char kSpooler[] = "spooler";

enum class SpoolerRequest : uint32_t {
  kPrint = 1,
  kJobs,
  kFollow,
  kSetJob,
  kPorts,
  kMonitors,
  kAddMonitor,
  kDeleteMonitor,
  kAddPort,
  kXcv,
  kLookAgain,
  kHandOver,
  kRead,
  kPages
};

inline constexpr DWORD kNotYourTurn = 1723;

/// The most that the spooler hears at once, or tells of a document: any account may call a thousand times. A request,
/// the first word of a call, is shorter still.
inline constexpr size_t kLongestPiece = 1 << 20, kLongestRequest = 64 << 10;

/// A conversation with the spooler.
class PLATFORM_INNER SpoolerCall {
public:
  template <class... Parts>
  explicit SpoolerCall(SpoolerRequest request, const Parts&... parts)
      : SpoolerCall(Message(static_cast<uint32_t>(request), parts...)) {}

  /// With the spooler of the computer of that name, before anything is said. That one may fall silent without going,
  /// so nothing waits for it longer than half a minute. The code is 0, or says why it cannot be reached.
  static SpoolerCall to(const std::string& computer);

  /// What the spooler has answered last; 1722 when it does not run, 1726 when it has gone meanwhile.
  DWORD code() const { return code_; }
  /// Behind the code.
  MessageReader answer() const { return MessageReader(std::string_view(answer_).substr(sizeof(DWORD))); }

  /// Says something and waits for the answer; answers its code.
  DWORD say(const Message& message);
  /// Without an answer. False when the spooler has gone.
  bool send(std::string_view frame) { return conversation_.send(frame); }
  /// The next answer to what was said before; answers its code.
  DWORD receive();
  /// Whether receive() would not wait.
  bool isAnswered() const;
  /// Has something to read then: for who waits for several.
  int file() const { return conversation_.file(); }

private:
  explicit SpoolerCall(const Message& request);
  explicit SpoolerCall(Conversation conversation) : conversation_(std::move(conversation)) {}

  Conversation conversation_;
  DWORD code_ = RPC_S_SERVER_UNAVAILABLE;
  DWORD patience_ = INFINITE;
  std::string answer_ = std::string(sizeof(DWORD), '\0');
};

/// How far a document is.
///
///   queued --> printing --> sent --> printed         error: EndDocPort has come back, but no mark from the monitor
///     ^           |   \                              deleting: cancelled, but a call of the monitor still runs
///     +- restart -+    +--> error, deleting --> cancelled
enum class JobState : uint32_t { kQueued, kPrinting, kSent, kPrinted, kError, kDeleting, kCancelled };

/// An account without rights: for documents from other computers, whose users are strangers here.
inline constexpr uid_t kNobody = 65534;

struct PLATFORM_INNER JobRecord {
  uint64_t number = 0;  // counts on for ever; the job's id is made of it
  JobState state = JobState::kQueued;
  bool isHeld = false;
  DWORD trouble = 0;  // the code that keeps the document from going on
  std::string printer, document, user, machine;
  uint64_t size = 0, sent = 0;
  SYSTEMTIME submitted{};
  std::string datatype = "RAW";
  DWORD pages = 0, printedPages = 0;  // as far as they are known
  /// The printer may have a part of it. Of a drawn document only whole pages count as sent, and a photo has but one.
  bool hasBegun = false;
  /// With whose rights its print processor works on it. Only the spooler knows.
  uid_t account = kNobody;

  DWORD id() const { return static_cast<DWORD>((number - 1) % 65535 + 1); }

  static auto fields(auto& job) {
    return std::tuple_cat(oldFields(job), std::tie(job.datatype, job.pages, job.printedPages, job.hasBegun));
  }
  static auto oldFields(auto& job) {
    return std::tie(job.number, job.state, job.isHeld, job.trouble, job.printer, job.document, job.user,
                    job.machine, job.size, job.sent, job.submitted);
  }
};

/// As the first spoolers knew it: so it stands in files, and so other computers hear of it.
struct OldJobRecord : JobRecord {
  static auto fields(auto& job) { return oldFields(job); }
};

// What the spooler says itself in `trouble` of a document that prints and does not move, while its monitor says
// nothing: the printer takes no data, or it is not there.
inline constexpr DWORD kStandsStill = WAIT_TIMEOUT;
inline constexpr DWORD kPrinterIsAway = ERROR_FILE_NOT_FOUND;

// Of one that was sent when its spooler ended: whether it was printed nobody will hear any more.
inline constexpr DWORD kEndNotHeard = ERROR_NO_DATA;

// Of one that is queued, but for no printer that there is; and of one whose port is kept by a document that was held in
// its middle.
inline constexpr DWORD kPrinterDeleted = 1905;
inline constexpr DWORD kBehindAPausedOne = 3009;

/// And of one that its print processor cannot make ready for the printer: the process has ended in the middle.
inline constexpr DWORD kProcessorHasDied = 1067;

/// What keeps the document from going on, as people are told; empty when nothing does.
PLATFORM_INNER std::string explain(const JobRecord& job);

struct PortRecord {
  std::string name, monitor, description;
  DWORD type = 0;

  static auto fields(auto& port) { return std::tie(port.name, port.monitor, port.description, port.type); }
};

struct MonitorRecord {
  std::string name, library;
  DWORD code = 0;  // of what went wrong

  static auto fields(auto& monitor) { return std::tie(monitor.name, monitor.library, monitor.code); }
};

}  // namespace platform
