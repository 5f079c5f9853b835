#pragma once
// A printer sends the alerts that a host has registered for. Clients name them by a mask of alert codes; the
// printer knows five commands, each with enable bits for some of these codes.

#include <span>

#include "protocols/npa/NpaCommand.h"

namespace kiv {

/// All that distinguishes one of the commands from the others.
struct AlertRegistration {
  struct Bit {
    DWORD alert;  // code in the clients' masks
    unsigned char at;
    unsigned char enable;  // set in that byte of the packet
  };

  const char* name;
  std::span<const unsigned char> packet;
  std::span<const Bit> bits;
  bool traced;  // logs by a trace scope instead of a detail line
};

/// In the order in which a printer gets them.
extern const AlertRegistration kAlertRegistrations[5];

class RegisterForAlertsCommand : public NpaCommand {
public:
  explicit RegisterForAlertsCommand(const AlertRegistration& registration);

  /// Whether the command must be sent when the clients' mask changes from one to the other.
  virtual bool bidiRequired(DWORD oldMask, DWORD newMask) const;
  /// Makes the packet register for the alerts of the mask, and only for them.
  virtual void setMask(DWORD mask);

private:
  const AlertRegistration& registration_;
};

template <int row>
class RegisterForAlertsCommandOf : public RegisterForAlertsCommand {
public:
  RegisterForAlertsCommandOf() : RegisterForAlertsCommand(kAlertRegistrations[row]) {}
};

using RegisterForDeviceStatusAlertsCommand = RegisterForAlertsCommandOf<0>;
using RegisterForQuenlorExtendedAlertsCommand = RegisterForAlertsCommandOf<1>;
using RegisterForQuenlorExtendedAlertsWithLanguageIdCommand = RegisterForAlertsCommandOf<2>;
using RegisterForQuenlorExtensionAlertsCommand = RegisterForAlertsCommandOf<3>;
using RegisterForPanelAlertsCommand = RegisterForAlertsCommandOf<4>;

}  // namespace kiv
