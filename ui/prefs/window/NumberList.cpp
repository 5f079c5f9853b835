#include "ui/prefs/window/NumberList.h"

#include <string_view>

namespace kiv {

LRESULT NumberList::send(UINT dropDown, UINT open, WPARAM wParam, LPARAM lParam) const {
  char name[16] = "";
  ::GetClassNameA(m_hWnd, name, sizeof name);
  return SendMessage(std::string_view(name) == "ComboBox" ? dropDown : open, wParam, lParam);
}

int NumberList::count() const {
  return static_cast<int>(send(CB_GETCOUNT, LB_GETCOUNT));
}
LONG NumberList::numberAt(int row) const {
  return static_cast<LONG>(send(CB_GETITEMDATA, LB_GETITEMDATA, static_cast<WPARAM>(row)));
}

void NumberList::add(const CString& text, LONG number) {
  const LRESULT row =
      send(CB_ADDSTRING, LB_ADDSTRING, 0, reinterpret_cast<LPARAM>(static_cast<LPCSTR>(text)));
  send(CB_SETITEMDATA, LB_SETITEMDATA, static_cast<WPARAM>(row), number);
}
void NumberList::clear() {
  send(CB_RESETCONTENT, LB_RESETCONTENT);
}

std::optional<LONG> NumberList::getChosen() const {
  const LRESULT row = send(CB_GETCURSEL, LB_GETCURSEL);
  if (row < 0) return {};
  return numberAt(static_cast<int>(row));
}

bool NumberList::choose(LONG number) {
  if (getChosen() == number) return true;
  for (int row = 0; row < count(); ++row)
    if (numberAt(row) == number) {
      send(CB_SETCURSEL, LB_SETCURSEL, static_cast<WPARAM>(row));
      return true;
    }
  return false;
}

}  // namespace kiv
