#pragma once
// Security descriptors: who may use an object. The layer enforces one question, whether a descriptor opens
// the object to Everyone; the records are exact, since some are stored in the registry and read by other
// computers.

#include "winbase.h"

using PSECURITY_DESCRIPTOR = void*;
using PSID = void*;
using SECURITY_INFORMATION = DWORD;

constexpr DWORD SECURITY_DESCRIPTOR_REVISION = 1;
constexpr DWORD ACL_REVISION = 2;
constexpr SECURITY_INFORMATION DACL_SECURITY_INFORMATION = 4;
constexpr BYTE ACCESS_ALLOWED_ACE_TYPE = 0;
constexpr BYTE CONTAINER_INHERIT_ACE = 2;

struct SID_IDENTIFIER_AUTHORITY {
  BYTE Value[6];
};
constexpr SID_IDENTIFIER_AUTHORITY SECURITY_WORLD_SID_AUTHORITY = {{0, 0, 0, 0, 0, 1}};
constexpr DWORD SECURITY_WORLD_RID = 0;

/// A security identifier; it has as many sub-authorities as it says.
struct SID {
  BYTE Revision;
  BYTE SubAuthorityCount;
  SID_IDENTIFIER_AUTHORITY IdentifierAuthority;
  DWORD SubAuthority[1];
};
static_assert(sizeof(SID) == 12);

struct ACL {
  BYTE AclRevision;
  BYTE Sbz1;
  WORD AclSize;
  WORD AceCount;
  WORD Sbz2;
};
using PACL = ACL*;
static_assert(sizeof(ACL) == 8);

struct ACE_HEADER {
  BYTE AceType;
  BYTE AceFlags;
  WORD AceSize;
};
struct ACCESS_ALLOWED_ACE {
  ACE_HEADER Header;
  DWORD Mask;
  DWORD SidStart;
};
static_assert(sizeof(ACCESS_ALLOWED_ACE) == 12);

/// The absolute form: it points at its parts.
struct SECURITY_DESCRIPTOR {
  BYTE Revision;
  BYTE Sbz1;
  WORD Control;
  PSID Owner;
  PSID Group;
  PACL Sacl;
  PACL Dacl;
};
static_assert(sizeof(SECURITY_DESCRIPTOR) == 40);

enum SE_OBJECT_TYPE { SE_KERNEL_OBJECT = 6, SE_REGISTRY_KEY = 4 };

PLATFORM_API BOOL WINAPI InitializeSecurityDescriptor(PSECURITY_DESCRIPTOR descriptor, DWORD revision);
PLATFORM_API BOOL WINAPI SetSecurityDescriptorDacl(PSECURITY_DESCRIPTOR descriptor, BOOL present, PACL list,
                                                   BOOL defaulted);
PLATFORM_API BOOL WINAPI GetSecurityDescriptorDacl(PSECURITY_DESCRIPTOR descriptor, LPBOOL present,
                                                   PACL* list, LPBOOL defaulted);
PLATFORM_API BOOL WINAPI AllocateAndInitializeSid(const SID_IDENTIFIER_AUTHORITY* authority, BYTE count,
                                                  DWORD sub0, DWORD sub1, DWORD sub2, DWORD sub3, DWORD sub4,
                                                  DWORD sub5, DWORD sub6, DWORD sub7, PSID* sid);
PLATFORM_API PVOID WINAPI FreeSid(PSID sid);
PLATFORM_API BOOL WINAPI IsValidSid(PSID sid);
PLATFORM_API DWORD WINAPI GetLengthSid(PSID sid);
PLATFORM_API BOOL WINAPI InitializeAcl(PACL list, DWORD size, DWORD revision);
PLATFORM_API BOOL WINAPI AddAccessAllowedAce(PACL list, DWORD revision, DWORD mask, PSID sid);
PLATFORM_API BOOL WINAPI GetAce(PACL list, DWORD index, LPVOID* entry);
PLATFORM_API BOOL WINAPI SetKernelObjectSecurity(HANDLE object, SECURITY_INFORMATION what,
                                                 PSECURITY_DESCRIPTOR descriptor);
/// For registry keys `object` is the HKEY. Returns its code and leaves the last error alone.
PLATFORM_API DWORD WINAPI SetSecurityInfo(HANDLE object, SE_OBJECT_TYPE type, SECURITY_INFORMATION what,
                                          PSID owner, PSID group, PACL dacl, PACL sacl);
