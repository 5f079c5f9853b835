#pragma once
#include <string>

namespace kiv {

/// Asks the computer that shares a printer, "\\PC\SHARE", whether it is of the product's model. If so it becomes the
/// port of the installation, also in the installer's file unless that name is empty. Answers a dialog::Answer; raises
/// what the registry refuses.
int chooseSharedPrinter(const std::string& name, const std::string& installersFile);

}  // namespace kiv
