#pragma once
#include <string>
#include <vector>

namespace kiv {

/// Puts together the interfaces of one physical device: those with the same ids and serial number. Only its
/// printer is found with a port; scanner and buttons get theirs, and a handle, from it.
///
///   printer   USB001   0x2000 + port
///   buttons   USB001   0x2000 + port + 200
///   scanner   USB001   0x2000 + port + 400
///
/// Answers the property texts of what got a handle this way, and maybe of others once more; `found` is what the
/// discoverers reported. When the search was for a family only, the printers are those of the device store.
std::vector<std::string> correlateDeviceAttributes(const std::vector<std::string>& found,
                                                   const std::string& family);

}  // namespace kiv
