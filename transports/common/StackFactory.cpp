#include "transports/common/StackFactory.h"

namespace kiv {

Connectable* StackFactory::keep(std::shared_ptr<ConnectionStack> stack) {
  Connectable* top = &stack->top();
  stacks_.change([&](Stacks& stacks) { stacks.emplace(top, std::move(stack)); });
  return top;
}

void StackFactory::doUnmake(Connectable* connection) {
  stacks_.change([&](Stacks& stacks) { return stacks.extract(connection); });
}

}  // namespace kiv
