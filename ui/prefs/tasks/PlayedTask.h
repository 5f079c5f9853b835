#pragma once
#include <gmock/gmock.h>

#include "driver/settings/FillDefaultDevMode.h"
#include "platform/computer/Desk.h"
#include "platform/computer/TestKey.h"
#include "ui/prefs/conflicts/SettingsConflictDlg.h"
#include "ui/prefs/model/PrinterSettings.h"
#include "ui/util/dialogs/CallersResources.h"

namespace kiv {

/// For tests: what a dialog of the task menu needs, without the menu and the main window. Their questions are asked.
class PlayedTask : public testing::Test, private SettingsWindow {
protected:
  PlayedTask() {
    TestKey("Control Panel\\International", HKEY_CURRENT_USER).set("Locale", "407");
    settings.SetLocalePaperDefaults();
    platform::Computer::own().install("prpb.dll", "prpb.dll");
    pictures_ = OutsideLibrary("prpb.dll");
    new CDynLinkLibrary(pictures_.handle());  // the search chain keeps it

    FillDefaultDevMode(record);
    settings.Load(record);
    settings.window = this;
    settings.resolves = true;
  }

  const OutsideLibrary options_ = PlayedOptions().load();
  const CallersResources texts_{"prpr.dll"};
  OutsideLibrary pictures_;
  platform::Desk desk;
  LCDEVMODE record{};
  PrinterSettings settings;

private:
  int askConflict(const ConflictQuestion& question) override {
    return static_cast<int>(SettingsConflictDlg(question, nullptr).DoModal());
  }
  void UpdateTabButton() override {}
  void redraw() override {}
};

}  // namespace kiv
