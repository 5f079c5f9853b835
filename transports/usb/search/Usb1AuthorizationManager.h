#pragma once
#include <map>
#include <vector>

#include "framework/base/CriticalSection.h"
#include "framework/base/SingleInstance.h"
#include "transports/usb/search/Usb1Authorization.h"

namespace kiv {

/// Knows the filters of the supported families and asks the right one. What nobody filters is refused.
class Usb1AuthorizationManager : public SingleInstance<Usb1AuthorizationManager> {
public:
  /// By the device's family.
  bool doAuthorize(const UsbDevice& device);
  bool doAuthorize(const UsbEndpoint& endpoint);
  /// Before the pipes of a Cpd scanner are filtered: its configuration text, which may be empty.
  void update(const std::string& configurationText);
  /// Has all filters read their settings again.
  void update();

  /// The first filter of a name stays. It has to live until it is removed.
  void addAuthorization(const std::string& name, Usb1Authorization& filter);
  void removeAuthorization(const std::string& name, const Usb1Authorization& filter);

private:
  friend SingleInstance;
  Usb1AuthorizationManager() = default;
  template <class Object>
  bool ask(const std::string& name, const Object& object);

  // Guards the filters and what they have read; held while they work, so that none changes or goes meanwhile.
  CriticalSection lock_;
  std::map<std::string, Usb1Authorization*> filters_;
};

/// A filter's place in the manager: the last member of its class, so that the filter is whole while it is
/// there.
class Usb1AuthorizationPlace {
public:
  Usb1AuthorizationPlace(Usb1Authorization& filter, std::vector<std::string> names);
  ~Usb1AuthorizationPlace();
  Usb1AuthorizationPlace(const Usb1AuthorizationPlace&) = delete;

private:
  Usb1Authorization& filter_;
  const std::vector<std::string> names_;
};

}  // namespace kiv
