#pragma once
#include <windows.h>

namespace kiv {

/// Who may use an object. Active on the NT family only: elsewhere nothing is built, and applying it succeeds
/// without doing anything.
class Security {
public:
  virtual ~Security() = 0;

  /// For the calls that create an object. They live as long as this object.
  virtual SECURITY_ATTRIBUTES* getSecurityAttributes();
  /// Gives an existing kernel object, or a registry key with all below it, this access list.
  virtual void doApply(HANDLE kernelObject);
  virtual void doApply(HKEY key);
  void applyIfEnabled(HKEY key);

protected:
  Security();
  Security(const Security&) = delete;
  Security& operator=(const Security&) = delete;

  SECURITY_ATTRIBUTES attributes_;
  const bool enabled_;
};

}  // namespace kiv
