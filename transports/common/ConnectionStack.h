#pragma once
#include <vector>

#include "framework/devices/Connectable.h"
#include "transports/common/ReaderOwner.h"

namespace kiv {

/// The components of one connection. Their factory shares them with the threads that bring data up: one that
/// is busy with a client when the connection is taken apart keeps them, through Connectable::hold, and whoever
/// leaves last destroys them.
///
///   auto stack = ConnectionStack::make(std::make_unique<Protocol>(), std::make_unique<Adapter>(device));
///   stack->top().setSide(0, owner);
///
/// Once the factory's share is gone, no thread comes up any more: the readers have been stopped, from the top
/// down. The destructor of an adapter may still run later, on the adapter's own thread.
class ConnectionStack {
public:
  /// Links them, from the top down.
  template <class... Components>
  static std::shared_ptr<ConnectionStack> make(std::unique_ptr<Components>... components) {
    auto stack = std::make_shared<ConnectionStack>();
    (stack->addReader(*components), ...);
    (stack->add(std::move(components)), ...);
    stack->top().setStack(stack);
    return {stack.get(), [stack](ConnectionStack*) { stack->stopReading(); }};
  }
  ConnectionStack() = default;
  ConnectionStack(const ConnectionStack&) = delete;
  /// The adapter goes first: its thread uses those above.
  ~ConnectionStack();

  Connectable& top() const { return *components_.front(); }

private:
  template <class Component>
  void addReader(Component& component) {
    if constexpr (std::derived_from<Component, ReaderOwner>) readers_.push_back(&component);
  }
  void add(std::unique_ptr<Connectable> component);
  void stopReading();

  std::vector<std::unique_ptr<Connectable>> components_;
  std::vector<ReaderOwner*> readers_;
};

}  // namespace kiv
