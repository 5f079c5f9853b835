#include "transports/common/StackFactory.h"

namespace kiv {

Connectable* StackFactory::keep(std::shared_ptr<ConnectionStack> stack) {
  Connectable* top = &stack->top();
  stacks_.change([&](Stacks& stacks) { stacks.emplace(top, std::move(stack)); });
  return top;
}

bool StackFactory::drop(Connectable* connection) {
  return !stacks_.change([&](Stacks& stacks) { return stacks.extract(connection); }).empty();
}

}  // namespace kiv
