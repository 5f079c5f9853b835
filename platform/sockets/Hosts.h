#pragma once
#include <string>
#include <string_view>

namespace platform {

/// The folder of another computer that this one can reach under that name, in any case; empty when there is none.
std::string findHost(std::string_view name);
/// The same with or without "\\" before the name; no name and its own mean this computer.
std::string findComputer(std::string_view name);

}  // namespace platform
