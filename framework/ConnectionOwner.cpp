#include "framework/ConnectionOwner.h"

#include "framework/Visitor.h"

namespace kiv {

void ConnectionOwner::doAccept(Visitor& visitor) {
  visitor.doAtDevice(*this, getSide(0));
}

}  // namespace kiv
