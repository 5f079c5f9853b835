#include <gtest/gtest.h>

#include <fstream>

#include "platform/computer/Computer.h"
#include "platform/registry/MachineKey.h"

using platform::Computer;
using platform::MachineKey;

namespace {

void write(const std::string& path, const std::string& text) {
  auto file = Computer::own().file(path);
  create_directories(file.parent_path());
  std::ofstream(file) << text;
}
bool isThere(const std::string& path) {
  return exists(Computer::own().file(path));
}

uint32_t run(const std::string& section, const std::string& text) {
  write("C:\\my files\\a.inf", text);
  return Computer::own()
      .start("rundll32 SETUPAPI.DLL,InstallHinfSection " + section + " 132 C:\\my files\\a.inf")
      .wait();
}

}  // namespace

TEST(InstallHinfSection, ChangesFilesAndRegistryAsTheSectionSays) {
  const std::string text = R"([In]
CopyFiles=Tools,@readme.txt
AddReg=Marks
ProfileItems=Other
[Out]
DelFiles=Tools
DelReg=Marks,All
[DestinationDirs]
DefaultDestDir=10
Tools=16422,"Vorn 580"
[Tools]
tool.exe,tool.ex_
[Marks]
HKLM,Software\Vorn,Text,,%name%
HKLM,Software\Vorn,Number,0x10001,0x20
HKLM,Software\Vorn,Older,2,new
HKCR,VornFile,,0x10
[All]
HKCR,VornFile
[Strings]
name="Vorn 580"
)";
  write("C:\\my files\\tool.ex_", "tool");
  write("C:\\my files\\readme.txt", "read");
  MachineKey::create("Software\\Vorn").set("Older", "old");
  EXPECT_EQ(run("in", text), 0u);
  EXPECT_TRUE(isThere("C:\\Program Files\\Vorn 580\\tool.exe"));
  EXPECT_TRUE(isThere("C:\\WINDOWS\\readme.txt"));
  MachineKey key("Software\\Vorn");
  EXPECT_EQ(key.text("Text"), "Vorn 580");
  EXPECT_EQ(key.number("Number"), 0x20u);
  EXPECT_EQ(key.text("Older"), "old");
  EXPECT_TRUE(MachineKey("Software\\Classes\\VornFile").exists());

  for (int i = 0; i < 2; ++i) {  // the second time there is nothing left to do
    EXPECT_EQ(run("out", text), 0u);
    EXPECT_FALSE(isThere("C:\\Program Files\\Vorn 580\\tool.exe"));
    EXPECT_TRUE(key.values().empty());
    EXPECT_FALSE(MachineKey("Software\\Classes\\VornFile").exists());
  }
}

TEST(InstallHinfSection, RefusesWhatReachesTooFar) {
  write("C:\\precious", "");
  for (const char* text : {
           "[Other]",
           "[A]\nDelFiles=L\n[L]\nprecious",
           "[A]\nDelFiles=L\n[L]\n..\\precious\n[DestinationDirs]\nL=10",
           "[A]\nCopyFiles=L\n[L]\nnone\n[DestinationDirs]\nL=10",
           "[A]\nDelReg=L\n[L]\nHKLM,Software",
           "[A]\nDelReg=L\n[L]\nHKLM",
           "[A]\nAddReg=L\n[L]\nHKLM,Software\\Vorn,Bytes,1,00",
       })
    EXPECT_EQ(run("A", text), 1u) << text;
  EXPECT_TRUE(isThere("C:\\precious"));
  EXPECT_TRUE(MachineKey("Software").exists());
}
