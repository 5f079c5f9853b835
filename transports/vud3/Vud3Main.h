#pragma once
#include <windows.h>

namespace kiv {

/// The plug-in between its start and its end. All its objects are made when they are first asked for, also before the
/// start; the end takes them down in an order in which nobody misses anybody.
class Vud3Main {
public:
  // All may be called by any thread, and twice. They answer 0 or a Win32 code.

  /// The module tells the product's settings. Nothing has begun when it fails.
  static int start(HMODULE module);
  static int end();

  /// Lets the server program through the system's firewall, when it is this product's and the setting
  /// "ProgramFirewallExceptionsEnabled" wants that. Changes nothing otherwise, and answers 0 in any case; raises a
  /// Win32Exception when the product has no name.
  static int install();
  /// Takes back what devices know about this computer.
  static int uninstall();
};

}  // namespace kiv
