#pragma once
#include <afxwin.h>

#include <optional>

namespace kiv {

/// A list whose rows stand for numbers: an open one, or one that drops down.
class NumberList : public CWnd {
public:
  void add(const CString& text, LONG number);
  void clear();
  /// Nothing when no row is chosen.
  std::optional<LONG> getChosen() const;
  /// False when there is no such row; the choice stays as it was then.
  bool choose(LONG number);

private:
  /// Both kinds know the same messages under different numbers.
  LRESULT send(UINT dropDown, UINT open, WPARAM wParam = 0, LPARAM lParam = 0) const;
  int count() const;
  LONG numberAt(int row) const;
};

}  // namespace kiv
