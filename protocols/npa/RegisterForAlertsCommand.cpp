/*
 * Builds the packets that register a host for a printer's alerts. Each table pairs alert codes of
 * the clients' mask with bits of one packet, and no code stands in two tables, so a changed code
 * concerns a single command. bidiRequired tells whether a change of the mask touches a command,
 * and setMask rewrites the enable bits in its packet.
 */
#include "protocols/npa/RegisterForAlertsCommand.h"

#include <algorithm>

#include "framework/log/Logger.h"

namespace kiv {
namespace {

using Bit = AlertRegistration::Bit;

constexpr unsigned char kStatusPacket[] = {0xA5, 0, 6, 0x50, 0x03, 0x03, 0, 0, 0};
constexpr Bit kStatusBits[] = {
    {0x001, 7, 0x08}, {0x002, 7, 0x04}, {0x004, 7, 0x02}, {0x008, 7, 0x01}, {0x010, 8, 0x08},
    {0x020, 8, 0x02}, {0x040, 8, 0x04}, {0x080, 8, 0x01}, {0x100, 6, 0x40}, {0x200, 6, 0x80},
};

constexpr unsigned char kExtendedPacket[] = {0xA5, 0, 6, 0x50, 0xE0, 0x73, 1, 1, 0};
constexpr Bit kExtendedBits[] = {{0x100000, 8, 0x10}};

constexpr unsigned char kLanguagePacket[] = {0xA5, 0, 15, 0x50, 0xE0, 0x73, 7, 8, 0,
                                             0,    0, 0,  0,    0,    0,    0, 1, 0};
constexpr Bit kLanguageBits[] = {
    {0x200000, 9, 0x01},   {0x400000, 10, 0x01}, {0x800000, 10, 0x02},
    {0x1000000, 10, 0x04}, {0x2000000, 9, 0x10},
};

constexpr unsigned char kExtensionPacket[] = {0xA5, 0, 4, 0x50, 0xE0, 0x03, 0};
// The last two codes share bit 0x80 of byte 6, so either of them turns it on.
constexpr Bit kExtensionBits[] = {
    {0x00400, 6, 0x01}, {0x00800, 6, 0x02}, {0x01000, 6, 0x04}, {0x02000, 6, 0x08}, {0x04000, 6, 0x10},
    {0x08000, 6, 0x20}, {0x10000, 6, 0x40}, {0x20000, 6, 0x80}, {0x40000, 6, 0x80},
};

constexpr unsigned char kPanelPacket[] = {0xA5, 0, 5, 0x50, 0xE0, 0xE1, 3, 0};
constexpr Bit kPanelBits[] = {{0x80000, 7, 0x01}};

}  // namespace

// The aliases in the header select by row number, so whoever moves a row must change its alias
// too.
const AlertRegistration kAlertRegistrations[5] = {
    {"RegisterForDeviceStatusAlertsCommand", kStatusPacket, kStatusBits, false},
    {"RegisterForQuenlorExtendedAlertsCommand", kExtendedPacket, kExtendedBits, false},
    {"RegisterForQuenlorExtendedAlertsWithLanguageIdCommand", kLanguagePacket, kLanguageBits, true},
    {"RegisterForQuenlorExtensionAlertsCommand", kExtensionPacket, kExtensionBits, true},
    {"RegisterForPanelAlertsCommand", kPanelPacket, kPanelBits, true},
};

// Keeps a reference, so the registration must outlive the command.
RegisterForAlertsCommand::RegisterForAlertsCommand(const AlertRegistration& registration)
    : NpaCommand(registration.packet.data(), registration.packet.size()), registration_(registration) {}

bool RegisterForAlertsCommand::bidiRequired(DWORD oldMask, DWORD newMask) const {
  DWORD changed = oldMask ^ newMask;
  // From 0x003 to 0x001 only 0x002 has changed, which is in kStatusBits, so just the status
  // command answers true.
  if (std::ranges::none_of(registration_.bits, [&](const Bit& bit) { return bit.alert & changed; }))
    return false;
  auto text = [&] { return StringBuilder(registration_.name) << "::bidiRequired() rc=true"; };
  if (registration_.traced)
    TraceScope(category::kServer, text);
  else
    log(category::kServer, kLogDetail, text);
  return true;
}

void RegisterForAlertsCommand::setMask(DWORD mask) {
  unsigned char* packet = data().data();
  // Clears in a loop of its own: codes share bytes, and clearing inside the second loop would drop
  // bits just set. Mask 0x011 gives 0x08 in byte 7 and 0x08 in byte 8.
  for (const Bit& bit : registration_.bits) packet[bit.at] = 0;
  for (const Bit& bit : registration_.bits)
    if (mask & bit.alert) packet[bit.at] |= bit.enable;
}

}  // namespace kiv
