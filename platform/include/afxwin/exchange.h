#pragma once
// Data exchange between a dialog's members and its controls: one line each in DoDataExchange. A value that is refused
// is told to the person; then its control has the focus, and the exchange ends.

#include "window.h"

class AFX_CLASS CDataExchange {
public:
  CDataExchange(CWnd* dialog, BOOL saveAndValidate)
      : m_bSaveAndValidate(saveAndValidate), m_pDlgWnd(dialog) {}

  /// Null when the dialog has no such control. The last one is where Fail leaves the focus.
  HWND PrepareCtrl(int id);
  HWND PrepareEditCtrl(int id);
  /// Limits what can be typed into the last one, if it is an edit.
  void LimitText(int count);
  /// Ends the exchange.
  [[noreturn]] void Fail();

  const BOOL m_bSaveAndValidate;
  CWnd* const m_pDlgWnd;

private:
  HWND last_ = nullptr;
  bool isEdit_ = false;
};

/// Binds the object to its control at the first exchange. When the template lacks it, the object stays without a
/// window, and a line in the log says so.
AFX_CLASS void DDX_Control(CDataExchange* exchange, int id, CWnd& control);

AFX_CLASS void DDX_Text(CDataExchange* exchange, int id, CString& value);
/// Whole numbers; others are refused.
AFX_CLASS void DDX_Text(CDataExchange* exchange, int id, int& value);
AFX_CLASS void DDX_Text(CDataExchange* exchange, int id, UINT& value);
AFX_CLASS void DDX_Check(CDataExchange* exchange, int id, int& value);
/// Which one of the group that begins with this id is checked, from 0; -1 for none.
AFX_CLASS void DDX_Radio(CDataExchange* exchange, int id, int& value);
AFX_CLASS void DDX_CBIndex(CDataExchange* exchange, int id, int& index);
AFX_CLASS void DDX_CBString(CDataExchange* exchange, int id, CString& value);
/// The first field highest.
AFX_CLASS void DDX_IPAddress(CDataExchange* exchange, int id, DWORD& value);

// Directly behind the DDX_ of the same control.

/// Also limits what can be typed.
AFX_CLASS void DDV_MaxChars(CDataExchange* exchange, const CString& value, int count);
AFX_CLASS void DDV_MinMaxInt(CDataExchange* exchange, int value, int least, int most);
AFX_CLASS void DDV_MinMaxUInt(CDataExchange* exchange, UINT value, UINT least, UINT most);
