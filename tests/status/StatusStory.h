#pragma once
#include "tests/kit/PrintStory.h"

namespace kiv {

/// Somebody looks after the printer Office.
class StatusStory : public PrintStory {
protected:
  static constexpr char kFolder[] = "C:\\WINDOWS\\system32\\spool\\drivers\\w32x86\\3\\";

  StatusStory() { installProduct({"windows"}); }

  platform::Program startStatus(const std::string& arguments = "/F=Office") {
    return computer().start(kFolder + std::string("vr__rlqx.exe ") + arguments);
  }
  static void print(size_t size) {
    const std::string end("\x1B*\x82\0\0\0\0\xAC", 8);
    spool("print Office " + write("document.prn", std::string(size - end.size(), 'x') + end));
  }
};

}  // namespace kiv
