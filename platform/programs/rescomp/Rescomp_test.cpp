#include <gmock/gmock.h>
#include <winuser.h>

#include <cstdio>
#include <fstream>

#include "platform/computer/Computer.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// The test program has sample.rc for its own resources.
std::string_view data(LPCSTR type, LPCSTR name, HMODULE module = nullptr) {
  HRSRC resource = FindResourceA(module, name, type);
  if (!resource) return "none";
  return {static_cast<const char*>(LockResource(LoadResource(nullptr, resource))),
          SizeofResource(nullptr, resource)};
}

std::string text(UINT id) {
  char buffer[100];
  LoadStringA(nullptr, id, buffer, sizeof buffer);
  return buffer;
}

TEST(Rescomp, FillsSeriesWithWhatNothingElseDefines) {
  EXPECT_EQ(text(81), "Error");
  EXPECT_EQ(text(104), "Vorn X100 says \"Hello\"");
  EXPECT_EQ(text(80), "text 80");
  EXPECT_EQ(text(110), "text 110");
  EXPECT_EQ(text(111), "");
}

TEST(Rescomp, WritesDataAsTold) {
  EXPECT_EQ(data(MAKEINTRESOURCEA(24), "#2"), "<assembly/>");
  EXPECT_EQ(data(RT_RCDATA, "IDO_MODEL"), std::string_view("All-in-one 100\0\x07\0\1\0\0\0w\0", 23));
}

TEST(Rescomp, MakesSeveralLibrariesFromOneScript) {
  for (const auto& [library, model] :
       {std::pair("profile_home.dll", "Home 100"), {"profile_office.dll", "Office 100"}}) {
    platform::Computer::own().install(library, library);
    HMODULE module = LoadLibraryA(library);
    EXPECT_EQ(data(RT_RCDATA, "IDO_MODEL", module), model);
    FreeLibrary(module);
  }
}

template <class T>
T take(std::string_view& bytes) {
  T value;
  memcpy(&value, bytes.data(), sizeof value);
  bytes.remove_prefix(sizeof value);
  return value;
}
std::u16string takeText(std::string_view& bytes) {
  std::u16string text;
  while (WCHAR letter = take<WCHAR>(bytes)) text += letter;
  return text;
}

TEST(Rescomp, WritesDialogTemplates) {
  std::string_view bytes = data(RT_DIALOG, MAKEINTRESOURCEA(1041)), rest = bytes;
  auto align = [&] { rest.remove_prefix((bytes.size() - rest.size()) % 4 ? 2 : 0); };
  auto dialog = take<DLGTEMPLATE>(rest);
  EXPECT_EQ(dialog.style, WS_CHILD | WS_DISABLED | WS_CAPTION | DS_SETFONT);
  EXPECT_THAT((std::vector{dialog.x, dialog.y, dialog.cx, dialog.cy}), ElementsAre(0, 0, 136, 100));
  ASSERT_EQ(dialog.cdit, 3);
  EXPECT_EQ(take<DWORD>(rest), 0u) << "no menu, the dialogs' own class";
  EXPECT_EQ(takeText(rest), u"Select Port");
  EXPECT_EQ(take<WORD>(rest), 8);
  EXPECT_EQ(takeText(rest), u"MS Shell Dlg");

  align();
  auto label = take<DLGITEMTEMPLATE>(rest);
  EXPECT_EQ(label.style, WS_CHILD | WS_VISIBLE | WS_GROUP | SS_LEFT);
  EXPECT_EQ(label.id, 0xFFFF);
  EXPECT_EQ(take<DWORD>(rest), 0xFFFFu | DLGCLASS_STATIC << 16);
  EXPECT_EQ(takeText(rest), u"Please &select the port:");
  EXPECT_EQ(take<WORD>(rest), 0);

  align();
  auto combo = take<DLGITEMTEMPLATE>(rest);
  EXPECT_EQ(combo.style, WS_CHILD | WS_VISIBLE | WS_TABSTOP | CBS_DROPDOWNLIST);
  EXPECT_THAT((std::vector{combo.x, combo.y, combo.cx, combo.cy}), ElementsAre(26, 54, 79, 38));
  EXPECT_EQ(take<DWORD>(rest), 0xFFFFu | DLGCLASS_COMBOBOX << 16);
  EXPECT_EQ(take<DWORD>(rest), 0u);

  align();
  auto picture = take<DLGITEMTEMPLATE>(rest);
  EXPECT_EQ(picture.style, WS_CHILD | SS_BITMAP);
  EXPECT_EQ(picture.dwExtendedStyle, WS_EX_STATICEDGE);
  take<DWORD>(rest);
  EXPECT_EQ(take<DWORD>(rest), 0xFFFFu | 5310 << 16);
}

class Faults : public testing::Test {
protected:
  // What the compiler says about a script, and whether it wrote anything.
  static std::string compile(const std::string& script) {
    const std::string folder = platform::Computer::own().root(), out = folder + "/out.res";
    std::ofstream(folder + "/script") << "# 10 \"ports.rc\"\n" << script;
    FILE* compiler = popen(("'" RESCOMP "' '" + out + "' '" + folder + "/script' 2>&1").c_str(), "r");
    char said[1000] = "";
    said[fread(said, 1, sizeof said - 1, compiler)] = '\0';
    const bool worked = pclose(compiler) == 0;
    EXPECT_EQ(std::ifstream(out).good(), worked);
    return said;
  }
};

TEST_F(Faults, AreToldWithTheirPlaceAndWriteNothing) {
  const std::string dialog = "7 DIALOG 0, 0, 9, 9\nBEGIN\n";
  const struct {
    std::string script, said;
  } cases[] = {
      {"STRINGTABLE BEGIN 1 \"a\"\n1 \"b\" END", "ports.rc:11: string 1 is there twice\n"},
      {"7 RCDATA BEGIN END\n8 RCDATA BEGIN END 7 RCDATA BEGIN END", "ports.rc:11: 7 is there twice\n"},
      {dialog + "EDITTEXT 5, 1, 1, 1, 1\nEDITTEXT 5, 1, 1, 1, 1 END",
       "ports.rc:13: the dialog has a control 5 already\n"},
      {dialog + "EDITTEXT 5, 1, 1, 1, 1, WS_TABSTP END", "ports.rc:12: WS_TABSTP is no known constant\n"},
      {dialog + "BUTTON 5, 1, 1, 1, 1 END", "ports.rc:12: a dialog has no \"BUTTON\"\n"},
      {"7 PICTURE 9, 9, square", "ports.rc:10: \"square\" is no shape\n"},
      {"STRINGTABLE BEGIN 1 \"a", "ports.rc:10: this text does not end on its line\n"},
      {"STRINGTABLE BEGIN 1 \"a\"", "ports.rc:10: expected a number before the end\n"},
      {"7 MENU 5", "ports.rc:10: rescomp cannot make a menu from this\n"},
  };
  for (auto& [script, said] : cases) EXPECT_EQ(compile(script), said) << script;
}

TEST_F(Faults, AMnemonicTwiceIsAWarning) {
  EXPECT_THAT(compile("7 DIALOG 0, 0, 9, 9 BEGIN\nPUSHBUTTON \"&Add\", 1, 1, 1, 1, 1\n"
                      "PUSHBUTTON \"B && &all\", 2, 1, 1, 1, 1 END"),
              "ports.rc:12: warning: Alt+a leads to another control, too\n");
}

class Pictures : public testing::Test {
protected:
  ~Pictures() override { DeleteDC(context_); }

  /// The pixel as RRGGBB.
  std::string pixel(HBITMAP bitmap, int x, int y) {
    BITMAPINFO info{};
    info.bmiHeader = {sizeof info.bmiHeader, 1, -1, 1, 32, BI_RGB, 0, 0, 0, 0, 0};
    DWORD* colour = nullptr;
    HBITMAP one =
        CreateDIBSection(nullptr, &info, DIB_RGB_COLORS, reinterpret_cast<LPVOID*>(&colour), nullptr, 0);
    HDC to = CreateCompatibleDC(nullptr);
    SelectObject(to, one);
    SelectObject(context_, bitmap);
    BitBlt(to, 0, 0, 1, 1, context_, x, y, SRCCOPY);
    char text[10];
    snprintf(text, sizeof text, "%06X", *colour & 0xFFFFFF);
    DeleteDC(to);
    DeleteObject(one);
    return text;
  }
  static BITMAP describe(HANDLE bitmap) {
    BITMAP description{};
    GetObjectA(bitmap, sizeof description, &description);
    return description;
  }
  static HBITMAP load(int id, int width = 0, int height = 0, UINT how = 0) {
    return static_cast<HBITMAP>(LoadImageA(nullptr, MAKEINTRESOURCEA(id), IMAGE_BITMAP, width, height, how));
  }

  HDC context_ = CreateCompatibleDC(nullptr);
};

TEST_F(Pictures, HaveExactlyTheKeyColourOutsideTheirShape) {
  HBITMAP disc = load(5309);
  EXPECT_EQ(describe(disc).bmWidth, 40);
  EXPECT_EQ(pixel(disc, 0, 0), "00FF00");
  EXPECT_EQ(pixel(disc, 20, 5), "C0C0C0");
  DeleteObject(disc);
  HBITMAP plate = load(5310);
  EXPECT_EQ(pixel(plate, 0, 0), "FFFFFF");
  EXPECT_EQ(pixel(plate, 73, 10), "808080");
  DeleteObject(plate);
}

TEST_F(Pictures, TakeTheDesktopsColoursWhenAsked) {
  HBITMAP plate = load(5310, 0, 0, LR_LOADMAP3DCOLORS | LR_CREATEDIBSECTION);
  EXPECT_EQ(describe(plate).bmBitsPixel, 8);
  EXPECT_EQ(pixel(plate, 5, 5), "D4D0C8");
  SelectObject(context_, plate);
  RGBQUAD colours[256];
  EXPECT_EQ(GetDIBColorTable(context_, 0, 256, colours), 256u);
  HBITMAP disc = load(5309, 0, 0, LR_LOADMAP3DCOLORS);
  EXPECT_EQ(pixel(disc, 0, 0), "00FF00");
  DeleteObject(plate);
  DeleteObject(disc);
}

TEST_F(Pictures, StretchWithoutNewColours) {
  for (UINT how : {0u, LR_CREATEDIBSECTION}) {
    HBITMAP large = load(5309, 93, 17, how);
    EXPECT_EQ(describe(large).bmWidth, 93);
    EXPECT_EQ(describe(large).bmHeight, 17);
    const std::set<std::string> own{"00FF00", "404040", "808080", "FFFFFF", "C0C0C0", "000000"};
    for (int y = 0; y < 17; ++y)
      for (int x = 0; x < 93; ++x) EXPECT_TRUE(own.contains(pixel(large, x, y))) << pixel(large, x, y);
    DeleteObject(large);
  }
}

TEST_F(Pictures, AClipNamesItsPictures) {
  std::string_view clip = data("AVI", MAKEINTRESOURCEA(9038));
  EXPECT_EQ(clip.size(), 20u);
  EXPECT_EQ(take<WORD>(clip), 133);
  HBITMAP tanks[] = {load(135), load(142), load(137)};
  EXPECT_EQ(pixel(tanks[0], 12, 40), "CC0066") << "its ink stands low";
  EXPECT_EQ(pixel(tanks[0], 12, 20), "FFFFFF");
  EXPECT_EQ(pixel(tanks[1], 12, 20), "CC0066");
  EXPECT_EQ(describe(tanks[2]).bmWidth, 16) << "defined by itself";
  for (HBITMAP tank : tanks) DeleteObject(tank);
}

TEST_F(Pictures, IconsLetTheGroundThrough) {
  HICON shared = LoadIconA(GetModuleHandleA(nullptr), MAKEINTRESOURCEA(7));
  ASSERT_TRUE(shared);
  EXPECT_EQ(LoadIconA(GetModuleHandleA(nullptr), "#7"), shared);
  HICON own = CopyIcon(shared);
  EXPECT_NE(own, shared);
  EXPECT_TRUE(DestroyIcon(shared)) << "does nothing";
  HBITMAP ground = CreateBitmap(40, 40, 1, 32, nullptr);
  SelectObject(context_, ground);
  for (HICON icon : {own, shared}) EXPECT_TRUE(DrawIconEx(context_, 4, 4, icon, 0, 0, 0, nullptr, DI_NORMAL));
  EXPECT_EQ(pixel(ground, 35, 4), "000000") << "behind the turned corner";
  EXPECT_EQ(pixel(ground, 10, 20), "FFFFFF");
  EXPECT_TRUE(DestroyIcon(own));
  EXPECT_FALSE(DestroyIcon(own));
  DeleteObject(ground);
}

// Some programs take their cursor out of another one, which may be running.
TEST_F(Pictures, CursorsComeOutOfProgramsToo) {
  auto program = platform::Computer::own().file("C:\\WINDOWS\\winhlp32.exe");
  std::filesystem::copy_file("/proc/self/exe", program);
  HMODULE module = LoadLibraryA("C:\\WINDOWS\\WinHlp32.exe");
  ASSERT_TRUE(module);
  EXPECT_NE(module, GetModuleHandleA(nullptr));
  HCURSOR shared = LoadCursorA(module, MAKEINTRESOURCEA(106)), own = CopyIcon(shared);
  FreeLibrary(module);
  EXPECT_FALSE(LoadCursorA(module, MAKEINTRESOURCEA(106)));
  HBITMAP ground = CreateBitmap(32, 32, 1, 32, nullptr);
  SelectObject(context_, ground);
  EXPECT_TRUE(DrawIconEx(context_, 0, 0, own, 0, 0, 0, nullptr, DI_NORMAL));
  EXPECT_EQ(pixel(ground, 14, 7), "FFFFFF") << "the finger";
  EXPECT_TRUE(DestroyCursor(own));
  DeleteObject(ground);
  EXPECT_EQ(CopyIcon(LoadCursorA(nullptr, IDC_WAIT)), LoadCursorA(nullptr, IDC_WAIT));
}

}  // namespace
