#pragma once
#include "common.h"

#define PROGRESS_CLASSA "msctls_progress32"

constexpr DWORD PBS_SMOOTH = 1;

constexpr UINT PBM_SETRANGE = 0x401;  // lParam: the beginning below, the end above it
constexpr UINT PBM_SETPOS = 0x402;
constexpr UINT PBM_DELTAPOS = 0x403;
constexpr UINT PBM_SETSTEP = 0x404;
/// Beyond the end it begins again.
constexpr UINT PBM_STEPIT = 0x405;
constexpr UINT PBM_SETRANGE32 = 0x406;
constexpr UINT PBM_GETRANGE = 0x407;
constexpr UINT PBM_GETPOS = 0x408;

struct PBRANGE {
  int iLow;
  int iHigh;
};
using PPBRANGE = PBRANGE*;
