#include "platform/gui/classes/MessageFrame.h"

#include <vector>

#include "platform/gui/classes/Guard.h"
#include "platform/gui/classes/WindowTable.h"

namespace {

/// What this thread does for its windows.
struct Thread {
  const MessageFrame* frame = nullptr;
  std::vector<std::unique_ptr<CObject>> kept;  // until the message has ended in which they were made
  CWnd* next = nullptr;                        // waits for its window
  bool isHooked = false;
};
thread_local Thread thread;

LPCSTR nameOf(UINT message) {
  switch (message) {
#define MESSAGE(number, name, parameters) \
  case number:                            \
    return #name;
#include "platform/include/winuser/messages.def"
    default:
      return "a message";
  }
}

/// Each window is offered the message in the state and the frame that it has for its own ones.
bool offer(CWnd& window, MSG& message) {
  AFX_MAINTAIN_STATE2 state(window.m_pModuleState);
  MessageFrame frame(message);
  BOOL taken = FALSE;
  guard("PreTranslateMessage", [&] { taken = window.PreTranslateMessage(&message); });
  return taken;
}

/// The keys of message boxes, and of dialogs without an object, are no business of the windows below them.
LRESULT CALLBACK filterMessage(int code, WPARAM wParam, LPARAM lParam) {
  auto& message = *reinterpret_cast<MSG*>(lParam);
  HWND top = message.hwnd;
  while (top && GetWindowLongA(top, GWL_STYLE) & WS_CHILD) top = GetParent(top);
  if (code == MSGF_DIALOGBOX && top && CWnd::FromHandlePermanent(top) &&
      CWnd::WalkPreTranslateTree(nullptr, &message))
    return TRUE;
  return CallNextHookEx(nullptr, code, wParam, lParam);
}

LRESULT CALLBACK seeNewWindow(int code, WPARAM wParam, LPARAM lParam) {
  if (CWnd* object = code == HCBT_CREATEWND ? std::exchange(thread.next, nullptr) : nullptr)
    object->SubclassWindow(reinterpret_cast<HWND>(wParam));
  return CallNextHookEx(nullptr, code, wParam, lParam);
}

}  // namespace

void AfxKeepForMessage(std::unique_ptr<CObject> object) {
  thread.kept.push_back(std::move(object));
}

MessageFrame::MessageFrame(const MSG& message)
    : message_(message), outer_(std::exchange(thread.frame, this)), kept_(thread.kept.size()) {}
MessageFrame::~MessageFrame() {
  thread.kept.resize(kept_);
  thread.frame = outer_;
}

const MSG* MessageFrame::current() {
  return thread.frame ? &thread.frame->message_ : nullptr;
}

// The object may be deleted in its handler, and its module's state may end.
LRESULT CALLBACK MessageFrame::procedure(HWND handle, UINT message, WPARAM wParam, LPARAM lParam) {
  CWnd* window = CWnd::FromHandlePermanent(handle);
  if (!window) return DefWindowProcA(handle, message, wParam, lParam);
  AFX_MAINTAIN_STATE2 state(window->m_pModuleState);
  MessageFrame frame({handle, message, wParam, lParam, 0, {}});
  LRESULT result = 0;
  if (guard(nameOf(message), [&] { result = window->WindowProc(message, wParam, lParam); })) return result;
  if (message == WM_PAINT) ValidateRect(handle, nullptr);  // else it comes again at once
  return message == WM_CREATE ? -1 : 0;
}

void expectWindow(CWnd& object) {
  if (!std::exchange(thread.isHooked, true)) {
    SetWindowsHookExA(WH_CBT, seeNewWindow, nullptr, GetCurrentThreadId());
    SetWindowsHookExA(WH_MSGFILTER, filterMessage, nullptr, GetCurrentThreadId());
  }
  thread.next = &object;
}

NextWindow::NextWindow(CWnd& object) : object_(&object) {
  expectWindow(object);
}
NextWindow::~NextWindow() {
  if (thread.next == object_) thread.next = nullptr;
}

BOOL CWnd::WalkPreTranslateTree(HWND last, MSG* message) {
  for (HWND window = message->hwnd; window; window = ::GetParent(window)) {
    CWnd* object = FromHandlePermanent(window);
    if (object && offer(*object, *message)) return TRUE;
    if (window == last) break;
  }
  return FALSE;
}
