#pragma once
// The preferences as the driver's windows open them, for tests: the library under its delivered name, its exports
// alone.
//
//   TEST_F(Quality, StaysDraft) {
//     DeskWindow window = open();
//     window.click(IDC_DRAFT).click(IDOK);
//     EXPECT_EQ(result().dmPrintQuality, LCDEVMODE::kDraft);
//   }

#include <afxwin.h>
#include <gmock/gmock.h>

#include <cstring>
#include <filesystem>
#include <utility>

#include "driver/settings/LCDEVMODE.h"
#include "framework/settings/RegistryKey.h"
#include "platform/computer/Desk.h"
#include "tests/kit/Pixels.h"
#include "ui/prefs/resources/resource.h"
#include "ui/util/controls/CTransparentBmp.h"
#include "ui/util/options/PlayedOptions.h"
#include "ui/util/registry/StatusRecords.h"

namespace kiv {

/// Of the main window's page selector, by the height where they are clicked.
enum Tab { kQualityTab = 90, kPaperTab = 180, kLayoutTab = 280 };
inline platform::DeskWindow& showTab(platform::DeskWindow& window, Tab tab) {
  const platform::Area inside = window.inside();
  return window.clickAt(inside.x + 60, inside.y + tab);
}

class PlayedPreferences : public testing::Test {
protected:
  static constexpr char kPrinter[] = "Office";
  static constexpr char kFolder[] = "C:\\WINDOWS\\system32\\spool\\drivers\\w32x86\\3\\";

  /// Product A is the profile "home", product B this one.
  static PlayedOptions productB() {
    return PlayedOptions(PlayedOptions::kOffice)
        .set("IDO_IMAGE_SHARPENING", 1)
        .set("IDO_DUALPAPERTRAY", 0)
        .set("IDO_DEFAULT_IWANTTO_MENU", 0);
  }

  template <class Function, class... Values>
  auto call(const char* name, Values... values) const {
    return reinterpret_cast<Function*>(GetProcAddress(library_, name))(values...);
  }

  explicit PlayedPreferences(const PlayedOptions& product = PlayedOptions()) {
    using platform::Computer;
    Computer& computer = Computer::own();
    product.install();
    const std::string drivers = "spool/drivers/w32x86/3/";
    computer.deliver("modules/vrkbprp.dll", drivers + "vr__prp.dll");
    computer.deliver("modules/prpr.dll", drivers + "vrkbprpr.dll");
    computer.deliver("modules/prpb.dll", "vrkbprpb.dll");
    computer.deliver("programs/noted.exe", drivers + "vrkbrlqx.exe");
    computer.deliver("programs/winhlp32.exe", "../winhlp32.exe");
    for (const char* file : {"C:\\started.txt", "C:\\help.txt", "C:\\usage.txt"})
      std::filesystem::remove(computer.file(file));
    RegistryKey::recurseDeleteKey("Printers", HKEY_CURRENT_USER);
    setLocale("407");

    status.iMedia = 1;
    port.iPortType = PORTINFO::kUsb;
    strcpy(port.SerialNumber, "S1");
    ink.iLogCartID1 = 80;  // colour and black
    ink.iLogCartID2 = 48;

    library_ = LoadLibraryA((std::string(kFolder) + "vr__prp.dll").c_str());
    if (!library_) throw std::runtime_error("the preferences cannot be loaded");
    call<void()>("PPInit");
    strcpy(record.dmPrinterFriendlyName, kPrinter);
    call<void(LCDEVMODE*)>("PPDefaultGenDevMode", &record);
  }
  ~PlayedPreferences() override {
    desk.reset();  // closes what a failed test has left open
    unload();
  }
  void unload() {
    if (!library_) return;
    call<void()>("PPTerminate");
    FreeLibrary(std::exchange(library_, nullptr));
  }

  static void setLocale(const std::string& number) {
    RegistryKey("Control Panel\\International", true, HKEY_CURRENT_USER).setValue("Locale", number);
  }

  /// With the record as it is now.
  platform::DeskWindow open() {
    end_ = desk->run([this] {
      call<void(LCDEVMODE*, STATUSINFO*, PORTINFO*, INKINFO*)>("PPStart", &record, &status, &port, &ink);
    });
    return desk->window(record.dmPrinterFriendlyName);
  }
  platform::DeskWindow open(Tab tab) {
    platform::DeskWindow window = open();
    return showTab(window, tab);
  }
  /// When the window has been closed: the same record.
  LCDEVMODE& result() {
    if (end_.valid()) end_.get();
    return record;
  }

  /// What the preferences remember for the printer: setting("AUTOMEDIA", "Auto Media")
  static std::optional<DWORD> setting(const std::string& subKey, const std::string& name) {
    const std::string path = std::string("Printers\\") + kPrinter + "\\GUI\\" + subKey;
    DWORD value = 0;
    if (!registryKeyExists(path, HKEY_CURRENT_USER)) return {};
    return RegistryKey(path, false, HKEY_CURRENT_USER).getValue(name, value) ? std::optional(value)
                                                                             : std::nullopt;
  }

  /// As it is now, from its upper left corner.
  Pixels read(const platform::DeskWindow& window) {
    const platform::Area all = window.area();
    auto readAll = [&] {
      const HWND handle = FindWindowA(nullptr, window.title().c_str());
      const HDC screen = GetWindowDC(handle);
      const Pixels pixels(screen, all.width, all.height);
      ReleaseDC(handle, screen);
      return pixels;
    };
    return desk->run(readAll).get();  // a thread that has drawn keeps others out until it ends
  }

  /// Whether the control's place shows that picture of the preferences.
  bool shows(const platform::DeskWindow& window, int control, UINT picture) {
    const HWND handle = FindWindowA(nullptr, window.title().c_str());
    platform::Area place = window.area(control);
    // Pages use some numbers of the summary again.
    if (const HWND own = GetDlgItem(handle, control)) {
      RECT frame, area;
      GetWindowRect(handle, &frame);
      GetWindowRect(own, &area);
      place.x = area.left - frame.left, place.y = area.top - frame.top;
      place.width = area.right - area.left, place.height = area.bottom - area.top;
    }
    const Pixels seen = read(window);

    CBitmap bitmap;
    bitmap.Attach(LoadImageA(GetModuleHandleA("vrkbprpb.dll"), MAKEINTRESOURCEA(picture), IMAGE_BITMAP,
                             place.width, place.height, LR_CREATEDIBSECTION));
    CDC memory;
    memory.CreateCompatibleDC(nullptr);
    CBitmap* before = memory.SelectObject(&bitmap);
    const Pixels expected(memory, place.width, place.height);
    memory.SelectObject(before);
    for (int y = 0; y < place.height; ++y)
      for (int x = 0; x < place.width; ++x)
        if (expected.at(x, y) != kTransparent && seen.at(place.x + x, place.y + y) != expected.at(x, y))
          return false;
    return true;
  }

  std::optional<platform::Desk> desk{std::in_place};
  LCDEVMODE record{};
  STATUSINFO status{};
  PORTINFO port{};
  INKINFO ink{};

private:
  HMODULE library_ = nullptr;
  std::future<void> end_;
};

}  // namespace kiv
