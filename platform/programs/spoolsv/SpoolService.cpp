/*
 * Serves the programs and other spoolers that call. Each conversation gets a thread, its first
 * message names the request, and serve then sends a single answer or hands the conversation to a
 * method that keeps talking. Documents pass through receive into jobs_, and lookAfterPort sees to
 * it that a port has one thread, which prints them with monitors_. mutex_ guards both the set of
 * ports that have a thread and the tickets of documents being handed over. The threads are
 * detached and use this object, so it has to outlive them.
 */
#include "platform/programs/spoolsv/SpoolService.h"

#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <map>
#include <optional>
#include <system_error>
#include <thread>
#include <utility>

#include "platform/base/LastError.h"
#include "platform/base/Root.h"
#include "platform/programs/spoolsv/HandOver.h"
#include "platform/programs/spoolsv/LocalPort.h"
#include "platform/programs/spoolsv/PortPrinter.h"
#include "platform/programs/spoolsv/PortTarget.h"
#include "platform/security/Accounts.h"
#include "platform/text/CodePage.h"

namespace platform {
namespace {

std::string machine() {
  char name[MAX_COMPUTERNAME_LENGTH + 1];
  DWORD size = sizeof name;
  return GetComputerNameA(name, &size) ? std::string("\\\\") + name : "";
}

bool isSame(std::string_view one, std::string_view other) {
  return foldCase(one) == foldCase(other);
}

// Monitors run inside the spooler, so a connection from its own process id marks the caller as one
// of them. If the question fails, the caller is not.
bool isOfThisProcess(const Conversation& conversation) {
  ucred peer{};
  socklen_t size = sizeof peer;
  return getsockopt(conversation.file(), SOL_SOCKET, SO_PEERCRED, &peer, &size) == 0 && peer.pid == getpid();
}

/// Whoever calls says at once what he wants. Until he begins the machine's own time counts: a test lets the
/// computer's fly.
std::optional<std::string> hearRequest(Conversation& conversation) {
  constexpr int kPatience = 10'000;
  pollfd word{conversation.file(), POLLIN, 0};
  // Silence for ten seconds ends the call here; once the first bytes are there, receive gets a
  // deadline of its own for the rest.
  if (poll(&word, 1, kPatience) <= 0) return std::nullopt;
  return conversation.receive(Deadline(kPatience), kLongestRequest);
}
/// What he says after that, in his own time.
std::optional<std::string> hearNext(Conversation& conversation) {
  return conversation.receive(Deadline(INFINITE), kLongestPiece);
}

// These keep their thread for as long as the caller likes, so serve counts them against a second
// limit.
bool isLasting(SpoolerRequest request) {
  constexpr SpoolerRequest kLasting[] = {SpoolerRequest::kPrint, SpoolerRequest::kHandOver,
                                         SpoolerRequest::kFollow, SpoolerRequest::kRead,
                                         SpoolerRequest::kXcv};
  return std::ranges::find(kLasting, request) != std::end(kLasting);
}

constexpr char kRaw[] = "RAW";

/// Everything but ready printer data needs a print processor; on a computer that shares the printer, that one has it.
bool canPrint(const PrinterSettings& printer, const std::string& datatype) {
  return isSame(datatype, kRaw) || SharePort(printer.port) || !processorOf(printer).empty();
}

/// Adds what the list of documents cannot know. Thousands may wait for the same printer, so one of these serves a whole
/// list.
class Reasons {
public:
  explicit Reasons(JobList& jobs) : jobs_(jobs) {}

  JobRecord operator()(JobRecord job) {
    // A trouble that the list already knows is kept; only a queued document without one gets a
    // reason from here.
    if (job.state == JobState::kQueued && !job.trouble) job.trouble = whyItWaits(job);
    // Without its cable or switched off, a printer takes no data either; on a USB port one can tell.
    if (job.trouble == kStandsStill && isAway(portOf(job.printer).value_or(""))) job.trouble = kPrinterIsAway;
    return job;
  }

private:
  DWORD whyItWaits(const JobRecord& job) {
    // This reference has to survive pausedPorts(), which may add to ports_. A std::map leaves its
    // elements in place, where a vector would not.
    const std::optional<std::string>& port = portOf(job.printer);
    if (!port) return kPrinterDeleted;
    // A held document waits on its own account. The set has ports and not printers, so a paused
    // printer is also the reason for documents of others at its port.
    return !job.isHeld && pausedPorts().contains(*port) ? kBehindAPausedOne : 0;
  }
  /// Folded; none of a printer that has gone.
  const std::optional<std::string>& portOf(const std::string& printer) {
    // A printer is looked up once. One that is not found stays in the map without a port, so that
    // answer is remembered too.
    auto [known, isNew] = ports_.try_emplace(printer);
    if (PrinterSettings found; isNew && (found = findPrinter(printer))) known->second = foldCase(found.port);
    return known->second;
  }
  const std::set<std::string>& pausedPorts() {
    if (!paused_) {
      // The empty set is made first, so that "none is paused" is remembered as well.
      paused_.emplace();
      for (auto& printer : jobs_.findPausedPrinters()) paused_->insert(portOf(printer).value_or(""));
    }
    return *paused_;
  }
  static bool isAway(const std::string& port) {
    return isUsbPort(port) &&
           std::ranges::none_of(usbPorts(), [&](auto& present) { return isSame(present, port); });
  }

  JobList& jobs_;
  std::map<std::string, std::optional<std::string>> ports_;
  std::optional<std::set<std::string>> paused_;
};

}  // namespace

SpoolService::SpoolService(std::string folder)
    : jobs_(std::move(folder)), monitors_([this] { jobs_.lookAgain(); }) {}

void SpoolService::start() {
  // The threads that the next line begins work with these monitors.
  monitors_.loadAll();
  lookAfterPorts();
}

void SpoolService::lookAfterPorts() {
  // A set, since many documents may wait for the same printer and it needs looking up only once.
  std::set<std::string> printers;
  for (auto& job : jobs_.find("", 0)) {
    // One that has its turn now may be queued again, for the port that its printer has been put on meanwhile.
    bool isOver = job.state == JobState::kPrinted || job.state == JobState::kCancelled;
    if (!isOver) printers.insert(job.printer);
  }
  for (auto& printer : printers) lookAfterPort(printer);
}

void SpoolService::lookAfterPort(const std::string& printer) {
  // Folded, so that "usb001" and "USB001" share one thread. A printer that has gone has no port,
  // and nothing is started.
  std::string port = foldCase(findPrinter(printer).port);
  std::lock_guard lock(mutex_);
  // The port is entered before its thread exists and under the lock, so two callers at once cannot
  // start two threads for it.
  if (port.empty() || !ports_.insert(port).second) return;
  try {
    std::thread([=, this] { PortPrinter(port, jobs_, monitors_).run(); }).detach();
  } catch (const std::system_error&) {
    perror("spoolsv: no thread for a port");  // its documents wait until somebody calls
    // If it stayed in the set, the port would count as served and no later call would try again.
    ports_.erase(port);
    lacksThread_ = true;
  }
}

void SpoolService::welcome(Conversation conversation) {
  if (!conversation.isOpen()) return;
  auto place = all_.admit(conversation.user());
  if (!place) return void(conversation.send(Message(kNotYourTurn).bytes()));
  try {
    // The place moves into the thread and is given back when the call ends. If no thread can be
    // made, the place and the conversation go with the function object.
    std::thread([this, place = std::move(place), conversation = std::move(conversation)]() mutable {
      try {
        serve(std::move(conversation));
      } catch (const std::exception& error) {
        // The machine is full: that ends this call, and not the spooler.
        fprintf(stderr, "spoolsv: a call broke off: %s\n", error.what());
      }
    }).detach();
  } catch (const std::system_error& error) {
    perror("spoolsv: no thread for a caller");  // who hears that the call broke off
  }
}

void SpoolService::serve(Conversation conversation) {
  auto request = hearRequest(conversation);
  if (!request) return;
  // The exchange lets one of several callers try again for all ports. If a thread is still
  // lacking, lookAfterPort sets the flag anew.
  if (lacksThread_.exchange(false)) lookAfterPorts();
  Caller caller{nameOfUser(conversation.user()), conversation.user(), conversation.isTrusted(),
                isOfThisProcess(conversation)};
  MessageReader reader(*request);
  const auto what = static_cast<SpoolerRequest>(reader.number());
  std::shared_ptr<void> place;
  // Comes on top of the place from welcome and is kept until serve returns.
  if (isLasting(what) && !(place = lasting_.admit(caller.account)))
    return void(conversation.send(Message(kNotYourTurn).bytes()));
  switch (what) {
    case SpoolerRequest::kPrint:
      return print(reader, conversation, caller);
    case SpoolerRequest::kHandOver:
      return takeOver(reader, conversation, caller);
    case SpoolerRequest::kFollow:
      return follow(reader.number(), conversation);
    case SpoolerRequest::kXcv:
      return runCommands(reader, conversation, caller);
    case SpoolerRequest::kRead:
      return read(reader, conversation, caller);
    default:
      // Takes the whole request and not the reader, since answer reads the number at its start
      // once more.
      conversation.send(answer(*request, caller).bytes());
  }
}

Message SpoolService::answer(std::string_view bytes, const Caller& caller) {
  MessageReader request(bytes);
  // An answer begins with a code, and entries follow it. Where there is nothing to list, the code
  // stands alone.
  Message found(uint32_t{ERROR_SUCCESS});
  auto code = [](DWORD code) { return Message(code); };
  auto what = static_cast<SpoolerRequest>(request.number());
  // kSetJob is not among these, since control decides by whose document it is.
  bool isForAdministrators = what == SpoolerRequest::kAddMonitor || what == SpoolerRequest::kDeleteMonitor ||
                             what == SpoolerRequest::kAddPort || what == SpoolerRequest::kPages;
  if (isForAdministrators && !caller.isAdministrator) return code(ERROR_ACCESS_DENIED);
  switch (what) {
    case SpoolerRequest::kJobs: {
      std::string printer = request.text();
      Reasons withReason(jobs_);
      for (auto& job : jobs_.find(printer, request.number())) found.add(withReason(job));
      break;
    }
    case SpoolerRequest::kSetJob:
      return code(control(request, caller));
    case SpoolerRequest::kPorts:
      for (auto& port : monitors_.ports()) found.add(port);
      break;
    case SpoolerRequest::kMonitors:
      for (auto& monitor : monitors_.all()) found.add(monitor);
      break;
    case SpoolerRequest::kAddMonitor: {
      std::string name = request.text(), library = request.text();
      return code(request.isWhole() ? monitors_.add(name, library) : ERROR_INVALID_PARAMETER);
    }
    case SpoolerRequest::kDeleteMonitor:
      return code(monitors_.remove(request.text()));
    case SpoolerRequest::kAddPort: {
      std::string name = request.text();
      // The reference in found keeps the monitor from being shut down during the call, even if
      // somebody removes it meanwhile.
      auto found = monitors_.find(name);
      if (!found.monitor) return code(found.code);
      auto function = found.monitor->table().pfnAddPort;
      if (!function) return code(ERROR_NOT_SUPPORTED);
      // The function wants text that it may change. The temporary lives until the call has
      // returned.
      bool isAdded = function(found.monitor->handle(), nullptr, nullptr, toUtf16(name).data());
      return code(isAdded ? ERROR_SUCCESS : GetLastError());
    }
    case SpoolerRequest::kPages: {
      std::string printer = request.text();
      DWORD id = request.number(), count = request.number();
      return code(request.isWhole() ? jobs_.setPages(printer, id, count) : ERROR_INVALID_PARAMETER);
    }
    case SpoolerRequest::kLookAgain:
      jobs_.lookAgain();
      lookAfterPorts();
      break;
    default:
      return code(ERROR_INVALID_PARAMETER);
  }
  // A malformed request gets the bare code, and whatever was collected for it is dropped.
  return request.isWhole() ? found : code(ERROR_INVALID_PARAMETER);
}

// A document belongs to who prints it; only monitors, which run with the spooler's rights, know how far it is.
DWORD SpoolService::control(MessageReader& request, const Caller& caller) {
  std::string printer = request.text();
  DWORD id = request.number(), command = request.number();
  // An id of 0 asks find for all documents, as in lookAfterPorts, but a command is for one.
  if (!request.isWhole() || id == 0) return ERROR_INVALID_PARAMETER;
  bool isMark = command == JOB_CONTROL_SENT_TO_PRINTER || command == JOB_CONTROL_LAST_PAGE_EJECTED;
  auto jobs = jobs_.find(printer, id);
  if (jobs.empty()) return ERROR_INVALID_PARAMETER;
  if (!caller.isAdministrator && (isMark || jobs[0].user != caller.user)) return ERROR_ACCESS_DENIED;
  DWORD code = jobs_.control(printer, id, command, caller.isMonitor);
  // The command may have given the document a turn again, and its port may have no thread yet. If
  // it has one, this does nothing.
  lookAfterPort(jobs[0].printer);
  return code;
}

void SpoolService::print(MessageReader& request, Conversation& conversation, const Caller& caller) {
  std::string name = request.text(), document = request.text(), type = request.text();
  PrinterSettings printer = findPrinter(name);
  if (type.empty()) type = kRaw;
  // The order matters: canPrint is asked only about a printer that was found.
  DWORD code = !request.isWhole()         ? ERROR_INVALID_PARAMETER
               : !printer                 ? ERROR_INVALID_PRINTER_NAME
               : !canPrint(printer, type) ? ERROR_INVALID_DATATYPE
                                          : ERROR_SUCCESS;
  if (code) return void(conversation.send(Message(code).bytes()));
  // User and account come from the connection and not from the message, so nobody prints under
  // another's name.
  JobRecord job{.printer = printer.name, .document = document, .user = caller.user, .machine = machine()};
  job.datatype = type;
  job.account = caller.account;
  receive(jobs_.begin(std::move(job)), conversation);
}

// Sends the code and the draft's id, takes pieces until an empty one comes, and then sends the
// result. Returns the id of the queued document, or 0 when none was queued. A draft that is not
// queued ends with this function.
DWORD SpoolService::receive(std::unique_ptr<JobList::Draft> draft, Conversation& conversation) {
  DWORD code = draft ? ERROR_SUCCESS : GetLastError();
  conversation.send(Message(code, draft ? draft->id() : 0).bytes());
  if (!draft) return 0;
  DWORD id = 0;
  for (;;) {
    auto bytes = hearNext(conversation);
    if (!bytes) return 0;  // who began it has gone in the middle: half a document is none
    if (bytes->empty()) break;
    if (code) continue;
    // Who sends it need not go on, and hears so at once. What he has sent until then is taken from him all the same.
    code = draft->write(*bytes);
    if (code) conversation.send(Message(code, id).bytes());
  }
  // The sender has heard of this failure already, in the loop, so no second message goes out.
  if (code) return 0;
  code = draft->queue(id);
  // The port's thread can begin at once, while the sender hears of success only after secure() has
  // returned.
  if (!code) lookAfterPort(draft->printer());
  if (!code) draft->secure();
  conversation.send(Message(code, id).bytes());
  return id;
}

void SpoolService::read(MessageReader& request, Conversation& conversation, const Caller& caller) {
  std::string printer = request.text();
  DWORD id = request.number();
  auto jobs = jobs_.find(printer, id);
  // jobs[0] may be read only after the first condition has ruled out an empty list.
  DWORD code = !request.isWhole() || id == 0 || jobs.empty()            ? ERROR_INVALID_PARAMETER
               : !caller.isAdministrator && jobs[0].user != caller.user ? ERROR_ACCESS_DENIED
                                                                        : ERROR_SUCCESS;
  // Opened with the spooler's rights, so the caller's own must have been checked before.
  Descriptor data = code ? Descriptor() : jobs_.open(jobs[0].number);
  if (!code && !data) code = ERROR_FILE_NOT_FOUND;
  conversation.send(Message(code, code ? 0 : jobs[0].size).bytes());
  if (code) return;
  while (auto bytes = hearNext(conversation)) {
    MessageReader wish(*bytes);
    uint64_t place = wish.longNumber();
    // A wish for more than kLongestPiece gets a shorter piece, so the caller has to go by the
    // length that comes back.
    std::string piece(std::min<size_t>(wish.number(), kLongestPiece), '\0');
    // Each wish names its place, so no position is kept between them. Behind the end pread gives
    // 0, which is answered as success with an empty piece.
    ssize_t size = pread(data, piece.data(), piece.size(), static_cast<off_t>(place));
    code = size < 0 ? codeOfErrno(errno) : ERROR_SUCCESS;
    piece.resize(static_cast<size_t>(std::max<ssize_t>(size, 0)));
    conversation.send(Message(code, piece).bytes());
  }
}

void SpoolService::takeOver(MessageReader& request, Conversation& conversation, const Caller& caller) {
  std::string share = request.text(), given = request.text(), document = request.text(),
              sender = request.text();
  std::string type = request.isAtEnd() ? kRaw : request.text();  // older spoolers have no other
  // Message puts a size before each text, so "ab" with "c" and "a" with "bc" make different
  // tickets.
  std::string ticket = Message(caller.user, given).bytes();      // nobody can ask for another one's document
  // A talk that was cut off behind its last frame may still be at work here. What this one says must stay true.
  std::unique_lock lock(mutex_);
  // The insertion is the claim itself: it succeeds under the lock for one conversation, and others
  // with the same ticket sleep until it is erased.
  ticketIsFree_.wait(lock, [&] { return tickets_.insert(ticket).second; });
  lock.unlock();
  auto giveBack = [this](const std::string* ticket) {
    std::lock_guard lock(mutex_);
    tickets_.erase(*ticket);
    // All are woken, since they may wait for different tickets and a single one might be the wrong
    // one.
    ticketIsFree_.notify_all();
  };
  // Serves as a guard: on each way out, exceptions included, its deleter gives the ticket back. It
  // points to ticket, which therefore must not be moved from or changed.
  const std::unique_ptr<const std::string, decltype(giveBack)> taken(&ticket, giveBack);

  PrinterSettings printer = findSharedPrinter(share);
  // Looked up only after the claim, so a document that an earlier conversation has just queued is
  // found. Its sender then hears ERROR_ALREADY_EXISTS and goes on to report() with the old id
  // instead of sending the data twice.
  DWORD id = jobs_.findTicket(ticket);
  // Documents are not passed on: two computers that name each other would wait for each other for ever.
  DWORD code = !request.isWhole()                    ? ERROR_INVALID_PARAMETER
               : id                                  ? ERROR_ALREADY_EXISTS
               : !printer || SharePort(printer.port) ? ERROR_INVALID_PRINTER_NAME
               : !canPrint(printer, type)            ? ERROR_INVALID_DATATYPE
                                                     : ERROR_SUCCESS;
  if (code) {
    conversation.send(Message(code).bytes());
  } else {
    JobRecord job{.printer = printer.name, .document = document, .user = caller.user, .machine = sender};
    job.datatype = type;
    id = receive(jobs_.begin(std::move(job), ticket), conversation);
  }
  // The ticket stays claimed during the report, so a second conversation about the same document
  // waits until this one ends.
  if (id) report(id, conversation);
}

// The other spooler leads: each of its messages gets one state in return, but kForget ends the
// talk without an answer.
void SpoolService::report(DWORD id, Conversation& conversation) {
  constexpr std::chrono::milliseconds kNextWish(500);
  bool isCancelled = false;
  for (uint64_t version = 0; auto bytes = hearNext(conversation);) {
    auto wish = static_cast<HandOver::Wish>(MessageReader(*bytes).number());
    if (wish == HandOver::Wish::kForget) return jobs_.forgetTicket(id);
    // A sender may repeat kCancel with each message, but the document is cancelled once. The state
    // is answered in either case.
    if (wish == HandOver::Wish::kCancel && !std::exchange(isCancelled, true))
      jobs_.control("", id, JOB_CONTROL_CANCEL);
    bool isLast = false;
    auto job = jobs_.follow(id, version, isLast, kNextWish);
    if (!job) return;
    Message message(uint32_t{ERROR_SUCCESS});
    // Reasons remembers ports and pauses from their first use, so each round needs a new one to
    // see what has changed.
    message.add(OldJobRecord{Reasons(jobs_)(*job)});
    conversation.send(message.add(uint32_t{isLast}).bytes());
  }
}

void SpoolService::follow(DWORD id, Conversation& conversation) {
  constexpr std::chrono::seconds kSignOfLife(1);
  uint64_t version = 0;
  for (bool isLast = false; !isLast;) {
    auto job = jobs_.follow(id, version, isLast, kSignOfLife);
    Message message(uint32_t{job ? ERROR_SUCCESS : ERROR_INVALID_PARAMETER});
    if (job) message.add(Reasons(jobs_)(*job));
    // Nothing is read from the caller here, so a failed send is what shows that he has gone. A
    // document that is not found is reported once, and that ends it too.
    if (!conversation.send(message.bytes()) || !job) return;
  }
}

bool SpoolService::isInUse(const std::string& port) {
  return std::ranges::any_of(allPrinters(), [&](auto& printer) { return isSame(printer.port, port); });
}

/// A monitor or one of its ports, while a program gives it commands.
struct SpoolService::CommandPort {
  CommandPort() = default;
  // A copy would close the same handle twice.
  CommandPort(const CommandPort&) = delete;
  ~CommandPort() {
    // open() sets the monitor only after the port has been opened, so a failed attempt closes
    // nothing. The reference is released after this body, so the monitor is still at work during
    // the call.
    if (monitor) monitor->table().pfnXcvClosePort(handle);
  }

  MonitorList::Monitor monitor;
  HANDLE handle = nullptr;
};

void SpoolService::runCommands(MessageReader& request, Conversation& conversation, const Caller& caller) {
  std::string object = request.text();
  CommandPort port;
  DWORD code = open(port, object, request.number(), caller);
  conversation.send(Message(code).bytes());
  if (code) return;
  while (auto bytes = hearNext(conversation)) conversation.send(runCommand(port, *bytes).bytes());
}

DWORD SpoolService::open(CommandPort& port, const std::string& object, DWORD access, const Caller& caller) {
  size_t blank = object.find(' ');
  // Only the first blank divides: "XcvMonitor Local Port" gives the name "Local Port". Without a
  // blank the name is empty.
  std::string kind = object.substr(0, blank), name = blank == object.npos ? "" : object.substr(blank + 1);
  MonitorList::Monitor monitor;
  if (kind == "XcvMonitor") {
    auto found = monitors_.find(name);
    if (found.code) return found.code;
    monitor = found.monitor;
  } else if (kind == "XcvPort") {
    monitor = monitors_.ownerOf(name);
    if (!monitor) return ERROR_UNKNOWN_PORT;
  } else {
    return ERROR_INVALID_PRINTER_NAME;
  }
  // Others may open it too, as long as they do not ask for this right.
  if ((access & SERVER_ACCESS_ADMINISTER) && !caller.isAdministrator) return ERROR_ACCESS_DENIED;
  const MONITOR2& table = monitor->table();
  // All three are needed, since a port that was opened must also take commands and be closed.
  if (!table.pfnXcvOpenPort || !table.pfnXcvDataPort || !table.pfnXcvClosePort) return ERROR_NOT_SUPPORTED;
  // A monitor may fail without setting an error. A 0 would pass for success, and runCommands would
  // go on with a port that has no monitor.
  if (!table.pfnXcvOpenPort(monitor->handle(), toUtf16(name).c_str(), access, &port.handle))
    return GetLastError() ? GetLastError() : ERROR_GEN_FAILURE;
  port.monitor = std::move(monitor);
  return ERROR_SUCCESS;
}

Message SpoolService::runCommand(const CommandPort& port, std::string_view bytes) {
  MessageReader command(bytes);
  auto toWide = [](std::string_view bytes) {
    // Copied, since the bytes of a message need not be aligned for wide characters. An odd byte at
    // the end is dropped: 5 bytes give 2 characters.
    std::u16string text(bytes.size() / sizeof(WCHAR), u'\0');
    std::memcpy(text.data(), bytes.data(), text.size() * sizeof(WCHAR));
    return text;
  };
  std::u16string what = toWide(command.bytes());
  std::string input = command.text();
  DWORD size = command.number(), needed = 0, status;
  // The size comes from the caller, so it is limited before room is made for it.
  if (!command.isWhole() || size > kLongestPiece) return Message(uint32_t{ERROR_INVALID_PARAMETER});
  std::string output(size, '\0');
  // A port that a printer still uses is refused here, before the monitor hears of it. The name
  // ends at its first null.
  if (what == u"DeletePort" && isInUse(fromUtf16(toWide(input).c_str())))
    status = ERROR_BUSY;
  else
    status = port.monitor->table().pfnXcvDataPort(
        port.handle, what.c_str(), reinterpret_cast<LPBYTE>(input.data()), static_cast<DWORD>(input.size()),
        reinterpret_cast<LPBYTE>(output.data()), size, &needed);
  // The first code says that the command was understood, and status is the monitor's own result.
  // If 100 bytes were offered and 300 are needed, substr stops at 100 while needed still says 300,
  // so the caller can ask again with more room.
  return Message(uint32_t{ERROR_SUCCESS}, status, needed, std::string_view(output).substr(0, needed));
}

}  // namespace platform
