#pragma once
#include "ui/prefs/resources/pictures.h"
#include "ui/prefs/resources/texts.h"
#include "ui/prefs/tasks/PanelDialog.h"
#include "ui/util/controls/CGUIButton.h"

namespace kiv {

/// A dialog of the task menu. Each choice has a picture, which can be clicked, too, and stands for a value. The values
/// are members of the dialog until OK brings them into the settings.
///
///   AddChoices(edge_, {{DMDUP_VERTICAL, IDC_BIND_AT_SIDE, TXT_BIND_AT_SIDE, IDC_BIND_AT_SIDE_PICTURE,
///                       PIC_BIND_AT_SIDE}, ...});
///
/// Questions about settings that do not go together come while the dialog is still there.
class TaskDialog : public PanelDialog {
  DECLARE_DYNAMIC(TaskDialog)
protected:
  using PanelDialog::PanelDialog;

  struct Choice {
    LONG value;
    int control;
    UINT text;
    int pictureControl;
    UINT picture;
  };
  /// Marks the one with the value; a click changes it.
  void AddChoices(LONG& value, const std::vector<Choice>& choices);
  /// Of those that cannot be made none is marked.
  void EnableChoices(const LONG& value, bool areEnabled);
  void HideChoice(int control);
  void SetPicture(int control, UINT picture);
  /// One has been made.
  virtual void OnChoice() {}

  struct HelpButton {
    int control;
    DWORD topic;
  };
  void AddHelp(std::initializer_list<HelpButton> buttons);
  void SetBold(std::initializer_list<int> controls) { setFonts(*this, controls, boldFont_); }

  static bool hasBestQuality();
  /// Some products call the better quality that of photos.
  static UINT getQualityHint(UINT usual, UINT forPhotos);

  /// For OK: what only plain paper can do.
  void usePlainPaper();
  /// Brings the choices into the settings.
  virtual void apply() = 0;

  BOOL OnInitDialog() override;
  BOOL OnCommand(WPARAM wParam, LPARAM lParam) override;
  void OnOK() override;
  void drawOn(CDC& dc) override;

private:
  struct Group {
    LONG* value;
    std::vector<Choice> choices;
    bool isEnabled = true;
  };
  void show(const Group& group);
  bool choose(int control);

  std::vector<Group> groups_;
  std::vector<std::unique_ptr<CGUIButton>> pictures_;
  std::vector<HelpButton> help_;
  CGUIFont boldFont_;
};

}  // namespace kiv
