#pragma once

namespace kiv {

/// What people find of the product in the Start menu.
void makeProgramGroup(bool hasOptionsFile);

}  // namespace kiv
