#pragma once

namespace platform {

/// What this process has of the machine: for tests of whether something grows with use.
struct Usage {
  long threads, files, mappings;
  long heap;  // in bytes; 0 under a sanitizer

  static Usage now();
};

}  // namespace platform
