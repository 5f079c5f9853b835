#pragma once
// What the half of the driver that programs see hears of device contexts. It may send escapes to the context meanwhile,
// so no lock is held.

#include "platform/include/winddiui.h"
#include "platform/include/winspool.h"

namespace platform::printing {

inline int tell(HANDLE printer, HDC context, int event) {
  return DocumentEvent(printer, context, event, 0, nullptr, 0, nullptr);
}
template <class Input>
int tell(HANDLE printer, HDC context, int event, Input input, DEVMODEW** answer = nullptr) {
  return DocumentEvent(printer, context, event, sizeof input, &input, answer ? sizeof *answer : 0, answer);
}

/// Those that the driver makes of a program's wishes.
class Settings {
public:
  /// For a new context.
  Settings(HANDLE printer, const WCHAR* name, const DEVMODEW* wanted)
      : Settings(printer, wanted, DOCUMENTEVENT_CREATEDCPRE) {
    const DOCEVENT_CREATEDCPRE asked{nullptr, const_cast<LPWSTR>(name), const_cast<DEVMODEW*>(wanted), FALSE};
    answer_ = tell(printer, nullptr, event_, asked, &chosen_);
  }
  /// For one that goes on.
  Settings(HANDLE printer, HDC context, const DEVMODEW* wanted)
      : Settings(printer, wanted, DOCUMENTEVENT_RESETDCPRE) {
    answer_ = tell(printer, context, event_, const_cast<DEVMODEW*>(wanted), &chosen_);
  }

  bool isRefused() const { return answer_ == DOCUMENTEVENT_FAILURE; }
  const DEVMODEW* get() const { return chosen_ ? chosen_ : wanted_; }
  /// They have been used, for that context, or for none. The last error stays.
  void end(HDC context) const {
    const DWORD code = GetLastError();
    if (chosen_) tell(printer_, context, event_ + 1, chosen_);
    SetLastError(code);
  }

private:
  Settings(HANDLE printer, const DEVMODEW* wanted, int event)
      : printer_(printer), wanted_(wanted), event_(event) {}

  const HANDLE printer_;
  const DEVMODEW* const wanted_;
  const int event_;
  DEVMODEW* chosen_ = nullptr;
  int answer_ = DOCUMENTEVENT_UNSUPPORTED;
};

}  // namespace platform::printing
