#pragma once
// The one hierarchy of failures inside the communication system. They travel as exceptions and become result
// codes at every edge of a module; no exception leaves an export, a callback or a thread.

#include <windows.h>

#include <concepts>
#include <source_location>
#include <string>
#include <type_traits>

namespace kiv {

/// Where a failure was raised: the source file's bare name and the line.
struct SourcePlace {
  std::string file;
  int line = 0;

  static SourcePlace here(std::source_location at = std::source_location::current());
};

class Exception {
public:
  /// A code of 0 means that there is none.
  Exception(std::string message, int code, std::string file = "", int line = 0);
  Exception(std::string message, int code, SourcePlace place);
  virtual ~Exception() = default;

  /// Qualifies the code; empty when there is none.
  virtual std::string description() const;
  virtual int getCode() const { return code_; }
  virtual std::string getMessage() const { return message_; }
  std::string getDescription() const { return description(); }

  /// For logs and messages: "file:Mutex:41: Mutex::acquire() WaitForSingleObject failed: Win32(6) ...".
  std::string toString() const;

private:
  std::string message_;
  int code_;
  std::string file_;
  int line_;
};

/// Its code is a Win32 error; the description adds the system's sentence for it.
class Win32Exception : public Exception {
public:
  using Exception::Exception;
  std::string description() const override;
};

/// Raises the last error, as the caller's. Pass {} to name no place.
[[noreturn]] void throwLastError(std::string message, SourcePlace place);
[[noreturn]] void throwLastError(std::string message,
                                 std::source_location at = std::source_location::current());

/// The system's sentence for a code.
std::string getSystemMessage(int code);

/// The result code that an edge answers for a caught exception: never 0, which would report the failure as a
/// success.
int failureCode(const Exception& failure);

/// The same for whatever is being handled; called inside a catch (...).
int caughtCode() noexcept;

/// The frame of every edge (export, callback, thread body, destructor): runs the work and answers its result
/// code, or the code of what it raised. Work without a result answers 0.
template <std::invocable Work>
int guard(Work work) noexcept {
  try {
    if constexpr (std::is_void_v<std::invoke_result_t<Work>>) {
      work();
      return ERROR_SUCCESS;
    } else {
      return work();
    }
  } catch (...) {
    return caughtCode();
  }
}

}  // namespace kiv
