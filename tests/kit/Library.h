#pragma once
#include "api/Calls.h"

namespace kiv {

/// One of the system's libraries as any program has it: loaded by its name, called through its exports.
///
///   Library library("VR__dude.dll");
///   EXPECT_EQ(library.call<api::KivOpenPrinter>(7, 8193), 0);
class Library {
public:
  explicit Library(const char* name) : module_(LoadLibraryA(name)) {}
  ~Library() { FreeLibrary(module_); }
  Library(const Library&) = delete;
  Library& operator=(const Library&) = delete;

  template <class Call, class... Values>
  LONG call(Values... values) const {
    return reinterpret_cast<typename Call::Function*>(GetProcAddress(module_, Call::kName))(values...);
  }

private:
  const HMODULE module_;
};

/// The one that does the work.
class SystemLibrary : public Library {
public:
  SystemLibrary() : Library("VR__dude.dll") {}
};

/// The one for programs.
class ClientLibrary : public Library {
public:
  ClientLibrary() : Library("VR__vevo.dll") {}
};

}  // namespace kiv
