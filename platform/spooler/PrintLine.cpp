/*
 * Keeps this process's ends of the line and the desk. In prochost openPrintLine comes first; then
 * askPrintDesk can put questions, also for changes to INI files, and closePrintLine sends the
 * final code.
 */
#include "platform/spooler/PrintLine.h"

#include <fcntl.h>

#include <mutex>

#include "platform/base/Immortal.h"
#include "platform/files/Profile.h"
#include "platform/include/winerror.h"

namespace platform {

PrintLine& ownPrintLine() {
  return immortal<PrintLine>();
}

static DWORD changeProfile(std::string_view file, std::string_view section, std::string_view key,
                           std::string_view value) {
  return askPrintDesk(Message(static_cast<uint32_t>(PrintWord::kCount), file, section, key, value));
}

void openPrintLine(PrintLine files) {
  // What this process starts must not hold them open.
  for (int file : {int{files.document}, files.line.file(), files.desk.file()})
    fcntl(file, F_SETFD, FD_CLOEXEC);
  ownPrintLine() = std::move(files);
  letOtherChangeProfiles(changeProfile);
}

void closePrintLine(DWORD code) {
  ownPrintLine().line.send(Message(static_cast<uint32_t>(PrintWord::kDone), code).bytes());
}

DWORD askPrintDesk(const Message& question) {
  static std::mutex& one = immortal<std::mutex>();  // question at a time
  std::lock_guard lock(one);
  Conversation& desk = ownPrintLine().desk;
  std::optional<std::string> answer;
  if (desk.send(question.bytes())) answer = desk.receive();
  // Without an answer, because sending or receiving failed, the code is RPC_S_CALL_FAILED.
  return answer ? MessageReader(*answer).number() : DWORD{RPC_S_CALL_FAILED};
}

}  // namespace platform
