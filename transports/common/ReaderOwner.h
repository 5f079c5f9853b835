#pragma once

namespace kiv {

/// What a component with threads is besides. Its ConnectionStack stops them before it is taken apart.
class ReaderOwner {
public:
  virtual ~ReaderOwner() = default;
  /// Ends the threads or goes on without them, in whatever state the component is and without waiting for its
  /// locks. No thread brings anything up after that.
  virtual void stopReading() = 0;
};

}  // namespace kiv
