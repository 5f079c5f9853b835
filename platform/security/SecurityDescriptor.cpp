// Security descriptors in their two forms. The absolute one points at its parts; the self-relative one is one
// piece, which registries and other computers keep:
//
//   revision 00 control | offsets of owner, group, system list, access list | system list, access list, owner, group
//   1        1  2       | 4 x 4, 0 for what is missing                      | each as long as it says

#include <cstring>

#include "platform/base/LastError.h"
#include "platform/include/aclapi.h"
#include "platform/security/AccessList.h"

using platform::fail;

namespace {

constexpr WORD kOwnerDefaulted = 1;
constexpr WORD kGroupDefaulted = 2;
constexpr WORD kListPresent = 4;
constexpr WORD kListDefaulted = 8;
constexpr WORD kSelfRelative = 0x8000;

/// One piece: what is missing has no offset.
struct Relative {
  BYTE revision;
  BYTE zero;
  WORD control;
  DWORD owner, group, systemList, list;
};
static_assert(sizeof(Relative) == 20);

/// The parts of a descriptor of either form.
struct Parts {
  WORD control;
  PSID owner, group;
  PACL systemList, list;
};

DWORD sizeOf(PSID sid) {
  return GetLengthSid(sid);
}
DWORD sizeOf(PACL list) {
  return list ? list->AclSize : 0;
}

/// False with the last error when it is none.
bool take(PSECURITY_DESCRIPTOR descriptor, Parts& parts) {
  auto* piece = static_cast<const Relative*>(descriptor);  // both begin alike
  if (!piece) return fail(ERROR_INVALID_PARAMETER);
  if (piece->revision != SECURITY_DESCRIPTOR_REVISION) return fail(ERROR_UNKNOWN_REVISION);
  if (!(piece->control & kSelfRelative)) {
    auto* record = static_cast<const SECURITY_DESCRIPTOR*>(descriptor);
    parts = {record->Control, record->Owner, record->Group, record->Sacl, record->Dacl};
    return true;
  }
  auto at = [&](DWORD offset) -> void* { return offset ? static_cast<BYTE*>(descriptor) + offset : nullptr; };
  parts = {piece->control, at(piece->owner), at(piece->group), static_cast<PACL>(at(piece->systemList)),
           static_cast<PACL>(at(piece->list))};
  return true;
}

SECURITY_DESCRIPTOR* absolute(PSECURITY_DESCRIPTOR descriptor) {
  Parts parts;
  if (!take(descriptor, parts)) return nullptr;
  if (parts.control & kSelfRelative) return fail<SECURITY_DESCRIPTOR*>(ERROR_BAD_DESCRIPTOR_FORMAT);
  return static_cast<SECURITY_DESCRIPTOR*>(descriptor);
}

void mark(WORD& control, WORD flag, bool isSet) {
  control = static_cast<WORD>(isSet ? control | flag : control & ~flag);
}

// Owner and group are the same, in another place.
BOOL setPerson(PSECURITY_DESCRIPTOR descriptor, PSID SECURITY_DESCRIPTOR::*place, PSID sid, WORD flag,
               BOOL defaulted) {
  SECURITY_DESCRIPTOR* record = absolute(descriptor);
  if (!record) return FALSE;
  if (sid && !IsValidSid(sid)) return fail(ERROR_INVALID_SID);
  record->*place = sid;
  mark(record->Control, flag, sid && defaulted);
  return TRUE;
}

BOOL getPerson(PSECURITY_DESCRIPTOR descriptor, PSID Parts::*place, PSID* sid, WORD flag, LPBOOL defaulted) {
  Parts parts;
  if (!take(descriptor, parts)) return FALSE;
  if (!sid || !defaulted) return fail(ERROR_INVALID_PARAMETER);
  *sid = parts.*place;
  *defaulted = (parts.control & flag) != 0;
  return TRUE;
}

/// A part and the caller's room for it, whose size becomes the size needed.
struct Copy {
  const void* from;
  DWORD size;
  void* to;
  LPDWORD room;
};

}  // namespace

BOOL WINAPI InitializeSecurityDescriptor(PSECURITY_DESCRIPTOR descriptor, DWORD revision) {
  if (!descriptor) return fail(ERROR_INVALID_PARAMETER);
  if (revision != SECURITY_DESCRIPTOR_REVISION) return fail(ERROR_UNKNOWN_REVISION);
  *static_cast<SECURITY_DESCRIPTOR*>(descriptor) = {SECURITY_DESCRIPTOR_REVISION, 0, 0, {}, {}, {}, {}};
  return TRUE;
}

BOOL WINAPI SetSecurityDescriptorDacl(PSECURITY_DESCRIPTOR descriptor, BOOL present, PACL list,
                                      BOOL defaulted) {
  SECURITY_DESCRIPTOR* record = absolute(descriptor);
  if (!record) return FALSE;
  mark(record->Control, kListPresent, present);
  mark(record->Control, kListDefaulted, present && defaulted);
  record->Dacl = present ? list : nullptr;
  return TRUE;
}

BOOL WINAPI GetSecurityDescriptorDacl(PSECURITY_DESCRIPTOR descriptor, LPBOOL present, PACL* list,
                                      LPBOOL defaulted) {
  Parts parts;
  if (!take(descriptor, parts)) return FALSE;
  if (!present || !list || !defaulted) return fail(ERROR_INVALID_PARAMETER);
  *present = (parts.control & kListPresent) != 0;
  *list = parts.list;
  *defaulted = (parts.control & kListDefaulted) != 0;
  return TRUE;
}

BOOL WINAPI SetSecurityDescriptorOwner(PSECURITY_DESCRIPTOR descriptor, PSID owner, BOOL defaulted) {
  return setPerson(descriptor, &SECURITY_DESCRIPTOR::Owner, owner, kOwnerDefaulted, defaulted);
}
BOOL WINAPI SetSecurityDescriptorGroup(PSECURITY_DESCRIPTOR descriptor, PSID group, BOOL defaulted) {
  return setPerson(descriptor, &SECURITY_DESCRIPTOR::Group, group, kGroupDefaulted, defaulted);
}
BOOL WINAPI GetSecurityDescriptorOwner(PSECURITY_DESCRIPTOR descriptor, PSID* owner, LPBOOL defaulted) {
  return getPerson(descriptor, &Parts::owner, owner, kOwnerDefaulted, defaulted);
}
BOOL WINAPI GetSecurityDescriptorGroup(PSECURITY_DESCRIPTOR descriptor, PSID* group, LPBOOL defaulted) {
  return getPerson(descriptor, &Parts::group, group, kGroupDefaulted, defaulted);
}

BOOL WINAPI IsValidSecurityDescriptor(PSECURITY_DESCRIPTOR descriptor) {
  Parts parts;
  if (!take(descriptor, parts)) return FALSE;
  auto isSound = [](PACL list) { return !list || platform::entryAt(list, list->AceCount); };
  return (!parts.owner || IsValidSid(parts.owner)) && (!parts.group || IsValidSid(parts.group)) &&
         isSound(parts.systemList) && isSound(parts.list);
}

DWORD WINAPI GetSecurityDescriptorLength(PSECURITY_DESCRIPTOR descriptor) {
  Parts parts;
  if (!take(descriptor, parts)) return 0;
  size_t header = parts.control & kSelfRelative ? sizeof(Relative) : sizeof(SECURITY_DESCRIPTOR);
  return static_cast<DWORD>(header) + sizeOf(parts.owner) + sizeOf(parts.group) + sizeOf(parts.systemList) +
         sizeOf(parts.list);
}

BOOL WINAPI MakeSelfRelativeSD(PSECURITY_DESCRIPTOR descriptor, PSECURITY_DESCRIPTOR piece, LPDWORD size) {
  Parts parts;
  if (!absolute(descriptor) || !take(descriptor, parts)) return FALSE;
  if (!size) return fail(ERROR_INVALID_PARAMETER);
  DWORD needed = GetSecurityDescriptorLength(descriptor) - sizeof(SECURITY_DESCRIPTOR) + sizeof(Relative);
  DWORD room = *size;
  *size = needed;
  if (!piece || room < needed) return fail(ERROR_INSUFFICIENT_BUFFER);

  DWORD end = sizeof(Relative);
  auto add = [&](const void* part, DWORD length) -> DWORD {
    if (!part) return 0;
    std::memcpy(static_cast<BYTE*>(piece) + end, part, length);
    return (end += length) - length;
  };
  DWORD systemList = add(parts.systemList, sizeOf(parts.systemList)),
        list = add(parts.list, sizeOf(parts.list));
  DWORD owner = add(parts.owner, sizeOf(parts.owner)), group = add(parts.group, sizeOf(parts.group));
  *static_cast<Relative*>(piece) = {SECURITY_DESCRIPTOR_REVISION,
                                    0,
                                    static_cast<WORD>(parts.control | kSelfRelative),
                                    owner,
                                    group,
                                    systemList,
                                    list};
  return TRUE;
}

BOOL WINAPI MakeAbsoluteSD(PSECURITY_DESCRIPTOR piece, PSECURITY_DESCRIPTOR descriptor, LPDWORD size,
                           PACL list, LPDWORD listSize, PACL systemList, LPDWORD systemListSize, PSID owner,
                           LPDWORD ownerSize, PSID group, LPDWORD groupSize) {
  Parts parts;
  if (!take(piece, parts)) return FALSE;
  if (!(parts.control & kSelfRelative)) return fail(ERROR_BAD_DESCRIPTOR_FORMAT);
  SECURITY_DESCRIPTOR record{SECURITY_DESCRIPTOR_REVISION,
                             0,
                             static_cast<WORD>(parts.control & ~kSelfRelative),
                             parts.owner ? owner : nullptr,
                             parts.group ? group : nullptr,
                             parts.systemList ? systemList : nullptr,
                             parts.list ? list : nullptr};
  const Copy copies[] = {{&record, sizeof record, descriptor, size},
                         {parts.list, sizeOf(parts.list), list, listSize},
                         {parts.systemList, sizeOf(parts.systemList), systemList, systemListSize},
                         {parts.owner, sizeOf(parts.owner), owner, ownerSize},
                         {parts.group, sizeOf(parts.group), group, groupSize}};
  bool fits = true;
  for (const Copy& copy : copies) {
    if (!copy.room) return fail(ERROR_INVALID_PARAMETER);
    if (copy.size && (!copy.to || *copy.room < copy.size)) fits = false;
    *copy.room = copy.size;
  }
  if (!fits) return fail(ERROR_INSUFFICIENT_BUFFER);
  for (const Copy& copy : copies)
    if (copy.size) std::memcpy(copy.to, copy.from, copy.size);
  return TRUE;
}
