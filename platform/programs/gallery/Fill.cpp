#include "platform/programs/gallery/Fill.h"

#include <commctrl.h>

#include <initializer_list>

#include "platform/programs/gallery/ids.h"

namespace {

constexpr const char* kPorts[] = {"Parallel 1",       "Usb 1",  "Usb 2", "10.0.0.5", "10.0.0.17",
                                  "printer-2.office", "scanner"};

/// A control of a page.
class Control {
public:
  Control(HWND page, int id) : window_(GetDlgItem(page, id)) {}

  LRESULT tell(UINT message, WPARAM wParam = 0, LPARAM lParam = 0) const {
    return SendMessageA(window_, message, wParam, lParam);
  }
  LRESULT tell(UINT message, WPARAM wParam, const void* data) const {
    return tell(message, wParam, reinterpret_cast<LPARAM>(data));
  }
  void write(const char* text) const { SetWindowTextA(window_, text); }
  HWND window() const { return window_; }

private:
  HWND window_;
};

/// An enabled control and its disabled neighbour.
struct Pair {
  Control enabled, disabled;

  Pair(HWND page, int id) : enabled(page, id), disabled(page, id + 1) {}
  template <class Step>
  void each(Step step) const {
    step(enabled);
    step(disabled);
  }
};

void addColumn(const Control& table, int index, const char* title, int width) {
  LVCOLUMNA column{};
  column.mask = LVCF_TEXT | LVCF_WIDTH;
  column.pszText = const_cast<LPSTR>(title);
  column.cx = width;
  table.tell(LVM_INSERTCOLUMNA, static_cast<WPARAM>(index), &column);
}

void fillTable(const Control& table) {
  addColumn(table, 0, "Port", 100);
  addColumn(table, 1, "State", 60);
  for (int i = 0; const char* port : kPorts) {
    LVITEMA item{};
    item.mask = LVIF_TEXT;
    item.iItem = i;
    item.pszText = const_cast<LPSTR>(port);
    table.tell(LVM_INSERTITEMA, 0, &item);
    item.iSubItem = 1;
    item.pszText = const_cast<LPSTR>(i % 3 ? "ready" : "away");
    table.tell(LVM_SETITEMTEXTA, static_cast<WPARAM>(i++), &item);
  }
  LVITEMA chosen{};
  chosen.stateMask = chosen.state = LVIS_SELECTED | LVIS_FOCUSED;
  table.tell(LVM_SETITEMSTATE, 1, &chosen);
}

HTREEITEM addBranch(const Control& tree, HTREEITEM above, const char* text) {
  TVINSERTSTRUCTA branch{};
  branch.hParent = above;
  branch.hInsertAfter = TVI_LAST;
  branch.item.mask = TVIF_TEXT;
  branch.item.pszText = const_cast<LPSTR>(text);
  return reinterpret_cast<HTREEITEM>(tree.tell(TVM_INSERTITEMA, 0, &branch));
}

/// It goes with the page.
void addTip(HWND page, int id, const char* text) {
  HWND tip = CreateWindowExA(WS_EX_TOPMOST, TOOLTIPS_CLASSA, nullptr, WS_POPUP, 0, 0, 0, 0, page, nullptr,
                             nullptr, nullptr);
  TOOLINFOA tool{};
  tool.cbSize = sizeof tool;
  tool.uFlags = TTF_IDISHWND | TTF_SUBCLASS;
  tool.hwnd = page;
  tool.uId = reinterpret_cast<UINT_PTR>(GetDlgItem(page, id));
  tool.lpszText = const_cast<LPSTR>(text);
  SendMessageA(tip, TTM_ADDTOOLA, 0, reinterpret_cast<LPARAM>(&tool));
}

}  // namespace

void fillButtons(HWND page) {
  for (int id : {CHECKED, DISABLED_CHECKED, CHOSEN, DISABLED_CHOSEN}) CheckDlgButton(page, id, BST_CHECKED);
  CheckDlgButton(page, MIXED, BST_INDETERMINATE);
  addTip(page, OWN_PICTURE, "Its page paints it");
}

void fillFields(HWND page) {
  Pair(page, FIELD).each([](auto& field) { field.write("Office"); });
  Control(page, READ_ONLY).write("Not to be changed");
  Pair(page, SECRET).each([](auto& field) { field.write("secret"); });
  Pair(page, NUMBER_ARROWS).each([](auto& arrows) {
    arrows.tell(UDM_SETRANGE, 0, MAKELONG(99, 1));
    arrows.tell(UDM_SETPOS, 0, 15);
  });
  Pair(page, ADDRESS).each([](auto& address) {
    address.tell(IPM_SETADDRESS, 0, static_cast<LPARAM>(MAKEIPADDRESS(10, 0, 0, 5)));
  });
  for (int id : {CHOICE, OWN_CHOICE})
    Pair(page, id).each([](auto& choice) {
      for (const char* port : kPorts) choice.tell(CB_ADDSTRING, 0, port);
      choice.tell(CB_SETCURSEL, 1);
    });
  Pair(page, LINES).each([](auto& lines) { lines.write("One line,\r\nand another one"); });
}

void fillLists(HWND page) {
  for (int id : {LIST, LIST + 1, SORTED_LIST}) {
    const Control list(page, id);
    for (const char* port : kPorts) list.tell(LB_ADDSTRING, 0, port);
    list.tell(LB_SETCURSEL, 2);
  }
  Control(page, CHECK_TABLE).tell(LVM_SETEXTENDEDLISTVIEWSTYLE, 0, LVS_EX_CHECKBOXES | LVS_EX_FULLROWSELECT);
  fillTable(Control(page, TABLE));
  fillTable(Control(page, CHECK_TABLE));
}

void showSliderValue(HWND page) {
  SetDlgItemInt(page, SLIDER_VALUE, static_cast<UINT>(Control(page, SLIDER).tell(TBM_GETPOS)), FALSE);
}

void fillValues(HWND page) {
  Control(page, PROGRESS).tell(PBM_SETPOS, 40);
  Control(page, FULL_PROGRESS).tell(PBM_SETPOS, 100);
  for (int id : {SLIDER, UPRIGHT_SLIDER})
    Pair(page, id).each([](auto& slider) {
      slider.tell(TBM_SETRANGE, FALSE, MAKELONG(0, 10));
      slider.tell(TBM_SETPOS, TRUE, 3);
    });
  showSliderValue(page);
  Control(page, CLIP_VIEW).tell(ACM_OPENA, 0, MAKEINTRESOURCEA(CLIP_ID));
  const Control tree(page, TREE);
  HTREEITEM printers = addBranch(tree, TVI_ROOT, "Printers");
  for (const char* name : {"Office", "Kitchen"}) addBranch(tree, printers, name);
  addBranch(tree, addBranch(tree, TVI_ROOT, "Scanners"), "Office");
  tree.tell(TVM_EXPAND, TVE_EXPAND, reinterpret_cast<LPARAM>(printers));
}

void fillAddPort(HWND dialog) {
  SetDlgItemTextA(dialog, PORT_NAME, "Office");
  CheckDlgButton(dialog, BY_ADDRESS, BST_CHECKED);
  CheckDlgButton(dialog, KEEP_JOBS, BST_CHECKED);
  const Control devices(dialog, DEVICES);
  addColumn(devices, 0, "IP Address/Hostname", 0);
  devices.tell(LVM_SETCOLUMNWIDTH, 0, LVSCW_AUTOSIZE_USEHEADER);
}

void fillSelectPort(HWND page) {
  const Control ports(page, PORTS);
  for (int i = 0; i < 3; ++i) ports.tell(CB_ADDSTRING, 0, kPorts[i]);
  ports.tell(CB_SETCURSEL, 0);
}
