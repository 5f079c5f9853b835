#pragma once
#include "ui/util/options/SettingsLibrary.h"

namespace kiv {

/// The font of all captions that these windows draw themselves. Face, size and character set are texts of the settings
/// library, so that a translated one changes it everywhere. Heights are tenths of a point.
class CGUIFont : public CObject {
  DECLARE_DYNAMIC(CGUIFont)
public:
  /// Says so in a message box when there is no settings library.
  CGUIFont();

  /// Until the next change.
  CFont* GetFont() { return &font_; }

  LOGFONTA GetLogFont() const { return description_; }
  void SetLogFont(const LOGFONTA& description);
  int GetHeight() const { return description_.lfHeight; }
  void SetHeight(int tenthsOfPoint);
  CString GetTypeFaceName() const { return description_.lfFaceName; }
  void SetTypeFaceName(const CString& face);
  BOOL GetBold() const { return isBold_; }
  void SetBold(BOOL isBold);
  void SetUnderline(BOOL isUnderlined);

private:
  void create() { font_.CreatePointFontIndirect(&description_); }

  SettingsLibrary settings_;
  LOGFONTA description_{};
  CFont font_;
  BOOL isBold_ = FALSE;
};

}  // namespace kiv
