#pragma once
// What the co-installer tells about its work, for whoever looks into a failed installation: a table in the root of the
// Windows drive, named after the program that installs.
//
//   C:\pnp.csv    000000015,0x00001a2b,CoInstaller.cpp(12),"CoInstaller() returning 0 - EXIT","0000000000:"
//   C:\pnp.000    the one before
//
//   milliseconds since the start, thread, place, message, the last error and its sentence for failures
//
// It is off unless "-LOG=2" stands in that program's command line, or the DWORD "Log" in the registry's key
// Software\{9F5FBC24-EFE2-4f90-B498-EC0FB7D47D15}: what has a higher level is left out. A command line of 260 or more
// characters leaves it off.

#include <windows.h>

#include <source_location>

namespace kiv {

enum TraceLevel { kFailure, kCallFailure, kFlow, kLibrary };

/// The level of a message, and the place of the call that traces it. Both go along with each call: threads trace side
/// by side.
struct TracePoint {
  int level;
  std::source_location place;

  TracePoint(int level, std::source_location place = std::source_location::current())
      : level(level), place(place) {}
};

/// Formats like printf. Leaves the last error as it is.
void trace(TracePoint point, const char* format, ...) __attribute__((format(printf, 2, 3)));

/// The entry and the exit of a function of the library.
class TraceFunction {
public:
  explicit TraceFunction(const char* name, std::source_location place = std::source_location::current())
      : name_(name), place_(place) {
    trace({kLibrary, place_}, "%s() - ENTRY", name_);
  }
  ~TraceFunction() { trace({kLibrary, place_}, "%s() - EXIT", name_); }
  TraceFunction(const TraceFunction&) = delete;

private:
  const char* const name_;
  const std::source_location place_;
};

// While no other thread traces: when the module is loaded and unloaded.
void openTrace();
void closeTrace();

/// What the trace prints of a handle or an address.
inline DWORD lowHalf(const void* address) {
  return static_cast<DWORD>(reinterpret_cast<ULONG_PTR>(address));
}

}  // namespace kiv
