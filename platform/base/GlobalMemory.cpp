#include <cstdlib>
#include <memory>

#include "platform/base/Object.h"
#include "platform/include/heapapi.h"

using namespace platform;

namespace {

class Memory : public Object {
public:
  Memory(void* bytes, SIZE_T size) : bytes(bytes), size(size) {}
  ~Memory() override { std::free(bytes); }
  bool hasOwnEnd() const override { return true; }

  void* const bytes;
  const SIZE_T size;
};

}  // namespace

HGLOBAL WINAPI GlobalAlloc(UINT how, SIZE_T size) {
  if (!(how & GMEM_MOVEABLE)) return fail<HGLOBAL>(ERROR_NOT_SUPPORTED);
  void* bytes = how & GMEM_ZEROINIT ? std::calloc(size, 1) : std::malloc(size);
  if (!bytes && size) return fail<HGLOBAL>(ERROR_NOT_ENOUGH_MEMORY);
  return publish(std::make_shared<Memory>(bytes, size));
}

HGLOBAL WINAPI GlobalFree(HGLOBAL memory) {
  if (!find<Memory>(memory)) return memory;
  withdraw(memory);
  return nullptr;
}

LPVOID WINAPI GlobalLock(HGLOBAL handle) {
  auto memory = find<Memory>(handle);
  return memory ? memory->bytes : nullptr;
}

BOOL WINAPI GlobalUnlock(HGLOBAL handle) {
  return fail(find<Memory>(handle) ? ERROR_SUCCESS : ERROR_INVALID_HANDLE);
}

SIZE_T WINAPI GlobalSize(HGLOBAL handle) {
  auto memory = find<Memory>(handle);
  return memory ? memory->size : 0;
}
