#pragma once
#include <atomic>

#include "framework/devices/Attachment.h"
#include "protocols/npa/NpaCommands.h"

namespace kiv {

/// Hears under which number a printer has begun the job. One without paper answers when it has some again: one start
/// after the other, also those that were given up, perhaps by a host that is no more. It prints under the last number,
/// and ends no other job.
class PrinterJobNumber : public Observer {
public:
  /// From before the start until the end.
  explicit PrinterJobNumber(Subject& printer) : listening_(*this, printer) {}

  /// 0 when it has not said any.
  int get() const { return number_; }

private:
  void update(Data& block) override {
    int number = 0;
    if (StartJobCommand().getPrinterJobId(block, number)) number_ = number;
  }

  std::atomic<int> number_ = 0;
  Attachment listening_;
};

}  // namespace kiv
