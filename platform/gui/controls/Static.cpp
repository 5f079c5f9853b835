// Texts, pictures and lines.

#include "platform/gui/controls/Control.h"

namespace platform {
namespace {

class Static : public Control {
  LRESULT answer(UINT message, WPARAM wParam, LPARAM lParam) override {
    switch (message) {
      case WM_CREATE:
        loadPicture(*reinterpret_cast<CREATESTRUCTA*>(lParam));
        break;
      // What does not listen lets the mouse through to what lies below.
      case WM_NCHITTEST:
        return has(SS_NOTIFY) ? HTCLIENT : HTTRANSPARENT;
      case WM_GETDLGCODE:
        return DLGC_STATIC;
      case WM_LBUTTONDOWN:
        report(STN_CLICKED);
        return 0;
      case WM_LBUTTONDBLCLK:
        report(STN_DBLCLK);
        return 0;
      case STM_SETICON:
        return reinterpret_cast<LRESULT>(show(reinterpret_cast<HANDLE>(wParam)));
      case STM_SETIMAGE:
        return reinterpret_cast<LRESULT>(show(reinterpret_cast<HANDLE>(lParam)));
      case STM_GETICON:
      case STM_GETIMAGE:
        return reinterpret_cast<LRESULT>(picture_);
    }
    return Control::answer(message, wParam, lParam);
  }

  void paint(HDC dc, const RECT& area) override {
    if (type() == SS_ICON || type() == SS_BITMAP) return paintPicture(dc, area);
    if (!look::shape(dc, area, style())) look::text(dc, area, text(), format(), lookStates());
  }

  DWORD type() const { return style() & SS_TYPEMASK; }

  UINT format() const {
    UINT format = (has(SS_NOPREFIX) ? DT_NOPREFIX : 0) | (has(SS_EDITCONTROL) ? DT_EDITCONTROL : 0);
    if (GetWindowLongA(window_, GWL_EXSTYLE) & static_cast<LONG>(WS_EX_RIGHT)) format |= DT_RIGHT;
    if (has(SS_CENTERIMAGE)) format |= DT_VCENTER | DT_SINGLELINE;
    switch (type()) {
      case SS_SIMPLE:
        return format | DT_SINGLELINE;
      case SS_LEFTNOWORDWRAP:
        return format;
      case SS_CENTER:
        return format | DT_CENTER | DT_WORDBREAK;
      case SS_RIGHT:
        return format | DT_RIGHT | DT_WORDBREAK;
      default:
        return format | DT_WORDBREAK;
    }
  }

  // The title names the picture: "#123", or a name.
  void loadPicture(const CREATESTRUCTA& create) {
    if ((type() != SS_ICON && type() != SS_BITMAP) || !create.lpszName || !*create.lpszName) return;
    show(LoadImageA(create.hInstance, create.lpszName, type() == SS_ICON ? IMAGE_ICON : IMAGE_BITMAP, 0, 0,
                    0));
  }

  /// Its program keeps the picture; answers the previous one.
  HANDLE show(HANDLE picture) {
    HANDLE previous = std::exchange(picture_, picture);
    SIZE size = pictureSize();
    if (size.cx && !has(SS_CENTERIMAGE | SS_REALSIZEIMAGE)) {
      int frame = 2 * look::frameWidth(style(), static_cast<DWORD>(GetWindowLongA(window_, GWL_EXSTYLE)));
      SetWindowPos(window_, nullptr, 0, 0, size.cx + frame, size.cy + frame,
                   SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
    }
    repaint();
    return previous;
  }

  SIZE pictureSize() const {
    if (!picture_) return {};
    if (type() == SS_ICON) return {GetSystemMetrics(SM_CXICON), GetSystemMetrics(SM_CYICON)};
    BITMAP bitmap{};
    GetObjectA(picture_, sizeof bitmap, &bitmap);
    return {bitmap.bmWidth, bitmap.bmHeight};
  }

  void paintPicture(HDC dc, const RECT& area) {
    SIZE size = pictureSize();
    if (!size.cx) return;
    bool isCentred = has(SS_CENTERIMAGE);
    int x = isCentred ? (area.right - size.cx) / 2 : 0, y = isCentred ? (area.bottom - size.cy) / 2 : 0;
    if (type() == SS_ICON) {
      DrawIconEx(dc, x, y, static_cast<HICON>(picture_), 0, 0, 0, nullptr, DI_NORMAL);
      return;
    }
    HDC memory = CreateCompatibleDC(dc);
    HGDIOBJ old = SelectObject(memory, picture_);
    BitBlt(dc, x, y, size.cx, size.cy, memory, 0, 0, SRCCOPY);
    SelectObject(memory, old);
    DeleteDC(memory);
  }

  HANDLE picture_ = nullptr;
};

}  // namespace

std::shared_ptr<Control> makeStatic() {
  return std::make_shared<Static>();
}

}  // namespace platform
