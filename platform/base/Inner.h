#pragma once

/// Marks what the library offers besides the documented names: to the layer's own programs, to the fixture
/// and to tests.
#define PLATFORM_INNER __attribute__((visibility("default")))
