#pragma once
#include <afxdlgs.h>

namespace kiv {

/// Asks for any file.
class OpenDialog : public CFileDialog {
public:
  explicit OpenDialog(CWnd* parent)
      : CFileDialog(TRUE, nullptr, nullptr, OFN_HIDEREADONLY, nullptr, parent) {}
};

/// Asks for a picture, which becomes the current one. Answers its path; empty when there is no new one: the person has
/// turned back, or knows why.
CString loadImage(CWnd* parent);

}  // namespace kiv
