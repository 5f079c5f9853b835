#pragma once
// A message while a window's object handles it: what Default() needs to know, and what lives until it has ended.

#include "platform/include/afxwin/window.h"

class MessageFrame {
public:
  explicit MessageFrame(const MSG& message);
  ~MessageFrame();
  MessageFrame(const MessageFrame&) = delete;

  /// Null outside all messages.
  static const MSG* current();

  /// The procedure of all windows that have an object.
  static LRESULT CALLBACK procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam);

private:
  const MSG message_;
  const MessageFrame* const outer_;
  const size_t kept_;
};

/// While it lives, the next new window of this thread belongs to the object, from its first message on.
class NextWindow {
public:
  explicit NextWindow(CWnd& object);
  ~NextWindow();
  NextWindow(const NextWindow&) = delete;

private:
  CWnd* const object_;
};

/// Without an end: for a window that the system makes when it likes to, and that is announced just before.
void expectWindow(CWnd& object);
