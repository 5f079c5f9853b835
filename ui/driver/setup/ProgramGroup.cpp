/*
 * Creates the product's folders in the Start menu and fills them with shortcuts to its status
 * program, its guide or readme, and its uninstaller. The folders come first: enter() makes one and
 * goes into it, and add() puts its shortcuts wherever enter() has led.
 */
#include "ui/driver/setup/ProgramGroup.h"

#include "driver/settings/DriverFiles.h"
#include "ui/driver/Product.h"
#include "ui/driver/StringLibrary.h"
#include "ui/driver/strings/resource.h"
#include "ui/util/shell/ShortcutCreation.h"

namespace kiv {

void makeProgramGroup(bool hasOptionsFile) {
  const bool hasSupplies = getProductFacts().getValue(ProductFacts::kHasProgramGroup);
  const std::string maker = getMakerName(), product = getProductName();
  const std::string files = getDriverFolder() + DriverFiles::own().prefix;

  ShortcutCreation menu;
  std::string group;
  // One that is there already is as good.
  auto enter = [&](const std::string& folder) {
    // The folder is made inside `group` as it is so far, which must therefore grow only
    // afterwards. With both folders it goes from "" to the maker's folder, then to that folder,
    // "\" and the product.
    menu.CreateShortcut("", "", folder.c_str(), "", 0, false, true, ShortcutCreation::kPrograms,
                        group.c_str());
    group += (group.empty() ? "" : "\\") + folder;
  };
  if (hasSupplies) enter(StringLibrary::getText(IDS_PRINTERS, maker));
  enter(product);

  constexpr int kNoIcon = -1;
  // Every shortcut names TSAR.DLL as its source of icons, but the flag behind the number says
  // whether that counts; kNoIcon turns it off.
  auto add = [&](const std::string& name, const std::string& target, const std::string& arguments, int icon) {
    menu.CreateShortcut(target.c_str(), arguments.c_str(), name.c_str(), (files + "TSAR.DLL").c_str(), icon,
                        icon != kNoIcon, false, ShortcutCreation::kPrograms, group.c_str());
  };
  const std::string status = files + "RLQX.EXE", aboutProduct = "/M=" + product;
  add(StringLibrary::getText(IDS_SOLUTION_CENTER, maker), status, aboutProduct + " /T=100", 0);
  if (hasSupplies) {
    add(StringLibrary::getText(IDS_SUPPLIES, maker), status, aboutProduct + " /T=700 /L=a", 1);
    // The guide is left out when there is an options file; the readme of the other products does
    // not depend on it.
    if (!hasOptionsFile)
      add(StringLibrary::getText(IDS_USERS_GUIDE, maker), "hh.exe", files + "user.chm", kNoIcon);
  } else {
    add(StringLibrary::getText(IDS_README), "write.exe", files + "RME.DOC", kNoIcon);
  }
  add(StringLibrary::getText(IDS_UNINSTALL, product), files + "UNST.EXE", "", kNoIcon);
}

}  // namespace kiv
