/*
 * Gives the standard controls typed methods that turn into window messages. The classes hold no
 * state of their own: texts, selection and item data live in the window, which must exist before a
 * call. Combo and list boxes send their index and text messages through a private send() that
 * answers an int, and go round it for item data, which is as wide as a pointer.
 */
#pragma once
// Texts, buttons, fields and lists. What their messages do stands in winuser/controls.h.

#include "window.h"

class AFX_CLASS CStatic : public CWnd {
  DECLARE_DYNCREATE(CStatic)
public:
  using CWnd::Create;
  BOOL Create(LPCSTR text, DWORD style, const RECT& area, CWnd* parent, UINT id = 0xFFFF);

  // Answers the picture shown before, or null. The caller keeps charge of the new bitmap and must
  // not delete it while the control shows it.
  HBITMAP SetBitmap(HBITMAP bitmap) { return static_cast<HBITMAP>(setImage(IMAGE_BITMAP, bitmap)); }
  HICON SetIcon(HICON icon) { return static_cast<HICON>(setImage(IMAGE_ICON, icon)); }

private:
  HANDLE setImage(UINT type, HANDLE image) {
    return reinterpret_cast<HANDLE>(SendMessage(STM_SETIMAGE, type, reinterpret_cast<LPARAM>(image)));
  }
};

class AFX_CLASS CButton : public CWnd {
  DECLARE_DYNCREATE(CButton)
public:
  using CWnd::Create;
  BOOL Create(LPCSTR text, DWORD style, const RECT& area, CWnd* parent, UINT id);

  int GetCheck() const { return static_cast<int>(SendMessage(BM_GETCHECK)); }
  void SetCheck(int check) { SendMessage(BM_SETCHECK, static_cast<WPARAM>(check)); }
  UINT GetState() const { return static_cast<UINT>(SendMessage(BM_GETSTATE)); }
  void SetState(BOOL isPressed) { SendMessage(BM_SETSTATE, static_cast<WPARAM>(isPressed)); }
  // The low 16 bits hold the styles particular to buttons; the general window styles above them
  // are cut off.
  UINT GetButtonStyle() const { return GetStyle() & 0xFFFF; }
  void SetButtonStyle(UINT style, BOOL redraw = TRUE) { SendMessage(BM_SETSTYLE, style, redraw); }
};

class AFX_CLASS CEdit : public CWnd {
  DECLARE_DYNCREATE(CEdit)
public:
  using CWnd::Create;
  BOOL Create(DWORD style, const RECT& area, CWnd* parent, UINT id);

  void SetLimitText(UINT count) { SendMessage(EM_SETLIMITTEXT, count); }
  void LimitText(int count = 0) { SetLimitText(static_cast<UINT>(count)); }
  /// 0 to -1 is all.
  void SetSel(int first, int end, BOOL keepView = FALSE) {
    // The selection is set first, because scrolling follows the caret, which this message moves.
    // Setting a selection alone does not bring it into view, so with keepView the text stays where
    // it was.
    SendMessage(EM_SETSEL, static_cast<WPARAM>(first), end);
    if (!keepView) SendMessage(EM_SCROLLCARET);
  }
  // Both ends are received through pointers because the message's own result packs them into 16
  // bits each, too little for long texts. The end lies one behind the last selected character, so
  // equal values mean a bare caret.
  void GetSel(int& first, int& end) const {
    SendMessage(EM_GETSEL, reinterpret_cast<WPARAM>(&first), reinterpret_cast<LPARAM>(&end));
  }
  // Without a selection the text is inserted at the caret. By default the change cannot be undone
  // by the user or by Undo().
  void ReplaceSel(LPCSTR text, BOOL canUndo = FALSE) {
    SendMessage(EM_REPLACESEL, static_cast<WPARAM>(canUndo), reinterpret_cast<LPARAM>(text));
  }
  BOOL SetReadOnly(BOOL isReadOnly = TRUE) {
    return SendMessage(EM_SETREADONLY, static_cast<WPARAM>(isReadOnly)) != 0;
  }
  BOOL Undo() { return SendMessage(EM_UNDO) != 0; }
  void EmptyUndoBuffer() { SendMessage(EM_EMPTYUNDOBUFFER); }
  void GetRect(LPRECT area) const { SendMessage(EM_GETRECT, 0, reinterpret_cast<LPARAM>(area)); }
};

class AFX_CLASS CComboBox : public CWnd {
  DECLARE_DYNCREATE(CComboBox)
public:
  using CWnd::Create;
  BOOL Create(DWORD style, const RECT& area, CWnd* parent, UINT id);

  int GetCount() const { return send(CB_GETCOUNT); }
  int GetCurSel() const { return send(CB_GETCURSEL); }
  int SetCurSel(int index) { return send(CB_SETCURSEL, index); }
  // Answers the index at which the text ended up, which in a sorted box need not be the last. Use
  // that answer for SetItemData(), not the count.
  int AddString(LPCSTR text) { return send(CB_ADDSTRING, 0, text); }
  // An index of -1 appends. The text goes exactly where asked, even in a sorted box.
  int InsertString(int index, LPCSTR text) { return send(CB_INSERTSTRING, index, text); }
  int DeleteString(UINT index) { return send(CB_DELETESTRING, static_cast<int>(index)); }
  void ResetContent() { send(CB_RESETCONTENT); }
  // The search starts behind the given index and wraps round to the top, so -1 covers the list
  // from its beginning. When looping over hits, stop once the answer is not greater than the index
  // passed in.
  int FindString(int after, LPCSTR beginning) const { return send(CB_FINDSTRING, after, beginning); }
  int FindStringExact(int after, LPCSTR text) const { return send(CB_FINDSTRINGEXACT, after, text); }
  int SelectString(int after, LPCSTR beginning) { return send(CB_SELECTSTRING, after, beginning); }
  void GetLBText(int index, CString& text) const;
  // The buffer's size is not passed on, so it must hold GetLBTextLen() characters and the closing
  // zero.
  int GetLBText(int index, LPSTR text) const { return send(CB_GETLBTEXT, index, text); }
  int GetLBTextLen(int index) const { return send(CB_GETLBTEXTLEN, index); }
  // Sent directly, since send() would cut a stored pointer to 32 bits. The error value is -1 as
  // well, so stored data of -1 cannot be told from a wrong index.
  DWORD_PTR GetItemData(int index) const {
    return static_cast<DWORD_PTR>(SendMessage(CB_GETITEMDATA, static_cast<WPARAM>(index)));
  }
  int SetItemData(int index, DWORD_PTR data) {
    return static_cast<int>(
        SendMessage(CB_SETITEMDATA, static_cast<WPARAM>(index), static_cast<LPARAM>(data)));
  }
  /// -1 asks for the closed field.
  int GetItemHeight(int index) const { return send(CB_GETITEMHEIGHT, index); }
  void ShowDropDown(BOOL show = TRUE) { send(CB_SHOWDROPDOWN, show); }
  int GetDroppedWidth() const { return send(CB_GETDROPPEDWIDTH); }
  int SetDroppedWidth(UINT width) { return send(CB_SETDROPPEDWIDTH, static_cast<int>(width)); }
  BOOL LimitText(int count) { return send(CB_LIMITTEXT, count); }

private:
  // A negative index is sign-extended to WPARAM, so -1 arrives as the -1 the messages expect. A
  // missing text becomes an lParam of 0.
  int send(UINT message, int wParam = 0, LPCSTR text = nullptr) const {
    return static_cast<int>(
        SendMessage(message, static_cast<WPARAM>(wParam), reinterpret_cast<LPARAM>(text)));
  }
};

class AFX_CLASS CListBox : public CWnd {
  DECLARE_DYNCREATE(CListBox)
public:
  using CWnd::Create;
  BOOL Create(DWORD style, const RECT& area, CWnd* parent, UINT id);

  int GetCount() const { return send(LB_GETCOUNT); }
  int GetCurSel() const { return send(LB_GETCURSEL); }
  // With -1 the selection is cleared, and the answer is then -1 too, although nothing failed.
  int SetCurSel(int index) { return send(LB_SETCURSEL, index); }
  int AddString(LPCSTR text) { return send(LB_ADDSTRING, 0, text); }
  int InsertString(int index, LPCSTR text) { return send(LB_INSERTSTRING, index, text); }
  int DeleteString(UINT index) { return send(LB_DELETESTRING, static_cast<int>(index)); }
  void ResetContent() { send(LB_RESETCONTENT); }
  int FindString(int after, LPCSTR beginning) const { return send(LB_FINDSTRING, after, beginning); }
  // Searches like FindString(), wrapping round at the end, and also selects the hit. Without a hit
  // it answers -1 and the selection stays as it was.
  int SelectString(int after, LPCSTR beginning) { return send(LB_SELECTSTRING, after, beginning); }
  void GetText(int index, CString& text) const;
  // The buffer must have room for GetTextLen() characters and the closing zero, as no size reaches
  // the control.
  int GetText(int index, LPSTR text) const { return send(LB_GETTEXT, index, text); }
  int GetTextLen(int index) const { return send(LB_GETTEXTLEN, index); }
  DWORD_PTR GetItemData(int index) const {
    return static_cast<DWORD_PTR>(SendMessage(LB_GETITEMDATA, static_cast<WPARAM>(index)));
  }
  // The data is only a number to the list box. If it is a pointer, the caller still has to free
  // what it points to, before DeleteString() or ResetContent() drops the entry.
  int SetItemData(int index, DWORD_PTR data) {
    return static_cast<int>(
        SendMessage(LB_SETITEMDATA, static_cast<WPARAM>(index), static_cast<LPARAM>(data)));
  }

private:
  int send(UINT message, int wParam = 0, LPCSTR text = nullptr) const {
    return static_cast<int>(
        SendMessage(message, static_cast<WPARAM>(wParam), reinterpret_cast<LPARAM>(text)));
  }
};
