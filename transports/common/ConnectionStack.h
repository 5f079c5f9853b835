#pragma once
#include <vector>

#include "framework/Connectable.h"

namespace kiv {

/// The components of one connection. Their factory shares them with the threads that bring data up: one that
/// is busy with a client when the connection is taken apart keeps them, through Connectable::hold, and whoever
/// leaves last destroys them.
///
///   auto stack = ConnectionStack::make(std::make_unique<Protocol>(), std::make_unique<Adapter>(device));
///   stack->top().setSide(0, owner);
///
/// So the destructor of an adapter may run on the adapter's own thread.
class ConnectionStack {
public:
  /// Links them, from the top down.
  template <class... Components>
  static std::shared_ptr<ConnectionStack> make(std::unique_ptr<Components>... components) {
    auto stack = std::make_shared<ConnectionStack>();
    (stack->add(std::move(components)), ...);
    stack->top().setStack(stack);
    return stack;
  }
  ConnectionStack() = default;
  ConnectionStack(const ConnectionStack&) = delete;
  /// The adapter goes first: its thread uses those above.
  ~ConnectionStack();

  Connectable& top() const { return *components_.front(); }

private:
  void add(std::unique_ptr<Connectable> component);

  std::vector<std::unique_ptr<Connectable>> components_;
};

}  // namespace kiv
