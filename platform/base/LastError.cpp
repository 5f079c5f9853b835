#include "platform/base/LastError.h"

#include <cerrno>

static thread_local DWORD lastError = 0;

DWORD WINAPI GetLastError() {
  return lastError;
}
void WINAPI SetLastError(DWORD code) {
  lastError = code;
}

namespace platform {

DWORD codeOfErrno(int error) {
  switch (error) {
    case 0:
      return ERROR_SUCCESS;
    case ENOENT:
      return ERROR_FILE_NOT_FOUND;
    case ENOTDIR:
      return ERROR_PATH_NOT_FOUND;
    case EACCES:
    case EPERM:
    case EROFS:
    case EISDIR:
      return ERROR_ACCESS_DENIED;
    case EBADF:
      return ERROR_INVALID_HANDLE;
    case ENOMEM:
      return ERROR_NOT_ENOUGH_MEMORY;
    case EINVAL:
    case ENAMETOOLONG:
      return ERROR_INVALID_PARAMETER;
    case ENOSPC:
    case EDQUOT:
    case EFBIG:  // for this process
      return ERROR_DISK_FULL;
    case EEXIST:
      return ERROR_ALREADY_EXISTS;
    default:
      return ERROR_GEN_FAILURE;
  }
}

}  // namespace platform
