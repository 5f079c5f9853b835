#pragma once
#include "core/device/Task.h"
#include "core/device/Visit.h"

namespace kiv {

/// Hands a text to one of the transport's operations.
class NamedVisitorTask : public Task {
public:
  NamedVisitorTask(Device& device, Connectable& connection, const std::string& text, std::string visitorName)
      : device_(device), connection_(connection), text_(text), visitorName_(std::move(visitorName)) {}
  int doExecute() override { return visit(device_, connection_, visitorName_, &text_); }

private:
  Device& device_;
  Connectable& connection_;
  Data text_;
  const std::string visitorName_;
};

}  // namespace kiv
