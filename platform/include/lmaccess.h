#pragma once
// What a computer knows of its accounts.

#include "windef.h"

using NET_API_STATUS = DWORD;
constexpr NET_API_STATUS NERR_Success = 0;
constexpr NET_API_STATUS NERR_UserNotFound = 2221;

constexpr DWORD USER_PRIV_USER = 1;
constexpr DWORD USER_PRIV_ADMIN = 2;

struct USER_INFO_1 {
  LPWSTR usri1_name;
  LPWSTR usri1_password;  // nobody is told
  DWORD usri1_password_age;
  DWORD usri1_priv;
  LPWSTR usri1_home_dir;
  LPWSTR usri1_comment;
  DWORD usri1_flags;
  LPWSTR usri1_script_path;
};

/// A user of this computer, at level 1 only. The record comes in one piece, for NetApiBufferFree. Name and rights are
/// what is known of him; the rest is empty.
PLATFORM_API NET_API_STATUS WINAPI NetUserGetInfo(LPCWSTR computer, LPCWSTR user, DWORD level,
                                                  LPBYTE* record);
PLATFORM_API NET_API_STATUS WINAPI NetApiBufferFree(LPVOID record);
