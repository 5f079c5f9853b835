#pragma once
// The base of all classes, and what is known of a class at run time.

#include "../winbase.h"

/// A class whose body is in the platform library, for all modules.
#define AFX_CLASS __attribute__((visibility("default")))
#define afx_msg

class CObject;

/// Each module has a copy of its own: classes are compared by name.
struct AFX_CLASS CRuntimeClass {
  LPCSTR m_lpszClassName;
  CRuntimeClass* (*m_pfnGetBaseClass)();
  CObject* (*m_pfnCreateObject)();

  /// On the heap, for the caller to delete. Null for classes that cannot be made by name.
  CObject* CreateObject() const { return m_pfnCreateObject ? m_pfnCreateObject() : nullptr; }
  /// Also of itself.
  BOOL IsDerivedFrom(const CRuntimeClass* base) const;
};

class AFX_CLASS CObject {
public:
  virtual ~CObject();

  static CRuntimeClass* GetThisClass();
  virtual CRuntimeClass* GetRuntimeClass() const;
  BOOL IsKindOf(const CRuntimeClass* kind) const { return GetRuntimeClass()->IsDerivedFrom(kind); }

protected:
  CObject() = default;
  CObject(const CObject&) = delete;
  CObject& operator=(const CObject&) = delete;
};

#define RUNTIME_CLASS(Class) (Class::GetThisClass())

/// In a class: it has a name at run time. IMPLEMENT_DYNAMIC stands in its source file.
#define DECLARE_DYNAMIC(Class)          \
public:                                 \
  static CRuntimeClass* GetThisClass(); \
  CRuntimeClass* GetRuntimeClass() const override;

/// The same, and the class can be made without arguments by its run-time class.
#define DECLARE_DYNCREATE(Class) DECLARE_DYNAMIC(Class)

#define AFX_RUNTIME_CLASS(Class, Base, create)                         \
  CRuntimeClass* Class::GetThisClass() {                               \
    static CRuntimeClass runtime{#Class, &Base::GetThisClass, create}; \
    return &runtime;                                                   \
  }                                                                    \
  CRuntimeClass* Class::GetRuntimeClass() const {                      \
    return GetThisClass();                                             \
  }
#define IMPLEMENT_DYNAMIC(Class, Base) AFX_RUNTIME_CLASS(Class, Base, nullptr)
#define IMPLEMENT_DYNCREATE(Class, Base) \
  AFX_RUNTIME_CLASS(Class, Base, [] { return static_cast<CObject*>(new Class); })
