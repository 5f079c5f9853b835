/*
 * Runs a document's print processor in the program "prochost" and passes what it makes on to the
 * port. Two socket pairs lead there: over the line come start, output, pages and end, which run()
 * reads with hear() and carries out with obey(); at the desk a thread of its own answers questions
 * about page numbers and counts. After a refusal the rest of the output is read and dropped, until
 * the process says that it is done, goes away or lets the time run out.
 */
#include "platform/programs/spoolsv/PrintProcess.h"

#include <sys/eventfd.h>
#include <sys/socket.h>

#include <csignal>
#include <system_error>
#include <thread>

#include "platform/base/LastError.h"
#include "platform/base/Root.h"
#include "platform/programs/spoolsv/PrinterCounts.h"
#include "platform/threads/Background.h"
#include "platform/threads/Stopped.h"

namespace platform {
namespace {

constexpr DWORD kPatience = 30'000;  // with a process that nobody wants any more

bool connect(Conversation& ours, Descriptor& theirs) {
  int ends[2];
  if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, ends) != 0) return false;
  ours = Conversation(Descriptor(ends[0]));
  theirs = Descriptor(ends[1]);
  return true;
}

/// Answers at the desk until the process has gone, and looks after it meanwhile: its owner may stop it, but not the
/// printer, for all who wait behind him.
void attend(Conversation& desk, pid_t process, JobList& jobs, const JobRecord& job) {
  constexpr size_t kLongest = 4096;
  constexpr DWORD kNextLook = 5'000;
  auto answer = [&](MessageReader question) -> DWORD {
    switch (static_cast<PrintWord>(question.number())) {
      case PrintWord::kPages:
        return jobs.setPages(job.printer, job.id(), question.number());
      case PrintWord::kCount: {
        // Each text is read in a declaration of its own, because the order in which a call's
        // arguments are evaluated is not fixed.
        const std::string file = question.text(), section = question.text(), key = question.text();
        return writeCount(findPrinter(job.printer), file, section, key, question.text());
      }
      default:
        return ERROR_INVALID_PARAMETER;
    }
  };
  for (int stops = 0;;) {
    if (waitForInput({desk.file()}, Deadline(kNextLook)) == 0) {
      auto question = desk.receive(Deadline(INFINITE), kLongest);
      if (!question || !desk.send(Message(answer(MessageReader(*question))).bytes())) return;
    } else {
      // Counts the looks in a row that found the process stopped. The second kills it, so a stop
      // that lasts ends after five to ten seconds if no questions come; one look that finds it
      // running starts the count again.
      stops = isStopped(process) ? stops + 1 : 0;
      if (stops > 1) kill(process, SIGKILL);  // once may be a debugger's look
    }
  }
}

}  // namespace

PrintProcess::~PrintProcess() {
  // The order matters: closing the line tells the process that nobody listens, then it has its
  // time to end, and only then is it killed. Hanging up the desk comes last, so that its questions
  // are answered until then; the thread there shares the desk and may outlive this object.
  line_ = Conversation();
  if (process_ && !process_->waitForEnd(std::chrono::milliseconds(kPatience))) process_->kill();
  desk_->hangUp();
}

DWORD PrintProcess::begin() {
  // The far ends are closed here when begin() returns. Were they kept open, the process could go
  // away without the line ever showing it.
  Descriptor document = jobs_.open(job_.number), itsLine, itsDesk;
  if (!document || !connect(line_, itsLine) || !connect(*desk_, itsDesk)) return codeOfErrno(errno);
  bell_ = Descriptor(eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK));
  Command command = findProgram("prochost", root());
  if (command.file.empty()) return ERROR_FILE_NOT_FOUND;
  // The process learns from its command line which descriptors are its own: document, line and
  // desk in this order, then the account, the printer and the job's number.
  for (uint64_t number : {uint64_t(document), uint64_t(itsLine), uint64_t(itsDesk), uint64_t{job_.account}})
    command.words.push_back(std::to_string(number));
  command.words.insert(command.words.end(), {job_.printer, std::to_string(job_.id())});
  try {
    process_ = startInBackground(command, {}, {document, itsLine, itsDesk});
    // Nobody waits for its end: what it has to do may take longer than the document.
    std::thread([&jobs = jobs_, job = job_, desk = desk_, process = static_cast<pid_t>(process_->id())] {
      attend(*desk, process, jobs, job);
    }).detach();
  } catch (const std::system_error& error) {
    return codeOfErrno(error.code().value());
  }
  return ERROR_SUCCESS;
}

DWORD PrintProcess::run(const Port& port) {
  if (DWORD code = begin()) return code;
  JobList::Watch watch(jobs_, job_.number, bell_);
  for (std::string message; !(message = hear()).empty();) {
    obey(MessageReader(message), port);
    if (result_ != kProcessorHasDied) break;
  }
  if (result_ == kProcessorHasDied) process_->kill();  // it may only have stopped listening
  // The document is not at fault here: the port or a person ended it, and the caller has the
  // port's own code.
  if (refused_) return ERROR_SUCCESS;
  // One that has said nothing of its own has not printed the document.
  return result_ || isWhole_ ? result_ : DWORD{ERROR_INVALID_DATA};
}

std::string PrintProcess::hear() {
  jobs_.keepPrinterWaiting(job_.number, true);
  while (!refused_ && waitForInput({line_.file(), bell_}) == 1) {
    eventfd_t rings;
    eventfd_read(bell_, &rings);
    if (!jobs_.mayGoOn(job_.number)) refuse(ERROR_PRINT_CANCELLED);
  }
  // Once refused, the process gets 30 seconds for each further message; before that it may take as
  // long as it likes.
  auto message = line_.receive(Deadline(refused_ ? kPatience : INFINITE));
  jobs_.keepPrinterWaiting(job_.number, false);
  return message.value_or("");
}

void PrintProcess::refuse(DWORD code) {
  refused_ = code;
  // Before the start nothing is sent, since the process expects no word yet. A document cancelled
  // that early gets the code as the answer to its kStart, and port.start() is not called.
  if (hasStarted_) line_.send(Message(code).bytes());
}

void PrintProcess::obey(MessageReader message, const Port& port) {
  auto answer = [&](DWORD code) { line_.send(Message(code, job_.id()).bytes()); };
  switch (static_cast<PrintWord>(message.number())) {
    case PrintWord::kStart:
      if (!refused_ && !hasStarted_) refused_ = port.start();
      hasStarted_ = !refused_;
      return answer(refused_);
    case PrintWord::kWrite:
      if (refused_ || !hasStarted_) return;
      if (DWORD code = port.write(message.bytes())) refuse(code);
      return;
    case PrintWord::kPage:
      if (!refused_) jobs_.turnPage(job_.number);
      return;
    case PrintWord::kEnd:
      isWhole_ = hasStarted_ && !refused_;
      // After a refusal no second answer goes out, as refuse() has already sent the code.
      if (isWhole_) answer(ERROR_SUCCESS);
      return;
    case PrintWord::kDone:
      result_ = message.number();
      return;
    case PrintWord::kPages:
    case PrintWord::kCount:
      return;  // for the desk
  }
}

}  // namespace platform
