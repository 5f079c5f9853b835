#pragma once
#include <windows.h>

#include <string>
#include <vector>

namespace kiv {

/// An access list in the registry: who may do what with a class, in the binary form that Windows reads. Failures
/// raise a Win32Exception.
class SecurityValue {
public:
  using Sid = std::vector<BYTE>;

  struct Entry {
    BYTE type;  // ACCESS_ALLOWED_ACE_TYPE, ACCESS_DENIED_ACE_TYPE
    BYTE flags;
    DWORD mask;
    Sid sid;
  };

  SecurityValue(HKEY root, const std::string& key, const std::string& name);

  /// False when there is no such value yet: then the list is empty, and belongs to the process's user.
  bool exists() const { return exists_; }
  void write() const;

  std::vector<Entry> entries;

private:
  void read(std::vector<BYTE> descriptor);

  const HKEY root_;
  const std::string key_, name_;
  bool exists_ = false;
  Sid owner_, group_;
};

/// "Everyone" and the like, or an account or group of this computer.
SecurityValue::Sid getPrincipalSid(const std::string& principal);

}  // namespace kiv
