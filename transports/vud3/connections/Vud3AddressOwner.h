#pragma once
#include <string>

#include "transports/ip/SocketAddress.h"

namespace kiv {

/// Raises 1227 when the device at that place says that it is not the one with the hardware address "0200001A2B3C".
/// Routers give addresses anew: that of a printer that is off goes to another one, and people's documents would come
/// out there. With an empty hardware address whoever is there is meant.
///
/// Who says nothing within a second is believed to be the right one, and so is whom a search has just found there: an
/// adapter may have more than one hardware address. But one that the search knows as a device of its own has come there
/// since.
void expectVud3Device(const SocketAddress& place, const std::string& hardwareAddress);

}  // namespace kiv
