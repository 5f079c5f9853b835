/*
 * Keeps activation contexts as empty published objects: creating one checks that the module has
 * the manifest resource, and activating or deactivating only checks that the handle belongs to
 * such an object. The cookie is the handle itself, so nothing else is stored for an activation and
 * no order among activations is enforced.
 */
#include "platform/base/Object.h"
#include "platform/include/winbase.h"

using namespace platform;

namespace {

struct ActivationContext : Object {};

}  // namespace

HANDLE WINAPI CreateActCtxA(const ACTCTXA* context) {
  constexpr DWORD kFromModule = ACTCTX_FLAG_RESOURCE_NAME_VALID | ACTCTX_FLAG_HMODULE_VALID;
  if (!context || context->cbSize != sizeof *context || context->dwFlags != kFromModule)
    return fail(ERROR_INVALID_PARAMETER, INVALID_HANDLE_VALUE);
  // The last error is then the one that FindResourceA left.
  if (!FindResourceA(context->hModule, context->lpResourceName, RT_MANIFEST)) return INVALID_HANDLE_VALUE;
  return publish(std::make_shared<ActivationContext>());
}

BOOL WINAPI ActivateActCtx(HANDLE context, ULONG_PTR* cookie) {
  if (!cookie) return fail(ERROR_INVALID_PARAMETER);
  if (!find<ActivationContext>(context)) return FALSE;
  *cookie = reinterpret_cast<ULONG_PTR>(context);
  return TRUE;
}

BOOL WINAPI DeactivateActCtx(DWORD, ULONG_PTR cookie) {
  return find<ActivationContext>(reinterpret_cast<HANDLE>(cookie)) ? TRUE : FALSE;
}

void WINAPI ReleaseActCtx(HANDLE context) {
  if (find<ActivationContext>(context)) CloseHandle(context);
}
