#include "ui/util/services/startProgram.h"

#include "framework/base/Exception.h"
#include "framework/threads/Application.h"

namespace kiv {

DWORD startProgram(const std::string& commandLine) try {
  Application(commandLine).launch();
  return ERROR_SUCCESS;
} catch (const Exception& exception) {
  return static_cast<DWORD>(exception.getCode());
}

}  // namespace kiv
