#pragma once

namespace platform {

/// Lets a test begin where the first one of its process has begun, whatever those before it have left on the process's
/// computer: settings, files, discs, registry, programs that still run, and the clock. For fixtures, as the first of
/// their bases:
///
///   class Installer : platform::FreshStart, public testing::Test {
///
/// What the process itself remembers, such as a loaded library, stays.
class FreshStart {
public:
  FreshStart();
};

}  // namespace platform
