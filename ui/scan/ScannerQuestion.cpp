/*
 * Keeps one question to the scan core at a time. A caller starts it or joins the one still open,
 * waits a moment without further ado, and then goes on waiting while windows are served.
 */
#include "ui/scan/ScannerQuestion.h"

#include <memory>

#include "framework/threads/Thread.h"
#include "ui/scan/ApplicationState.h"
#include "ui/scan/RunScanCore.h"
#include "ui/util/services/serveWindows.h"

namespace kiv {
namespace {

/// The one under way. Its thread may outlive everybody who waits for it.
struct Question {
  const std::shared_ptr<ScannerStatus> answer = std::make_shared<ScannerStatus>();
  // The lambda copies the shared pointer, so the answer has an owner even without the Question. It
  // needs answer to be declared first.
  Thread thread{[answer = answer, core = application().scanCore](ThreadRun&) -> DWORD {
    ScannerStatus status{};
    *answer = *core->getStatus(&status, 0);
    return ERROR_SUCCESS;
  }};

  bool isAnswered() const { return thread.join(0); }
};
std::unique_ptr<Question> question;

}  // namespace

bool isStatusAsked() {
  return question && !question->isAnswered();
}

ScannerStatus queryStatus() {
  constexpr DWORD kUsual = 200, kPatience = 10'000;
  if (!isStatusAsked()) {
    question = std::make_unique<Question>();
    question->thread.start();
  }
  if (!question->thread.join(kUsual)) {
    const MainWindowDisabled disabled;
    HANDLE end = nullptr;
    question->thread.getHandle(end);
    serveWindows(kPatience, end);
  }
  // An open question stays stored, and the next call finds it.
  return question->isAnswered() ? *question->answer : ScannerStatus{ScannerStatus::kOffline, 0};
}

}  // namespace kiv
