#pragma once
#include "api/Calls.h"
#include "framework/libraries/BasicDll.h"

namespace kiv {

/// For tests: the system library as its users have it, loaded by its name and called through its exports.
///
///   SystemLibrary library;
///   EXPECT_EQ(library.call<api::KivOpenPrinter>(7, 8193), 0);
class SystemLibrary {
public:
  template <class Call, class... Values>
  LONG call(Values... values) const {
    return dll_.getFunction<typename Call::Function>(Call::kName)(values...);
  }

private:
  BasicDll<> dll_{"VR__dude.dll"};
};

}  // namespace kiv
