#pragma once
#include <map>
#include <memory>

#include "client/PrintBuffer.h"
#include "framework/base/Guarded.h"
#include "framework/base/SingleInstance.h"

namespace kiv {

/// The client's print jobs on their way to the host; the data goes through a buffer for each. Settings of the
/// product switch the buffers off, or throw all data away.
///
/// All operations run on the worker thread of a call, and answer its code.
class PrintBuffers : public SingleInstance<PrintBuffers> {
public:
  /// Sends what still waits.
  using SingleInstance::destroyInstance;

  ~PrintBuffers();

  int startJobPrinter(LONG clientId, DWORD handle, LONG spoolerJobId, const char* printObject,
                      const char* machineName, const char* documentName, const char* userName);
  int writePrinter(LONG clientId, DWORD handle, const BYTE* data, LONG size, LONG* written);
  int endJobPrinter(LONG clientId, DWORD handle);

private:
  friend SingleInstance;

  // Handles repeat on every computer, and only the client who owns the job may add to it.
  using Key = std::pair<LONG, DWORD>;
  using Buffer = std::shared_ptr<PrintBuffer>;

  PrintBuffers();
  /// Null when the job has none.
  Buffer find(const Key& job);
  /// Exchanges the job's buffer; the old one is the caller's.
  Buffer replace(const Key& job, Buffer buffer);

  DWORD buffers_ = 1;
  DWORD discards_ = 0;
  Guarded<std::map<Key, Buffer>> jobs_;
};

}  // namespace kiv
