#pragma once
// What the registry says about classes and interfaces, all of it below HKEY_CLASSES_ROOT.

#include <string>

#include "platform/include/unknwn.h"

namespace platform {

/// "{...}", 38 characters.
std::string textOf(const GUID& id);
/// False for any other form.
bool readGuid(const std::string& text, GUID& id);

/// A text below HKEY_CLASSES_ROOT; empty when there is none.
std::string classText(const std::string& path, const std::string& name = "");

}  // namespace platform
