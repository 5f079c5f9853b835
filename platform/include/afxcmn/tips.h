#pragma once
#include "../afxwin/window.h"
#include "../commctrl.h"

class AFX_CLASS CToolTipCtrl : public CWnd {
  DECLARE_DYNCREATE(CToolTipCtrl)
public:
  using CWnd::Create;
  BOOL Create(CWnd* parent, DWORD style = 0);

  void Activate(BOOL activate) { SendMessage(TTM_ACTIVATE, static_cast<WPARAM>(activate)); }
  /// For the whole window, or an area in it that has a number. A null text is asked for by TTN_NEEDTEXT.
  BOOL AddTool(CWnd* window, LPCSTR text = nullptr, LPCRECT area = nullptr, UINT_PTR id = 0);
  BOOL AddTool(CWnd* window, UINT textId, LPCRECT area = nullptr, UINT_PTR id = 0);
  void DelTool(CWnd* window, UINT_PTR id = 0);
  void UpdateTipText(LPCSTR text, CWnd* window, UINT_PTR id = 0);
  /// For the mouse messages of the tools, out of their PreTranslateMessage.
  void RelayEvent(MSG* message) { SendMessage(TTM_RELAYEVENT, 0, reinterpret_cast<LPARAM>(message)); }
  void SetDelayTime(UINT which, int milliseconds) { SendMessage(TTM_SETDELAYTIME, which, milliseconds); }
  int SetMaxTipWidth(int width) { return static_cast<int>(SendMessage(TTM_SETMAXTIPWIDTH, 0, width)); }
  void Pop() { SendMessage(TTM_POP); }

private:
  TOOLINFOA tool(CWnd* window, UINT_PTR id) const;
};
