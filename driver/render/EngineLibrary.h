#pragma once
#include <memory>

#include "framework/libraries/OutsideLibrary.h"

namespace kiv {

/// vr__ZUDA.DLL, which makes pictures of pages into the printer's commands. Another company delivers it, so it may be
/// missing, or lack functions. All functions answer 0 when they have worked, and get the engine first.
class EngineLibrary {
public:
  struct Handle;
  using Output = void(void* context, const unsigned char* bytes, int count);

  /// Loaded by the process's first document, and kept for the next ones. Null when there is none, or it lacks what no
  /// page can do without.
  static std::shared_ptr<const EngineLibrary> open();
  /// Unloads it once the last engine is gone.
  static void release();

  Handle* create() const { return library_.find<Handle*()>("CreateHostPrintEngine")(); }
  int sendLine(Handle* engine, int number, int pixels, int bytes, const unsigned char* line) const {
    return sendBand_(engine, 0, number, 1, pixels, bytes, line);
  }
  /// 0 for a function that this engine does not have.
  template <class... Values>
  int call(const char* name, Handle* engine, Values... values) const {
    auto* function = library_.find<int(Handle*, Values...)>(name);
    return function ? function(engine, values...) : 0;
  }

private:
  using SendBand = int(Handle*, int, int number, int count, int pixels, int bytes, const unsigned char*);

  static std::shared_ptr<const EngineLibrary> load();

  OutsideLibrary library_;
  SendBand* sendBand_ = nullptr;
};

}  // namespace kiv
