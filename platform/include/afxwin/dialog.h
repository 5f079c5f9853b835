#pragma once
// Dialogs, made from a template of the search chain of the current module state.

#include "window.h"

class AFX_CLASS CDialog : public CWnd {
  DECLARE_DYNAMIC(CDialog)
public:
  /// For Create.
  CDialog() = default;
  /// For DoModal. Without a parent the active window of this thread is the owner.
  explicit CDialog(UINT id, CWnd* parent = nullptr)
      : m_lpszTemplateName(reinterpret_cast<LPCSTR>(UINT_PTR{id})), m_pParentWnd(parent) {}
  explicit CDialog(LPCSTR name, CWnd* parent = nullptr) : m_lpszTemplateName(name), m_pParentWnd(parent) {}

  /// Waits until the dialog has ended; what EndDialog was given, or -1 when there is no such template.
  virtual INT_PTR DoModal();
  using CWnd::Create;
  /// Modeless: DestroyWindow ends it, and OnOK and OnCancel must be overridden to do so.
  BOOL Create(UINT id, CWnd* parent = nullptr) {
    return Create(reinterpret_cast<LPCSTR>(UINT_PTR{id}), parent);
  }
  virtual BOOL Create(LPCSTR name, CWnd* parent = nullptr);
  void EndDialog(int result) { ::EndDialog(m_hWnd, result); }
  void MapDialogRect(LPRECT area) const { ::MapDialogRect(m_hWnd, area); }

  /// The controls are there, and the dialog does not show yet. The base carries the values to them. TRUE lets the first
  /// control have the focus. A dialog that nobody has moved is centred afterwards.
  virtual BOOL OnInitDialog();
  BOOL PreTranslateMessage(MSG* message) override;

protected:
  /// Takes the values from the controls and ends with IDOK, unless one is refused.
  virtual void OnOK();
  /// Ends with IDCANCEL.
  virtual void OnCancel();

  LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override;
  DECLARE_MESSAGE_MAP()

  LPCSTR m_lpszTemplateName = nullptr;
  CWnd* m_pParentWnd = nullptr;
};
