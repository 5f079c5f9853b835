#include "platform/base/LastError.h"
#include "platform/gui/sheets/Sheet.h"

using namespace platform;

INT_PTR WINAPI PropertySheetA(LPCPROPSHEETHEADERA header) {
  if (!header || header->dwSize < sizeof *header) return fail<INT_PTR>(ERROR_INVALID_PARAMETER, -1);
  auto sheet = std::make_shared<Sheet>(*header);
  HWND window = Sheet::build(sheet, *header);
  if (!window) return -1;
  if (!(header->dwFlags & PSH_MODELESS)) return runDialog(window, header->hwndParent, 0);
  startDialog(window, 0, sheet->isShown());
  return reinterpret_cast<INT_PTR>(IsWindow(window) ? window : nullptr);
}
