#pragma once
#include <windows.h>

#include <string>

namespace kiv {

// What the workers of the calls write. Those who read logs know these lines, with the slips that a few have.

enum class WorkerLine { kComError, kException, kCallback, kCallbackError };

/// "KivOpenPrinterRunnable()"
std::string getWorkerName(const char* call, WorkerLine line);
void logComError(const char* call, HRESULT result);
void logException(const std::string& name, int code);
/// The export's own line, for a worker that could not be started. Called inside the catch (...).
void logMissingWorker(const std::string& call, int code);

}  // namespace kiv
