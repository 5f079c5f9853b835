#pragma once

namespace platform {

/// What one of the layer's small libraries offers under that name. They lie beside the layer itself and stand between
/// it and large ones, with which every program would start later, whether it needs them or not. Throws
/// std::runtime_error when there is none.
void* loadSibling(const char* library, const char* function);

}  // namespace platform
