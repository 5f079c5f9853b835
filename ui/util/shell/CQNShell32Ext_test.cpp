#include "ui/util/shell/CQNShell32Ext.h"

#include <gtest/gtest.h>
#include <shellapi.h>

#include <cstring>
#include <fstream>

#include "platform/computer/Computer.h"
#include "platform/computer/Desk.h"
#include "platform/computer/TestKey.h"
#include "platform/computer/TestProgram.h"
#include "ui/util/shell/CShellPidl.h"

using namespace kiv;
using platform::Computer;

namespace {

/// Freed when it goes.
struct List {
  LPITEMIDLIST items;
  ~List() { CShellPidl::Free(items); }
  operator LPCITEMIDLIST() const { return items; }
  std::string path() const {
    char path[MAX_PATH] = "";
    return SHGetPathFromIDListA(items, path) ? path : "none";
  }
};

struct Desktop {
  ComPointer<IShellFolder> folder = get();
  static ComPointer<IShellFolder> get() {
    IShellFolder* folder = nullptr;
    EXPECT_EQ(SHGetDesktopFolder(&folder), S_OK);
    return ComPointer(folder);
  }
  List find(std::u16string path) const {
    List found{nullptr};
    EXPECT_EQ(folder->ParseDisplayName(nullptr, nullptr, path.data(), nullptr, &found.items, nullptr), S_OK);
    return {std::exchange(found.items, nullptr)};
  }
};

std::string namesOf(const CQNShell32Ext::Items* items) {
  if (!items) return "none";
  std::string names;
  for (POSITION at = items->GetHeadPosition(); at;) names += items->GetNext(at).name + ";";
  return names;
}

}  // namespace

TEST(ShellLists, AreMeasuredJoinedAndCopied) {
  const BYTE one[] = {14, 0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 0, 0};
  const auto* list = reinterpret_cast<LPCITEMIDLIST>(one);
  EXPECT_EQ(CShellPidl::GetSize(nullptr), 0u);
  EXPECT_EQ(CShellPidl::GetSize(list), 16u);
  EXPECT_EQ(CShellPidl::Next(list)->mkid.cb, 0);
  const List same{CShellPidl::ConcatPidls(nullptr, list)}, twice{CShellPidl::ConcatPidls(list, list)};
  EXPECT_EQ(std::memcmp(same, one, sizeof one), 0);
  EXPECT_EQ(CShellPidl::GetSize(twice), 30u);
  IMalloc* allocator = nullptr;
  SHGetMalloc(&allocator);
  const List first{CShellPidl::CopyITEMID(allocator, twice)};
  allocator->Release();
  EXPECT_EQ(CShellPidl::GetSize(first), 16u) << "the next item is not part of it";
}

TEST(ShellLists, LeadToFiles) {
  std::filesystem::create_directories(Computer::own().file("C:\\Scans\\Letters"));
  const Desktop desktop;
  const List scans = desktop.find(u"C:\\Scans");
  EXPECT_EQ(scans.path(), "C:\\Scans");
  void* object = nullptr;
  ASSERT_EQ(desktop.folder->BindToObject(scans, nullptr, IID_IShellFolder, &object), S_OK);
  const ComPointer folder(static_cast<IShellFolder*>(object));
  IEnumIDList* found = nullptr;
  ASSERT_EQ(folder->EnumObjects(nullptr, SHCONTF_FOLDERS, &found), S_OK);
  const ComPointer items(found);
  List letters{nullptr};
  ASSERT_EQ(items->Next(1, &letters.items, nullptr), S_OK);
  char name[MAX_PATH];
  EXPECT_TRUE(CShellPidl::GetName(folder.get(), letters, SHGDN_INFOLDER, name));
  EXPECT_STREQ(name, "Letters");
  const List whole{CShellPidl::GetFullyQualPidl(folder.get(), letters)};
  EXPECT_EQ(whole.path(), "C:\\Scans\\Letters");
  constexpr UINT kPicture = SHGFI_PIDL | SHGFI_SYSICONINDEX;
  EXPECT_NE(CShellPidl::GetItemIcon(whole, kPicture),
            CShellPidl::GetItemIcon(whole, kPicture | SHGFI_OPENICON));
}

TEST(ShellFolders, ListPrintersAndComputers) {
  constexpr char kPrinters[] = "SYSTEM\\CurrentControlSet\\Control\\Print\\Printers\\";
  for (const char* name : {"Home", "Office"}) TestKey(std::string(kPrinters) + name).set("Port", "LPT1:");
  CQNShell32Ext shell;
  EXPECT_EQ(shell.IsInitialized(), E_FAIL);
  EXPECT_EQ(namesOf(shell.GetRecycleBinItems()), "");
  EXPECT_EQ(shell.IsInitialized(), S_OK);
  const auto* items = shell.GetPrintersOnNetwork();
  EXPECT_EQ(namesOf(items), "Office;Home;") << "the last one first";
  EXPECT_TRUE(items->GetHead().smallIcon);
  EXPECT_TRUE(items->GetHead().largeIcon);
  char name[MAX_PATH] = "";
  DWORD size = sizeof name;
  GetComputerNameA(name, &size);
  EXPECT_EQ(namesOf(shell.GetCompsOnNetwork()), std::string(name) + ";Office;Home;") << "they share a list";
  EXPECT_EQ(CShellPidl::GetSize(shell.GetDesktopInfo()->item), 2u);
}

TEST_PROGRAM(reader) {
  std::ofstream(Computer::own().file("C:\\read.txt")) << words.back();
  return 0;
}

TEST(ShellMenu, OpensAFile) {
  platform::TestProgram::install("C:\\reader.exe");
  TestKey(".scan", HKEY_CLASSES_ROOT).set("", "scanfile");
  TestKey("scanfile\\shell\\open\\command", HKEY_CLASSES_ROOT).set("", "C:\\reader.exe \"%1\"");
  std::ofstream(Computer::own().file("C:\\page.scan"));
  platform::Desk desk;
  auto show = [&] {
    return desk.run([] {
      CWnd owner;
      owner.CreateEx(0, AfxRegisterWndClass(0), "Owner", WS_POPUP | WS_VISIBLE, 0, 0, 50, 50, nullptr,
                     nullptr);
      const POINT place{100, 100};
      const List page = Desktop().find(u"C:\\page.scan");
      const BOOL result = CShellPidl::DoTheMenuThing(owner, nullptr, page, &place);
      owner.DestroyWindow();
      return result;
    });
  };
  auto result = show();
  desk.window("Owner");
  desk.window().key("Escape");
  EXPECT_TRUE(result.get());
  result = show();
  desk.window("Owner");
  desk.window().key("Down").key("Enter");
  EXPECT_TRUE(result.get());
  desk.until([] { return Computer::own().read("C:\\read.txt") == "C:\\page.scan"; });
}
