#pragma once
#include <functional>
#include <memory>
#include <string>

#include "platform/programs/spoolsv/JobList.h"
#include "platform/spooler/PrintLine.h"
#include "platform/threads/Child.h"

namespace platform {

/// A document that its print processor makes ready for the printer, in a process of its own. Whatever happens there, a
/// crash or a document made to do harm, costs this one document.
class PrintProcess {
public:
  /// What becomes of its output. Both answer codes; behind one that is not 0 nothing more comes.
  struct Port {
    std::function<DWORD()> start;
    std::function<DWORD(std::string_view bytes)> write;
  };

  PrintProcess(JobList& jobs, const JobRecord& job) : jobs_(jobs), job_(job) {}
  /// Gives the process some time to end by itself.
  ~PrintProcess();

  /// Returns when the process has said its last word, or is gone. 0 when the document is whole, or the port or a person
  /// wanted no more of it; else what is wrong with it.
  DWORD run(const Port& port);

private:
  DWORD begin();
  /// What it says next; empty when it is gone, or does not end although nobody wants more of it.
  std::string hear();
  void obey(MessageReader message, const Port& port);
  /// Tells it that nothing more is wanted.
  void refuse(DWORD code);

  JobList& jobs_;
  const JobRecord& job_;
  std::unique_ptr<Child> process_;
  Conversation line_;
  const std::shared_ptr<Conversation> desk_ = std::make_shared<Conversation>();
  Descriptor bell_;  // rings when somebody wants something else of the document
  DWORD refused_ = ERROR_SUCCESS;
  bool hasStarted_ = false, isWhole_ = false;
  DWORD result_ = kProcessorHasDied;
};

}  // namespace platform
