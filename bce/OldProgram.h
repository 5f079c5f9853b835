#pragma once
// For tests.

#include <windows.h>
#include <winuser.h>

#include <string>
#include <vector>

namespace kiv {

/// A program as they were written when the older interface was new: it links to the library and has a window.
class OldProgram {
public:
  OldProgram() {
    WNDCLASSA kind{};
    kind.lpfnWndProc = DefWindowProcA;
    kind.lpszClassName = "Status window";
    RegisterClassA(&kind);
    window_ = makeWindow();
  }
  ~OldProgram() {
    DestroyWindow(window_);
    freeLibrary();
  }
  OldProgram(const OldProgram&) = delete;
  OldProgram& operator=(const OldProgram&) = delete;

  /// call("BceOpen", 0, 8193, 0)
  template <class Result = LONG, class... Values>
  Result call(const char* name, Values... values) const {
    return reinterpret_cast<Result (*)(decltype(toWord(values))...)>(GetProcAddress(library_, name))(
        toWord(values)...);
  }
  FARPROC find(const char* name) const { return GetProcAddress(library_, name); }
  FARPROC find(WORD number) const { return find(reinterpret_cast<LPCSTR>(ULONG_PTR{number})); }
  void freeLibrary() {
    if (library_) FreeLibrary(library_);
    library_ = nullptr;
  }

  struct Message {
    UINT message;
    WPARAM wParam;
    LPARAM lParam = 0;
    bool operator==(const Message&) const = default;
  };
  HWND getWindow() const { return window_; }
  static HWND makeWindow() {
    return CreateWindowExA(0, "Status window", "", 0, 0, 0, 0, 0, nullptr, nullptr, nullptr, nullptr);
  }
  /// Waits for it.
  static Message takeMessage() {
    MSG message;
    GetMessageA(&message, nullptr, 0, 0);
    return {message.message, message.wParam, message.lParam};
  }
  /// Those that have come.
  std::vector<Message> takeMessages() const {
    PostMessageA(window_, WM_USER, 0, 0);
    std::vector<Message> messages;
    for (Message next = takeMessage(); next.message != WM_USER; next = takeMessage())
      messages.push_back(next);
    return messages;
  }

private:
  template <class Value>
  static ULONG_PTR toWord(Value value) {
    if constexpr (std::is_null_pointer_v<Value>)
      return 0;
    else if constexpr (std::is_pointer_v<Value>)
      return reinterpret_cast<ULONG_PTR>(value);
    else
      return static_cast<ULONG_PTR>(value);
  }

  HMODULE library_ = LoadLibraryA("VR__comm.dll");
  HWND window_;
};

inline void PrintTo(const OldProgram::Message& message, std::ostream* out) {
  *out << std::hex << "(" << message.message << ", " << message.wParam << ", " << message.lParam << ")"
       << std::dec;
}

}  // namespace kiv
