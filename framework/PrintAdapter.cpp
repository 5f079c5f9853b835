#include "framework/PrintAdapter.h"

#include "framework/Visitor.h"

namespace kiv {

void PrintAdapter::doAccept(Visitor& visitor) {
  visitor.doAtPrintAdapter(*this, getSide(0));
}

}  // namespace kiv
