#pragma once
#include <afxcmn.h>

namespace kiv {

constexpr COLORREF kDefaultColour = 0xFF000000;

/// A palette of 40 colours that drops down from a CColourPicker. A box above it chooses the default colour, one below
/// it opens the system's dialog for all colours; each is there when it has a text. Mouse and keyboard lead through it,
/// and the picker gets a message at each step (ColourMessage) and at the end.
class CColourPopup : public CWnd {
public:
  CColourPopup();
  CColourPopup(CPoint corner, COLORREF colour, CWnd* picker, const char* defaultText, const char* customText);

  using CWnd::Create;
  /// At that corner on the screen, or where it fits.
  BOOL Create(CPoint corner, COLORREF colour, CWnd* picker, const char* defaultText, const char* customText);
  static COLORREF GetColour(int index);
  static const char* GetColourName(int index);

  BOOL PreTranslateMessage(MSG* message) override;

protected:
  void OnPaint();
  void OnMouseMove(UINT flags, CPoint point);
  void OnLButtonDown(UINT flags, CPoint point);
  void OnLButtonUp(UINT flags, CPoint point);
  void OnKeyDown(UINT key, UINT count, UINT flags);
  void OnKillFocus(CWnd* next);
  LRESULT OnActivateApp(WPARAM isActive, LPARAM);
  BOOL OnQueryNewPalette();
  void OnPaletteChanged(CWnd* window);
  DECLARE_MESSAGE_MAP()

private:
  // In place of a colour's number.
  enum { kDefaultBox = -3, kCustomBox = -2, kNone = -1 };

  void layOut(CPoint corner);
  void keepOnScreen(CRect& window) const;
  void createTips();
  int FindCellFromColour(COLORREF colour) const;
  CRect placeOf(int cell) const;
  int cellAt(CPoint point) const;

  // Where a key leads, so many cells on or back.
  int forward(int cell, int by) const;
  int backward(int cell, int by) const;

  void change(int cell);
  void EndSelection(bool isChosen);
  bool askForColour();

  void drawCell(CDC& dc, int cell);
  void drawBox(CDC& dc, int cell);
  void drawEdge(CDC& dc, int cell, CRect area);

  CWnd* picker_ = nullptr;
  CString defaultText_, customText_;
  CRect defaultBox_, customBox_;
  int current_ = kNone, chosen_ = kNone;
  COLORREF first_ = 0, colour_ = 0;
  CToolTipCtrl tips_;
  CPalette palette_;
  bool isAsking_ = false;  // the system's dialog is open
  bool hasEnded_ = false;
};

}  // namespace kiv
