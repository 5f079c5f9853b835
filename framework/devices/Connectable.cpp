/*
 * Gives a component its default behaviour and its place in the stack. Unhandled data and visitors
 * get a code, while hooks, opening and closing succeed. Calls to hold climb side A to the device,
 * and open and release count users so that doOpen runs for the first and doClose for the last.
 */
#include "framework/devices/Connectable.h"

#include "framework/devices/Visitor.h"

namespace kiv {

Connectable* Connectable::getSide(int which) const {
  // Any number but 0 gives side B, though setSide refuses all but 0 and 1.
  return which == 0 ? sideA_ : sideB_;
}

bool Connectable::setSide(int which, Connectable* component) {
  if (which != 0 && which != 1) return false;
  (which == 0 ? sideA_ : sideB_) = component;
  return true;
}

int Connectable::doHook(Notification&) {
  return ERROR_SUCCESS;
}

void Connectable::doAccept(Data& data) {
  data.setStatus(ERROR_INVALID_FUNCTION);
}

void Connectable::doAccept(Visitor& visitor) {
  visitor.setResult(ERROR_INVALID_FUNCTION);
}

void Connectable::acceptForSideA(Visitor& visitor) {
  if (Connectable* above = getSide(0)) above->accept(visitor);
}

void Connectable::acceptForSideB(Visitor& visitor) {
  if (Connectable* below = getSide(1)) below->accept(visitor);
}

void Connectable::doWrite(Data& data) {
  data.setStatus(ERROR_INVALID_FUNCTION);
}

int Connectable::doOpen() {
  return ERROR_SUCCESS;
}

int Connectable::doClose() {
  return ERROR_SUCCESS;
}

std::shared_ptr<void> Connectable::hold() {
  Connectable* above = getSide(0);
  std::shared_ptr<void> device = above ? above->hold() : nullptr;
  if (!device || !stack_) return device;
  std::shared_ptr<void> stack = stack_->lock();
  if (!stack) return nullptr;
  return std::make_shared<std::pair<std::shared_ptr<void>, std::shared_ptr<void>>>(stack, device);
}

int Connectable::open() {
  // The count rises only after doOpen has succeeded, so the next open tries again after a failure.
  if (uses_.isZero())
    if (int code = doOpen()) return code;
  uses_.increment();
  return ERROR_SUCCESS;
}

int Connectable::release() {
  return uses_.decrement() == 0 ? doClose() : ERROR_SUCCESS;
}

}  // namespace kiv
