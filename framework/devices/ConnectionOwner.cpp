/*
 * Hands a visitor the device together with its side A component.
 */
#include "framework/devices/ConnectionOwner.h"

#include "framework/devices/Visitor.h"

namespace kiv {

void ConnectionOwner::doAccept(Visitor& visitor) {
  visitor.doAtDevice(*this, getSide(0));
}

}  // namespace kiv
