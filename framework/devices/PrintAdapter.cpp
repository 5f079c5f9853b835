/*
 * Hands a visitor to doAtPrintAdapter with the component on side A.
 */
#include "framework/devices/PrintAdapter.h"

#include "framework/devices/Visitor.h"

namespace kiv {

void PrintAdapter::doAccept(Visitor& visitor) {
  visitor.doAtPrintAdapter(*this, getSide(0));
}

}  // namespace kiv
