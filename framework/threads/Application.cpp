#include "framework/threads/Application.h"

#include "framework/base/Exception.h"

namespace kiv {
namespace {

constexpr int kLooks = 100;
constexpr DWORD kLookInterval = 50;

}  // namespace

void Application::run() {
  launch();
  start();
}

void Application::launch() {
  std::string commandLine = commandLine_;  // the call may write into it
  STARTUPINFOA startup{};
  startup.cb = sizeof startup;
  PROCESS_INFORMATION child{};
  if (!CreateProcessA(nullptr, commandLine.data(), nullptr, nullptr, FALSE, priorityClass_ | DETACHED_PROCESS,
                      nullptr, nullptr, &startup, &child))
    throw Win32Exception("Application::launch()", GetLastError(), SourcePlace::here());
  process_ = Handle(child.hProcess);
  Handle(child.hThread).close();
}

void Application::start() {
  for (int look = 0; look < kLooks; ++look) {
    DWORD code = 0;
    if (!GetExitCodeProcess(process_.get(), &code))
      throw Win32Exception("Application::start()", GetLastError(), SourcePlace::here());
    if (code == STILL_ACTIVE) return;
    Sleep(kLookInterval);
  }
}

void Application::startAndWait() {
  run();
  if (WaitForSingleObject(process_.get(), INFINITE) != WAIT_OBJECT_0)
    throw Win32Exception("Application::startAndWait()", GetLastError(), "Application",
                         SourcePlace::here().line);
}

bool Application::waitForExit(DWORD milliseconds) {
  return process_ && WaitForSingleObject(process_.get(), milliseconds) == WAIT_OBJECT_0;
}

bool Application::isRunning() {
  DWORD code;
  return process_ && !getExitCode(code);
}

bool Application::getExitCode(DWORD& code) {
  return process_ && GetExitCodeProcess(process_.get(), &code) && code != STILL_ACTIVE;
}

bool Application::setPriority(DWORD priorityClass) {
  priorityClass_ = priorityClass;
  return !isRunning() || SetPriorityClass(process_.get(), priorityClass);
}

}  // namespace kiv
