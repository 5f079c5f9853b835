#pragma once
#include <afxdlgs.h>

namespace kiv {

/// Asks where to save a picture, in any form that there is; proposes `name`.
class SaveDialog : public CFileDialog {
public:
  explicit SaveDialog(CWnd* parent, const char* name = nullptr)
      : CFileDialog(
            FALSE, ".jpg", name, OFN_HIDEREADONLY | OFN_OVERWRITEPROMPT,
            "JPG (*.jpg)|*.jpg|BMP (*.bmp)|*.bmp|TIF (*.tif)|*.tif|CMP (*.cmp)|*.cmp|PCX (*.pcx)|*.pcx|"
            "PSD (*.psd)|*.psd|PNG (*.png)|*.png|RAS (*.ras)|*.ras|PCT (*.pct)|*.pct|PDF (*.pdf)|*.pdf|"
            "RTF (*.rtf)|*.rtf|TXT (*.txt)|*.txt||",
            parent) {}
};

}  // namespace kiv
