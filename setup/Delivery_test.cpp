/*
 * Installs the product on the test computer and looks at what is then on its drives and in its
 * registry. The table pairs each built file with the places it must reach, while installProduct
 * follows the build's own list, so the two check each other. Further tests compare the registry
 * with the constants of Product.h, install under another brand, and run delivered programs to see
 * which arguments reach them. None of the tests removes what it installed.
 */
#include <gmock/gmock.h>

#include "framework/settings/RegistryKey.h"
#include "setup/Installation.h"

using namespace kiv;
using platform::Computer;

namespace {

// These are literals, so the compiler joins them with the name behind: D "wavs.exe" becomes
// C:\WINDOWS\system32\spool\drivers\w32x86\3\wavs.exe.
#define S "C:\\WINDOWS\\system32\\"
#define D S "spool\\drivers\\w32x86\\3\\"
#define W "C:\\WINDOWS\\"
#define PROGRAMS "C:\\Program Files\\"

/// Where the programs and libraries of the product look for each other. What the build has of this must be there.
const struct {
  const char* built;
  std::vector<const char*> places;
} kFiles[] = {
    {"programs/VR__duze.exe", {S "VR__duze.exe"}},
    {"modules/VR__dude.dll", {S "VR__dude.dll", D "VR__dude.dll"}},
    {"modules/VR__vevo.dll", {S "VR__vevo.dll"}},
    {"modules/VR__zivo.dll", {S "VR__zivo.dll"}},
    {"modules/VR__ruzi.dll", {S "VR__ruzi.dll"}},
    {"modules/VR__comm.dll", {S "VR__comm.dll"}},
    {"modules/VR__usb1.dll", {S "VR__usb1.dll"}},
    {"modules/VR__vud3.dll", {S "VR__vud3.dll"}},
    {"modules/VR__zez1.dll", {S "VR__zez1.dll"}},
    {"modules/QN__prox.dll", {S "vr__prox.dll"}},
    {"programs/VR__cfg.exe", {S "VR__cfg.exe"}},
    {"programs/VR__ihlp.exe", {S "VR__ihlp.exe"}},
    {"programs/VR__vire.exe", {S "VR__vire.exe"}},
    {"modules/Tulcoin.dll", {S "Tulcoin.dll"}},
    {"programs/Tultest.exe", {S "Tultest.exe"}},
    {"modules/vrkbins.dll", {S "vr__ins.dll"}},
    {"modules/vrkatsa.dll", {D "vrkatsa.dll"}},
    {"modules/vrkautil.dll", {D "vrkautil.dll"}},
    {"modules/vrkbprp.dll", {D "vr__prp.dll"}},
    {"modules/vrkadr5c.dll", {D "vr__dr5c.dll"}},
    {"modules/qnkaui5c.dll", {D "vr__ui5c.dll"}},
    {"modules/wvtr.dll", {D "vrkawvtr.dll", S "vrkawvtr.dll"}},
    {"modules/sk0.dll", {D "vrkask0.dll"}},
    {"modules/sk1.dll", {D "vrkask1.dll"}},
    {"modules/sk2.dll", {W "QnlSkins\\qn1skn0.dll"}},
    {"modules/tsar.dll", {D "vrkatsar.dll", D "vr__tsar.dll"}},
    {"modules/tsab.dll", {D "vrkatsab.dll"}},
    {"modules/prpr.dll", {D "vrkbprpr.dll"}},
    {"modules/prpb.dll", {S "vrkbprpb.dll", D "vr__prpb.dll"}},
    {"modules/insr.dll", {S "vrkbinsr.dll"}},
    {"modules/insb.dll", {S "vrkbinsb.dll"}},
    {"modules/strn.dll", {D "vr__strn.dll"}},
    {"modules/pcfg.dll", {D "vr__pcfg.dll"}},
    {"modules/cfg.dll", {D "vr__cfg.dll", S "vr__cfg.dll"}},
    {"modules/zuda.dll", {D "vr__zuda.dll"}},
    {"modules/qemf.dll", {D "vr__qemf.dll"}},
    {"modules/part.dll", {S "vrkapart.dll"}},
    {"modules/dwer.dll", {D "vrkadwer.dll"}},
    {"modules/port.dll", {D "vrkaport.dll"}},
    {"modules/rec.dll", {D "vrkarec.dll"}},
    {"programs/rlqx.exe", {D "vr__rlqx.exe", D "vrkbrlqx.exe"}},
    {"modules/vr__cu.dll", {S "vr__cu.dll"}},
    {"modules/vr__rura.dll", {S "vr__rura.dll"}},
    {"modules/ipv4.dll", {S "vr__ipv4.dll"}},
    {"modules/scw.dll", {S "vr__scw.dll"}},
    {"programs/inst.exe", {S "vr__inst.exe"}},
    {"programs/winhlp32.exe", {W "winhlp32.exe"}},
    {"programs/iexplore.exe", {PROGRAMS "Internet Explorer\\iexplore.exe"}},
    {"programs/noted.exe",
     {W "notepad.exe", D "wavs.exe", D "qnsupmon.exe", D "qengo.exe", D "vr__unst.exe", D "vr__wvtx.exe",
      D "vrkaweb.exe", D "vrkazvw.exe"}},
    {"programs/setup.exe", {PROGRAMS PRODUCT_NAME "\\vrkaaio.exe", PROGRAMS PRODUCT_NAME "\\vrkapad.exe"}},
    {"files/vrkbtsa.hlp", {S "vrkbtsa.hlp", D "vrkbtsa.hlp"}},
    {"files/vr__drv.hlp", {D "vr__drv.hlp"}},
    {"files/vrkbdrv.hlp", {D "vrkbdrv.hlp"}},
    {"files/vr__note.hlp", {D "vr__note.hlp"}},
    {"files/vrkatsa.hlp", {D "vrkatsa.hlp"}},
    {"files/vrkazuno.hlp", {D "vrkazuno.hlp"}},
    {"files/vrkazpp.hlp", {D "vrkazpp.hlp"}},
    {"files/vrkasply.htm", {D "vrkasply.htm"}},
    {"files/vrkalgl.htm", {D "vrkalgl.htm"}},
    {"files/vr__ver.ini", {D "vr__ver.ini"}},
    {"files/vr__user.chm", {D "vr__user.chm"}},
    {"files/vr__rme.doc", {D "vr__rme.doc"}},
    {"files/vrkaalgn.out", {D "vrkaalgn.out"}},
    {"files/vrkacln.out", {D "vrkacln.out"}},
    {"files/vrkamcal.out", {D "vrkamcal.out"}},
};

// Takes the first word of each line in the list that installProduct reads too. The order of first
// appearance is kept, because the office part has to come behind the others; lines of system, scan
// and system again give system, scan.
std::vector<std::string> partsOfProduct() {
  std::vector<std::string> parts;
  std::ifstream list(Computer::built("product"));
  for (std::string part, rest; list >> part && std::getline(list, rest);)
    if (std::ranges::find(parts, part) == parts.end()) parts.push_back(part);
  return parts;
}

TEST(Delivery, PutsEachFileWhereOthersLookForIt) {
  installProduct(partsOfProduct());
  // A file that this build lacks is passed over; one that was built must be at each of its places.
  for (auto& [built, places] : kFiles)
    for (const char* place : places)
      EXPECT_TRUE(exists(Computer::own().file(place)) || !exists(Computer::built(built)))
          << built << " as " << place;
}

TEST(Delivery, RegistersTheProductUnderItsNames) {
  installProduct();
  RegistryKey runtime(PRODUCT_REGISTRY "\\Kiv\\Local\\" PRODUCT_PREFIX "\\Runtime");
  std::string model;
  DWORD id = 0;
  runtime.getValue("DefaultModelName", model);
  runtime.getValue("DefaultModelId", id);
  // Underscores in the registered name count as spaces: Vorn_X100_Series equals PRODUCT_NAME.
  std::ranges::replace(model, '_', ' ');
  EXPECT_EQ(model, PRODUCT_NAME);
  EXPECT_EQ(id, DWORD{PRODUCT_ID});
}

TEST(Delivery, KnowsOtherBrandsOfTheSameFiles) {
  // Only the prefix of a file name changes, compared in lower case, so VR__duze.exe becomes
  // qn__duze.exe. The .loc file comes from registerProduct, not from the part.
  installProduct({"system"}, Computer::own(), "qn__");
  for (const char* name :
       {"qn__duze.exe", "qn__prox.dll", "qn__.loc", "spool\\drivers\\w32x86\\3\\qn__dude.dll"})
    EXPECT_TRUE(exists(Computer::own().file(std::string(S) + name))) << name;
  // Holds only on a computer where no earlier test has installed the product under its own prefix.
  EXPECT_FALSE(exists(Computer::own().file(S "VR__duze.exe")));
  // A misspelt part must be an error; otherwise the installation would deliver nothing and still
  // look complete.
  EXPECT_THROW(installProduct({"sytem"}), std::runtime_error);
}

// Binary mode keeps the \r\n that the tests compare. A file that is not there reads as empty.
std::string read(const char* path) {
  std::ifstream file(Computer::own().file(path), std::ios::binary);
  return std::string(std::istreambuf_iterator<char>(file), {});
}

TEST(Delivery, TellsHowOtherProgramsAreStarted) {
  installProduct({"windows"});
  // Each run waits for the program's end, so the files they leave are complete when read below.
  run("winhlp32 -n 12 C:\\vr__drv.hlp");
  run("\"C:\\Program Files\\Internet Explorer\\iexplore.exe\" http://www.vorn.example/ new");
  // The quotes must survive, since they make a b one argument.
  run(D "wavs.exe \"a b\"");
  EXPECT_EQ(read("C:\\help.txt"), "-n 12 C:\\vr__drv.hlp\r\n");
  EXPECT_EQ(read("C:\\web.txt"), "http://www.vorn.example/|new\r\n");
  EXPECT_EQ(read("C:\\started.txt"), D "wavs.exe \"a b\"\r\n");
  HMODULE help = LoadLibraryA(W "winhlp32.exe");
  EXPECT_TRUE(FindResourceA(help, MAKEINTRESOURCEA(106), RT_GROUP_CURSOR));
  FreeLibrary(help);
}

}  // namespace
