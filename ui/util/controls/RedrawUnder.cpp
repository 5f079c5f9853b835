#include "ui/util/controls/RedrawUnder.h"

namespace kiv {

CRect placeInParent(const CWnd& control) {
  CRect place;
  control.GetWindowRect(place);
  ::MapWindowPoints(nullptr, ::GetParent(control.m_hWnd), reinterpret_cast<LPPOINT>(&place), 2);
  return place;
}

void RedrawUnder(CWnd& control) {
  if (HWND parent = ::GetParent(control.m_hWnd)) ::InvalidateRect(parent, placeInParent(control), TRUE);
}

}  // namespace kiv
