#pragma once
#include <string>
#include <string_view>

namespace platform {

/// The folder of another computer that this one can reach under that name, in any case; empty when there is none.
std::string findHost(std::string_view name);

}  // namespace platform
