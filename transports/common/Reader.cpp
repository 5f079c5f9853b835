#include "transports/common/Reader.h"

#include <typeinfo>

namespace kiv {

Connectable& findDevice(Connectable& component) {
  Connectable* current = &component;
  while (Connectable* above = current->getSide(0)) {
    if (above->getSide(1) != current) return *above;
    current = above;
  }
  return *current;
}

Reader::Reader(Connectable& component, const LogCategory& category, Body body)
    : Thread([&component, &category, body = std::move(body)](ThreadRun& thread) {
        ReaderRun run(thread, component, category);
        body(run);
        return ERROR_SUCCESS;
      }) {}

// The device is held in the same step that tells that there still is one, and so is the module where it is:
// the thread may have to find its way out when nobody else is left there.
bool ReaderRun::deliver(const std::function<void(Connectable& above)>& delivery) {
  Connectable* above = nullptr;
  std::shared_ptr<void> held;
  whileOwned([&] {
    above = component_.getSide(0);
    if (above) held = component_.hold();
    if (!held) return;
    const Connectable& device = findDevice(component_);
    run_.enterModule(&typeid(device));
  });
  if (!held) return false;
  attempt([&] { delivery(*above); });
  held.reset();
  run_.enterModule(nullptr);
  return true;
}

bool ReaderRun::attempt(const std::function<void()>& step) noexcept {
  std::string failure;
  int code = guard([&] {
    try {
      step();
    } catch (const Exception& raised) {
      failure = raised.getDescription();
      throw;
    }
  });
  if (code == ERROR_SUCCESS) return true;
  log(category_, kLogError,
      [&] { return StringBuilder("Reader: ") << (failure.empty() ? getSystemMessage(code) : failure); });
  return false;
}

}  // namespace kiv
