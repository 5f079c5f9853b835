#pragma once
#include "framework/devices/Subject.h"

namespace kiv {

/// Finds a transport's devices. Each one found reaches the observers as its property text, during the call.
/// All operations answer 0 or a Win32 code, and keep their order.
class Discoverer : public Subject {
public:
  virtual int doDiscover(const std::string& parameters);
  /// Looks for the one device that the transport string describes.
  virtual int doDiscoverSpecific(const std::string& transportString);
  /// Writes the text, ended by a NUL, and its length into `needed`; 122 when the buffer is too small.
  virtual int doGetDiscoveryDefaults(char* buffer, DWORD size, DWORD* needed);
  virtual int doSetDiscoveryDefaults(const std::string& defaults);

  void setName(const std::string& name) { name_ = name; }
  std::string getName() const { return name_; }

private:
  std::string name_ = "Discoverer";
};

/// For a transport that cannot be had: a search succeeds and finds nothing.
class NullDiscoverer : public Discoverer {
public:
  int doDiscover(const std::string&) override { return ERROR_SUCCESS; }
};

}  // namespace kiv
