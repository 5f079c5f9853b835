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
constexpr SECURITY_INFORMATION OWNER_SECURITY_INFORMATION = 1;
constexpr SECURITY_INFORMATION DACL_SECURITY_INFORMATION = 4;
constexpr BYTE ACCESS_ALLOWED_ACE_TYPE = 0;
constexpr BYTE ACCESS_DENIED_ACE_TYPE = 1;
constexpr BYTE SYSTEM_AUDIT_ACE_TYPE = 2;
constexpr BYTE CONTAINER_INHERIT_ACE = 2;

struct SID_IDENTIFIER_AUTHORITY {
  BYTE Value[6];
};
constexpr SID_IDENTIFIER_AUTHORITY SECURITY_WORLD_SID_AUTHORITY = {{0, 0, 0, 0, 0, 1}};
constexpr SID_IDENTIFIER_AUTHORITY SECURITY_NT_AUTHORITY = {{0, 0, 0, 0, 0, 5}};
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

enum ACL_INFORMATION_CLASS { AclSizeInformation = 2 };
struct ACL_SIZE_INFORMATION {
  DWORD AceCount;
  DWORD AclBytesInUse;
  DWORD AclBytesFree;
};

/// The absolute form: it points at its parts. The self-relative one is one piece of memory, of which these
/// functions trust what it says about itself: IsValidSecurityDescriptor cannot know how long it really is.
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
PLATFORM_API BOOL WINAPI SetSecurityDescriptorOwner(PSECURITY_DESCRIPTOR descriptor, PSID owner,
                                                    BOOL defaulted);
PLATFORM_API BOOL WINAPI SetSecurityDescriptorGroup(PSECURITY_DESCRIPTOR descriptor, PSID group,
                                                    BOOL defaulted);
PLATFORM_API BOOL WINAPI GetSecurityDescriptorOwner(PSECURITY_DESCRIPTOR descriptor, PSID* owner,
                                                    LPBOOL defaulted);
PLATFORM_API BOOL WINAPI GetSecurityDescriptorGroup(PSECURITY_DESCRIPTOR descriptor, PSID* group,
                                                    LPBOOL defaulted);
PLATFORM_API BOOL WINAPI IsValidSecurityDescriptor(PSECURITY_DESCRIPTOR descriptor);
PLATFORM_API DWORD WINAPI GetSecurityDescriptorLength(PSECURITY_DESCRIPTOR descriptor);
/// 122 with the size needed.
PLATFORM_API BOOL WINAPI MakeSelfRelativeSD(PSECURITY_DESCRIPTOR absolute, PSECURITY_DESCRIPTOR piece,
                                            LPDWORD size);
/// 122 with all the sizes needed; a part that is missing needs 0.
PLATFORM_API BOOL WINAPI MakeAbsoluteSD(PSECURITY_DESCRIPTOR piece, PSECURITY_DESCRIPTOR absolute,
                                        LPDWORD size, PACL list, LPDWORD listSize, PACL systemList,
                                        LPDWORD systemListSize, PSID owner, LPDWORD ownerSize, PSID group,
                                        LPDWORD groupSize);
PLATFORM_API BOOL WINAPI AllocateAndInitializeSid(const SID_IDENTIFIER_AUTHORITY* authority, BYTE count,
                                                  DWORD sub0, DWORD sub1, DWORD sub2, DWORD sub3, DWORD sub4,
                                                  DWORD sub5, DWORD sub6, DWORD sub7, PSID* sid);
PLATFORM_API PVOID WINAPI FreeSid(PSID sid);
PLATFORM_API BOOL WINAPI IsValidSid(PSID sid);
PLATFORM_API DWORD WINAPI GetLengthSid(PSID sid);
PLATFORM_API BOOL WINAPI CopySid(DWORD size, PSID copy, PSID sid);
PLATFORM_API BOOL WINAPI EqualSid(PSID one, PSID other);
PLATFORM_API BOOL WINAPI InitializeAcl(PACL list, DWORD size, DWORD revision);
PLATFORM_API BOOL WINAPI AddAccessAllowedAce(PACL list, DWORD revision, DWORD mask, PSID sid);
PLATFORM_API BOOL WINAPI AddAccessDeniedAce(PACL list, DWORD revision, DWORD mask, PSID sid);
/// Puts entries before the one at `index`; 0xFFFFFFFF is the end.
PLATFORM_API BOOL WINAPI AddAce(PACL list, DWORD revision, DWORD index, LPVOID entries, DWORD size);
PLATFORM_API BOOL WINAPI DeleteAce(PACL list, DWORD index);
PLATFORM_API BOOL WINAPI GetAclInformation(PACL list, LPVOID information, DWORD size,
                                           ACL_INFORMATION_CLASS what);
PLATFORM_API BOOL WINAPI GetAce(PACL list, DWORD index, LPVOID* entry);
PLATFORM_API BOOL WINAPI SetKernelObjectSecurity(HANDLE object, SECURITY_INFORMATION what,
                                                 PSECURITY_DESCRIPTOR descriptor);
/// Of an open file, and its owner only: what an administrator has made belongs to S-1-5-32-544. In the self-relative
/// form; 122 with the size needed.
PLATFORM_API BOOL WINAPI GetKernelObjectSecurity(HANDLE object, SECURITY_INFORMATION what,
                                                 PSECURITY_DESCRIPTOR descriptor, DWORD size, LPDWORD needed);
/// For registry keys `object` is the HKEY. Returns its code and leaves the last error alone.
PLATFORM_API DWORD WINAPI SetSecurityInfo(HANDLE object, SE_OBJECT_TYPE type, SECURITY_INFORMATION what,
                                          PSID owner, PSID group, PACL dacl, PACL sacl);

// ---- accounts -------------------------------------------------------------------------------------------
// Users and groups of this computer: those of Linux and the ones that computer.conf names in "accounts", without
// which there are "Guest" and "Offer Remote Assistance Helpers".

enum SID_NAME_USE { SidTypeUser = 1, SidTypeAlias = 4 };

/// 122 with the sizes needed; 1332 for an unknown name.
PLATFORM_API BOOL WINAPI LookupAccountNameA(LPCSTR system, LPCSTR name, PSID sid, LPDWORD sidSize,
                                            LPSTR domain, LPDWORD domainSize, SID_NAME_USE* use);

constexpr DWORD TOKEN_QUERY = 8;
enum TOKEN_INFORMATION_CLASS { TokenUser = 1 };
struct SID_AND_ATTRIBUTES {
  PSID Sid;
  DWORD Attributes;
};
struct TOKEN_USER {
  SID_AND_ATTRIBUTES User;
};

/// Of the own process only.
PLATFORM_API BOOL WINAPI OpenProcessToken(HANDLE process, DWORD access, PHANDLE token);
/// The identifier lies in the buffer, behind the record; 122 with the size needed.
PLATFORM_API BOOL WINAPI GetTokenInformation(HANDLE token, TOKEN_INFORMATION_CLASS what, LPVOID information,
                                             DWORD size, LPDWORD needed);
