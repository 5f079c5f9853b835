#pragma once
#include <string>
#include <vector>

namespace kiv {

/// A printer that the spooler has on this computer.
struct WindowsPrinter {
  std::string name;
  std::string share;  // empty when it is not shared
  std::string port;
};

/// Answers 0 or the code for which there is no list.
int listWindowsPrinters(std::vector<WindowsPrinter>& printers);

/// The port of the printer that is shared under \\computer\share. Any other name is one of a port itself, and
/// so is that of a share which is not of this computer.
std::string findPort(const std::string& name);

}  // namespace kiv
