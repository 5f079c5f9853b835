#pragma once
#include <mutex>
#include <utility>

#include "platform/base/Waitable.h"
#include "platform/sync/NamedFile.h"

namespace platform {

/// An object of that kind whose state lies in its file, where all processes of the computer find it.
template <class Kind>
class NamedObject : public Kind {
public:
  template <class... Arguments>
  explicit NamedObject(std::unique_ptr<NamedFile> file, Arguments... arguments)
      : Kind(arguments...), file_(std::move(file)) {}

  bool isNamed() const override { return true; }
  DWORD setOpenToEveryone(bool everyone) override { return file_->setOpenToEveryone(everyone); }

protected:
  /// Whoever changes the page shuts out the threads of this process, then all other processes.
  class Change {
  public:
    explicit Change(NamedObject& object) : threads_(object.threads_), processes_(*object.file_) {}

  private:
    std::lock_guard<std::mutex> threads_;
    std::lock_guard<NamedFile> processes_;
  };

  const std::unique_ptr<NamedFile> file_;

private:
  std::mutex threads_;  // with the file's lock: guards the page
};

}  // namespace platform
