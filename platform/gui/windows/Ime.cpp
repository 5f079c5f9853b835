/*
 * Answers success and does nothing else, whatever the argument.
 */
#include "platform/include/imm.h"

BOOL WINAPI ImmDisableIME(DWORD) {
  return TRUE;
}
