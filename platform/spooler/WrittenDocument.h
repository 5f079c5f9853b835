#pragma once
#include <memory>
#include <string>
#include <string_view>

#include "platform/include/windef.h"

namespace platform {

/// A document on its way from a program. One that goes before its end is forgotten. All calls answer codes; the first
/// failure is the answer to all that come after it.
class WrittenDocument {
public:
  virtual ~WrittenDocument() = default;

  virtual DWORD write(std::string_view bytes) = 0;
  virtual DWORD endPage() { return code(); }
  virtual DWORD end() = 0;
  /// What is known without asking.
  virtual DWORD code() = 0;
};

using NewDocument = std::unique_ptr<WrittenDocument>;

// Each answers null with the last error when it has not begun.

/// To the spooler's queue; `id` becomes the job's.
NewDocument writeToQueue(const std::string& printer, const std::string& document, const std::string& datatype,
                         DWORD& id);
/// On the paper, from a print processor's own process; `id` is that of the job that it works on.
NewDocument writeToPort(const std::string& document, const std::string& datatype, DWORD& id);
NewDocument writeToFile(const std::string& path);

}  // namespace platform
