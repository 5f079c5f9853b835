#include "ui/prefs/tasks/TaskDialog.h"

#include <algorithm>

#include "ui/prefs/Help.h"
#include "ui/prefs/Preferences.h"
#include "ui/prefs/paper/PaperChooser.h"
#include "ui/prefs/quality/Media.h"
#include "ui/prefs/resources/texts.h"

namespace kiv {

IMPLEMENT_DYNAMIC(TaskDialog, PanelDialog)

BOOL TaskDialog::OnInitDialog() {
  boldFont_.SetBold(TRUE);
  return PanelDialog::OnInitDialog();
}

// ---- choices --------------------------------------------------------------------------------------------------

void TaskDialog::AddChoices(LONG& value, const std::vector<Choice>& choices) {
  for (const Choice& choice : choices) {
    const ControlText text{choice.control, choice.text};
    setTexts(*this, {&text, 1}, font_);
    CGUIButton& picture = *pictures_.emplace_back(std::make_unique<CGUIButton>());
    picture.SubclassDlgItem(static_cast<UINT>(choice.pictureControl), this);
    picture.Initialize(choice.picture, choice.picture, kTransparent, 0);
  }
  show(groups_.emplace_back(Group{&value, choices}));
}

void TaskDialog::show(const Group& group) {
  for (const Choice& choice : group.choices)
    CheckDlgButton(choice.control, group.isEnabled && choice.value == *group.value);
}

void TaskDialog::EnableChoices(const LONG& value, bool areEnabled) {
  Group& group = *std::ranges::find(groups_, &value, &Group::value);
  group.isEnabled = areEnabled;
  for (const Choice& choice : group.choices)
    for (int control : {choice.control, choice.pictureControl}) GetDlgItem(control)->EnableWindow(areEnabled);
  show(group);
}

void TaskDialog::HideChoice(int control) {
  for (const Group& group : groups_)
    for (const Choice& choice : group.choices) {
      if (choice.control != control) continue;
      GetDlgItem(control)->EnableWindow(FALSE);
      for (int part : {control, choice.pictureControl}) GetDlgItem(part)->ShowWindow(SW_HIDE);
    }
}

void TaskDialog::SetPicture(int control, UINT picture) {
  const auto button = std::ranges::find(pictures_, control, [](auto& each) { return each->GetDlgCtrlID(); });
  (*button)->Initialize(picture, picture, kTransparent, 0);
}

bool TaskDialog::choose(int control) {
  for (const Group& group : groups_)
    for (const Choice& choice : group.choices) {
      if (choice.control != control && choice.pictureControl != control) continue;
      *group.value = choice.value;
      show(group);
      OnChoice();
      return true;
    }
  return false;
}

// ---- the rest -------------------------------------------------------------------------------------------------

void TaskDialog::AddHelp(std::initializer_list<HelpButton> buttons) {
  help_ = buttons;
  for (const HelpButton& button : help_) {
    SetDlgItemText(button.control, getText(TXT_HELP));
    SetBold({button.control});
  }
}

BOOL TaskDialog::OnCommand(WPARAM wParam, LPARAM lParam) {
  if (const int control = LOWORD(wParam); HIWORD(wParam) == BN_CLICKED) {
    if (choose(control)) return TRUE;
    for (const HelpButton& button : help_)
      if (button.control == control) return LaunchHelpTopic(settings_, button.topic), TRUE;
  }
  return PanelDialog::OnCommand(wParam, lParam);
}

bool TaskDialog::hasBestQuality() {
  return preferences().product.getNumber("IDO_SUPPORT_BESTPRINTQUALITY") != 0;
}

UINT TaskDialog::getQualityHint(UINT usual, UINT forPhotos) {
  const bool isForPhotos = preferences().product.CompareSetting("IDO_SUPPORT_PHOTOPRINTQUALITY", 1);
  return !hasBestQuality() && isForPhotos ? forPhotos : usual;
}

void TaskDialog::usePlainPaper() {
  PaperChooser(settings_).SwitchToPlain();
  settings_.paper.SetMediaType(LCDEVMODE::kPlainPaper);
}

void TaskDialog::OnOK() {
  apply();
  settings_.window->UpdateTabButton();
  EndDialog(IDOK);
}

void TaskDialog::drawOn(CDC& dc) {
  for (auto& picture : pictures_) picture->DrawButton(&dc);
}

}  // namespace kiv
