#include "transports/common/ConnectionStack.h"

#include "framework/base/Exception.h"

namespace kiv {

ConnectionStack::~ConnectionStack() {
  while (!components_.empty()) components_.pop_back();
}

void ConnectionStack::add(std::unique_ptr<Connectable> component) {
  if (!components_.empty()) {
    components_.back()->setSide(1, component.get());
    component->setSide(0, components_.back().get());
  }
  components_.push_back(std::move(component));
}

void ConnectionStack::stopReading() {
  for (ReaderOwner* reader : readers_) guard([&] { reader->stopReading(); });
}

}  // namespace kiv
