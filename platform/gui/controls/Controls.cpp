// The table of all controls.

#include "platform/gui/controls/Controls.h"

#include "platform/gui/controls/Control.h"
#include "platform/include/commctrl.h"

namespace platform {

// Each one's file has its own.
std::shared_ptr<Control> makeStatic(), makeButton(), makeEdit(), makeListBox(), makeDropList(),
    makeComboBox(), makeUpDown(), makeProgress(), makeIpAddress(), makeTab(), makeSlider(), makeListView(),
    makeToolTip(), makeAnimation(), makeTree();

namespace {

// One function for each `make`: a WNDPROC is handed nothing that tells the kind of control, so the
// template carries it.
template <Control::Make make>
LRESULT CALLBACK procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  return Control::receive(make, window, message, wParam, lParam);
}

// With CS_DBLCLKS the second press of a quick pair comes as WM_LBUTTONDBLCLK; a class without it,
// such as Button, gets two plain presses.
const struct {
  const char* name;
  WNDPROC procedure;
  UINT style = 0;
  LPCSTR cursor = IDC_ARROW;
} kControls[] = {
    {"Static", procedure<makeStatic>, CS_DBLCLKS},
    {"Button", procedure<makeButton>},
    {"Edit", procedure<makeEdit>, CS_DBLCLKS, IDC_IBEAM},
    {"ListBox", procedure<makeListBox>, CS_DBLCLKS},
    {"ComboLBox", procedure<makeDropList>, CS_SAVEBITS},
    {"ComboBox", procedure<makeComboBox>},
    {UPDOWN_CLASSA, procedure<makeUpDown>},
    {PROGRESS_CLASSA, procedure<makeProgress>},
    {WC_IPADDRESSA, procedure<makeIpAddress>},
    {WC_TABCONTROLA, procedure<makeTab>},
    {TRACKBAR_CLASSA, procedure<makeSlider>},
    {WC_LISTVIEWA, procedure<makeListView>, CS_DBLCLKS},
    {TOOLTIPS_CLASSA, procedure<makeToolTip>, CS_SAVEBITS},
    {ANIMATE_CLASSA, procedure<makeAnimation>},
    {WC_TREEVIEWA, procedure<makeTree>, CS_DBLCLKS},
};

}  // namespace

void registerControls() {
  for (auto& control : kControls) {
    WNDCLASSA description{};
    // CS_GLOBALCLASS lets every module of the process make windows of these classes.
    description.style = control.style | CS_GLOBALCLASS;
    description.lpfnWndProc = control.procedure;
    // Room for the pointer that Control::receive() stores. The system fills it with zeros, and by
    // that receive() knows a window that has no object yet.
    description.cbWndExtra = sizeof(Control*);
    description.hCursor = LoadCursorA(nullptr, control.cursor);
    description.lpszClassName = control.name;
    RegisterClassA(&description);
  }
}

}  // namespace platform

void WINAPI InitCommonControls() {}

// TRUE whatever classes are asked for: registerControls() registers the whole table at once, so
// the argument is not read.
BOOL WINAPI InitCommonControlsEx(const INITCOMMONCONTROLSEX*) {
  return TRUE;
}
