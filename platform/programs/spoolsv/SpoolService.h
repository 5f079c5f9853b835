#pragma once
#include <atomic>
#include <condition_variable>
#include <memory>
#include <mutex>
#include <set>
#include <string>

#include "platform/programs/spoolsv/JobList.h"
#include "platform/programs/spoolsv/MonitorList.h"
#include "platform/sockets/Visitors.h"

namespace platform {

/// What callers are answered; Spooler.h has the requests.
class SpoolService {
public:
  struct Caller {
    std::string user;
    uid_t account;
    bool isAdministrator;
    bool isMonitor;  // in the spooler itself
  };

  explicit SpoolService(std::string folder);

  /// The monitors, and what waits to be printed.
  void start();
  /// Before the process ends, if it is told so: see JobList::leave().
  [[nodiscard]] auto end() { return jobs_.leave(); }
  /// Serves the caller on a thread of its own, if there is room for his account.
  void welcome(Conversation caller);

  /// The answer to a request that has one: its code and what was asked for.
  Message answer(std::string_view request, const Caller& caller);

private:
  void serve(Conversation caller);
  void print(MessageReader& request, Conversation& conversation, const Caller& caller);
  /// Takes a document in frames and answers its job's id; 0 when it has not become one.
  DWORD receive(std::unique_ptr<JobList::Draft> draft, Conversation& conversation);
  /// A document piece by piece, for its owner and administrators.
  void read(MessageReader& request, Conversation& conversation, const Caller& caller);
  void takeOver(MessageReader& request, Conversation& conversation, const Caller& caller);
  void report(DWORD id, Conversation& conversation);
  void follow(DWORD id, Conversation& conversation);
  struct CommandPort;
  void runCommands(MessageReader& request, Conversation& conversation, const Caller& caller);
  /// `object`: "XcvMonitor NAME" or "XcvPort NAME". Answers a code.
  DWORD open(CommandPort& port, const std::string& object, DWORD access, const Caller& caller);
  Message runCommand(const CommandPort& port, std::string_view bytes);
  DWORD control(MessageReader& request, const Caller& caller);
  bool isInUse(const std::string& port);
  // Each port that an unfinished document is for has a thread.
  void lookAfterPorts();
  void lookAfterPort(const std::string& printer);

  JobList jobs_;
  MonitorList monitors_;
  // Some conversations last as long as a document needs. Whoever has too many of them can still look after his
  // documents.
  Visitors lasting_;
  Visitors all_{32};
  std::mutex mutex_;                       // guards ports_ and tickets_
  std::set<std::string> ports_;            // with a thread, folded
  std::atomic<bool> lacksThread_ = false;  // one of them, since the machine had no room for it
  std::set<std::string> tickets_;          // that another computer is talking about
  std::condition_variable ticketIsFree_;
};

}  // namespace platform
