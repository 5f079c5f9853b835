#include "platform/programs/spoolsv/PrintProcess.h"

#include <sys/eventfd.h>
#include <sys/socket.h>

#include <system_error>

#include "platform/base/LastError.h"
#include "platform/base/Root.h"
#include "platform/threads/Background.h"

namespace platform {
namespace {

constexpr DWORD kPatience = 30'000;  // with a process that nobody wants any more

}  // namespace

PrintProcess::~PrintProcess() {
  if (!process_) return;
  line_ = Conversation();
  if (!process_->waitForEnd(std::chrono::milliseconds(kPatience))) process_->kill();
}

DWORD PrintProcess::begin() {
  int ends[2];
  if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, ends) != 0) return codeOfErrno(errno);
  line_ = Conversation(Descriptor(ends[0]));
  Descriptor other(ends[1]);
  bell_ = Descriptor(eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK));
  Command command = findProgram("prochost", root());
  if (command.file.empty()) return ERROR_FILE_NOT_FOUND;
  command.words.insert(command.words.end(), {std::to_string(other), job_.printer, std::to_string(job_.id())});
  try {
    process_ = startInBackground(command, {}, {other});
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
  auto message = line_.receive(Deadline(refused_ ? kPatience : INFINITE));
  jobs_.keepPrinterWaiting(job_.number, false);
  return message.value_or("");
}

void PrintProcess::refuse(DWORD code) {
  refused_ = code;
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
      if (isWhole_) answer(ERROR_SUCCESS);
      return;
    case PrintWord::kDone:
      result_ = message.number();
      return;
  }
}

}  // namespace platform
