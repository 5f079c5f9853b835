#pragma once
#include <string>
#include <vector>

namespace kiv {

/// What the text of a device has to say before a connection to it is made.
struct TransportStringRules {
  /// A packet size, which must not be 0.
  struct Size {
    const char* descriptor;
    const char* failure;
  };

  /// Writes down what is wrong. With `checkDevice` the text has to name a device that is there, and a search
  /// may be run for it.
  bool validate(const std::string& transportString, bool checkDevice) const;

  const char* const factory;  // in the log
  const std::vector<Size> sizes;
  const char* const textFollows;
  const char* const noDevice;

  static const TransportStringRules kPrinter;
  static const TransportStringRules kScanner;
};

}  // namespace kiv
