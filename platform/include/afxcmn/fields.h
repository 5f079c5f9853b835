#pragma once
// What shows or takes a number: up-down, slider, progress, IP address; and clips.

#include "../afxwin/window.h"
#include "../commctrl.h"

class AFX_CLASS CSpinButtonCtrl : public CWnd {
  DECLARE_DYNCREATE(CSpinButtonCtrl)
public:
  using CWnd::Create;
  BOOL Create(DWORD style, const RECT& area, CWnd* parent, UINT id);

  void SetRange(int lower, int upper) { SendMessage(UDM_SETRANGE32, static_cast<WPARAM>(lower), upper); }
  void SetRange32(int lower, int upper) { SetRange(lower, upper); }
  int SetPos(int position) { return static_cast<int>(SendMessage(UDM_SETPOS32, 0, position)); }
  int GetPos() const { return static_cast<int>(SendMessage(UDM_GETPOS32)); }
  CWnd* SetBuddy(CWnd* buddy) {
    auto before = SendMessage(UDM_SETBUDDY, reinterpret_cast<WPARAM>(buddy ? buddy->m_hWnd : nullptr));
    return FromHandle(reinterpret_cast<HWND>(before));
  }
  CWnd* GetBuddy() const { return FromHandle(reinterpret_cast<HWND>(SendMessage(UDM_GETBUDDY))); }
};

class AFX_CLASS CSliderCtrl : public CWnd {
  DECLARE_DYNCREATE(CSliderCtrl)
public:
  using CWnd::Create;
  BOOL Create(DWORD style, const RECT& area, CWnd* parent, UINT id);

  int GetPos() const { return static_cast<int>(SendMessage(TBM_GETPOS)); }
  void SetPos(int position) { SendMessage(TBM_SETPOS, TRUE, position); }
  void SetRange(int least, int most, BOOL redraw = FALSE) {
    SendMessage(TBM_SETRANGEMIN, FALSE, least);
    SendMessage(TBM_SETRANGEMAX, static_cast<WPARAM>(redraw), most);
  }
  int GetRangeMin() const { return static_cast<int>(SendMessage(TBM_GETRANGEMIN)); }
  int GetRangeMax() const { return static_cast<int>(SendMessage(TBM_GETRANGEMAX)); }
  void SetTicFreq(int every) { SendMessage(TBM_SETTICFREQ, static_cast<WPARAM>(every)); }
  int SetPageSize(int size) { return static_cast<int>(SendMessage(TBM_SETPAGESIZE, 0, size)); }
  int SetLineSize(int size) { return static_cast<int>(SendMessage(TBM_SETLINESIZE, 0, size)); }
};

class AFX_CLASS CProgressCtrl : public CWnd {
  DECLARE_DYNCREATE(CProgressCtrl)
public:
  using CWnd::Create;
  BOOL Create(DWORD style, const RECT& area, CWnd* parent, UINT id);

  void SetRange(short lower, short upper) { SetRange32(lower, upper); }
  void SetRange32(int lower, int upper) { SendMessage(PBM_SETRANGE32, static_cast<WPARAM>(lower), upper); }
  void GetRange(int& lower, int& upper) const {
    lower = static_cast<int>(SendMessage(PBM_GETRANGE, TRUE));
    upper = static_cast<int>(SendMessage(PBM_GETRANGE, FALSE));
  }
  // All three answer the position before.
  int SetPos(int position) {
    return static_cast<int>(SendMessage(PBM_SETPOS, static_cast<WPARAM>(position)));
  }
  int OffsetPos(int by) { return static_cast<int>(SendMessage(PBM_DELTAPOS, static_cast<WPARAM>(by))); }
  int StepIt() { return static_cast<int>(SendMessage(PBM_STEPIT)); }
  int SetStep(int step) { return static_cast<int>(SendMessage(PBM_SETSTEP, static_cast<WPARAM>(step))); }
  int GetPos() const { return static_cast<int>(SendMessage(PBM_GETPOS)); }
};

class AFX_CLASS CIPAddressCtrl : public CWnd {
  DECLARE_DYNCREATE(CIPAddressCtrl)
public:
  using CWnd::Create;
  BOOL Create(DWORD style, const RECT& area, CWnd* parent, UINT id);

  void ClearAddress() { SendMessage(IPM_CLEARADDRESS); }
  BOOL IsBlank() const { return SendMessage(IPM_ISBLANK) != 0; }
  /// Answers how many fields are filled.
  int GetAddress(DWORD& address) const {
    return static_cast<int>(SendMessage(IPM_GETADDRESS, 0, reinterpret_cast<LPARAM>(&address)));
  }
  int GetAddress(BYTE& first, BYTE& second, BYTE& third, BYTE& fourth) const {
    DWORD address = 0;
    int filled = GetAddress(address);
    first = FIRST_IPADDRESS(address), second = SECOND_IPADDRESS(address);
    third = THIRD_IPADDRESS(address), fourth = FOURTH_IPADDRESS(address);
    return filled;
  }
  void SetAddress(DWORD address) { SendMessage(IPM_SETADDRESS, 0, address); }
  void SetAddress(BYTE first, BYTE second, BYTE third, BYTE fourth) {
    SendMessage(IPM_SETADDRESS, 0, MAKEIPADDRESS(first, second, third, fourth));
  }
  void SetFieldRange(int field, BYTE lower, BYTE upper) {
    SendMessage(IPM_SETRANGE, static_cast<WPARAM>(field), MAKEIPRANGE(lower, upper));
  }
  void SetFieldFocus(WORD field) { SendMessage(IPM_SETFOCUS, field); }
};

class AFX_CLASS CAnimateCtrl : public CWnd {
  DECLARE_DYNCREATE(CAnimateCtrl)
public:
  using CWnd::Create;
  BOOL Create(DWORD style, const RECT& area, CWnd* parent, UINT id);

  /// A clip of the search chain.
  BOOL Open(UINT id);
  /// `times` -1: for ever; `to` -1: up to the last picture.
  BOOL Play(UINT from, UINT to, UINT times) { return SendMessage(ACM_PLAY, times, MAKELONG(from, to)) != 0; }
  BOOL Stop() { return SendMessage(ACM_STOP) != 0; }
  BOOL Close() { return SendMessage(ACM_OPENA) != 0; }
};
