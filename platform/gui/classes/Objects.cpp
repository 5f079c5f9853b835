/*
 * Answers at run time whether one class derives from another, by following the links from each
 * class to its base until one has none, as CObject does.
 */
#include <cstring>

#include "platform/include/afxwin/object.h"

// Names count as well as addresses, because each module can have its own CRuntimeClass for the
// same class. Different classes with equal names therefore count as one.
BOOL CRuntimeClass::IsDerivedFrom(const CRuntimeClass* base) const {
  for (const CRuntimeClass* own = this; own;
       own = own->m_pfnGetBaseClass ? own->m_pfnGetBaseClass() : nullptr)
    if (own == base || std::strcmp(own->m_lpszClassName, base->m_lpszClassName) == 0) return TRUE;
  return FALSE;
}

CObject::~CObject() = default;

CRuntimeClass* CObject::GetThisClass() {
  static CRuntimeClass runtime{"CObject", nullptr, nullptr};
  return &runtime;
}
CRuntimeClass* CObject::GetRuntimeClass() const {
  return GetThisClass();
}
