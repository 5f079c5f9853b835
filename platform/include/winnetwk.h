#pragma once
// The network's other computers: those that hosts/ of this one names.

#include "winbase.h"

constexpr DWORD RESOURCE_GLOBALNET = 2;
constexpr DWORD RESOURCETYPE_ANY = 0;

struct NETRESOURCEA {
  DWORD dwScope;
  DWORD dwType;
  DWORD dwDisplayType;
  DWORD dwUsage;
  LPSTR lpLocalName;
  LPSTR lpRemoteName;
  LPSTR lpComment;
  LPSTR lpProvider;
};
using LPNETRESOURCEA = NETRESOURCEA*;

/// Returns a code: 0 when "\\NAME" answers, 67 when it is unknown, 1222 when computer.conf says "network=none",
/// 234 with the size needed. The record's texts lie behind it in the buffer.
PLATFORM_API DWORD WINAPI WNetGetResourceInformationA(LPNETRESOURCEA resource, LPVOID buffer, LPDWORD size,
                                                      LPSTR* system);
