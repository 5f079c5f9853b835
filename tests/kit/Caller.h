#pragma once
#include <string>

#include "tests/kit/Library.h"

namespace kiv {

/// Any program with the client library: Caller()(api::KivOpenPrinter(), id, 8193).
class Caller {
public:
  template <class Call, class... Values>
  LONG operator()(Call, Values... values) const {
    return library_.call<Call>(values...);
  }
  /// Starts the library, and gets an id of the host.
  LONG start(LONG& id) const {
    LONG code = (*this)(api::KivInitialize());
    return code ? code : (*this)(api::KivGetClientId(), &id, nullptr);
  }
  /// A whole job on the printer 8193. The first code that is not 0; also then, the printer is given back.
  LONG print(LONG id, DWORD job, const std::string& document) const {
    LONG code = (*this)(api::KivOpenPrinter(), id, 8193);
    if (code) return code;
    auto note = [&](LONG next) { code = code ? code : next; };
    note((*this)(api::KivStartJobPrinter(), id, 8193, static_cast<LONG>(job), "Office", "PC", "doc", "ann"));
    if (code == 0) {
      // The printer may take less than all at once.
      LONG size = static_cast<LONG>(document.size()), written = 0;
      for (LONG done = 0; code == 0 && done < size; done += written)
        note((*this)(api::KivWritePrinter(), id, 8193, reinterpret_cast<const BYTE*>(document.data()) + done,
                     size - done, &written));
      note((*this)(api::KivEndJobPrinter(), id, 8193));
    }
    note((*this)(api::KivClosePrinter(), id, 8193));
    return code;
  }

private:
  const ClientLibrary library_;
};

}  // namespace kiv
