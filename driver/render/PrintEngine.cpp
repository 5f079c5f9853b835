/*
 * Runs one document through the print engine's library. The calls go in the order start,
 * beginPage, sendLine for the lines, endPage and end; the engine's commands come back through
 * take, which hands them to the output given at the start. Two flags record what is open, so that
 * the destructor closes just that before it destroys the engine.
 */
#include "driver/render/PrintEngine.h"

#include <utility>

#include "driver/render/DriverLog.h"
#include "driver/settings/DriverFiles.h"

namespace kiv {

std::unique_ptr<PrintEngine> PrintEngine::start(const std::string& colourLibrary, DWORD printerId,
                                                Output output) {
  driverLog(kLogDriverFlow, "HPEGATE:NewDoc --entry");
  auto library = EngineLibrary::open();
  EngineLibrary::Handle* handle = library ? library->create() : nullptr;
  if (!handle) return {};
  // From here the object owns the handle, so the early returns below destroy the engine too.
  // isStarted_ is still false then, which keeps HPEEndDoc from being called.
  std::unique_ptr<PrintEngine> engine(new PrintEngine(std::move(library), handle, std::move(output)));
  const std::string files = DriverFiles::own().path("");
  if (engine->call("HPEInitialize", files.c_str(), files.c_str(), files.c_str()) != 0) {
    driverLog(kLogDriverFailures, "HPEGATE:NewDoc exit HPE_INITIALIZE error return FALSE");
    return {};
  }
  driverLog(kLogDriverFlow, "HPEGATE:NewDoc -- calling  HPE_CREATE_JOB");
  // The last argument is what take casts back to a PrintEngine. It stays valid when the unique_ptr
  // is moved, as the object itself stays in its place.
  if (engine->call("HPEStartDoc", &take, colourLibrary.c_str(), 0, 0, static_cast<int>(printerId),
                   static_cast<void*>(engine.get())) != 0) {
    driverLog(kLogDriverFailures, "HPEGATE:NewDoc-HPE Create Job failed...returning FALSE");
    return {};
  }
  engine->isStarted_ = true;
  driverLog(kLogDriverFlow, "HPEGATE:NewDoc -- exit...returning TRUE");
  return engine;
}

PrintEngine::~PrintEngine() {
  DropCounts drops;
  endPage(true, drops);
  end(true);
  call("DestroyHostPrintEngine");
}

void PrintEngine::take(void* engine, const unsigned char* bytes, int count) {
  if (count > 0)
    static_cast<PrintEngine*>(engine)->output_(
        {reinterpret_cast<const char*>(bytes), static_cast<size_t>(count)});
}

bool PrintEngine::beginPage(const EnginePage& page, const std::string& serialNumber) {
  driverLog(kLogDriverFlow, "HPEGATE:NewPage -- calling setDvDataRec()");
  int number = 0;
  auto set = [&](const char* function, auto... values) {
    // A refused setting does not stop the page. It is counted like the others, so the log gives
    // its place in the list, from 0.
    if (const int status = call(function, values...))
      driverLog(kLogDriverFailures, "HPE Error \"setDvDataRec\".  HPEStatus: ", status, "\n\r Set# ", number);
    ++number;
  };
  for (const auto& [function, values] : page.settings) {
    if (values.size() == 1) set(function, values[0]);
    if (values.size() == 2) set(function, values[0], values[1]);
    if (values.size() == 3) set(function, values[0], values[1], values[2]);
  }
  set("SetPrinterSerialNumber", serialNumber.c_str());
  call("ValidateProperties");
  isPageOpen_ = call("HPEStartPage") == 0;
  if (!isPageOpen_) driverLog(kLogDriverFailures, "HPEGATE:NewPage-calling HPE_START_PAGE failed");
  return isPageOpen_;
}

int PrintEngine::sendLine(int number, std::span<const unsigned char> pixels) {
  const auto bytes = static_cast<int>(pixels.size());
  // Three bytes make a pixel: 14397 bytes are 4799 pixels.
  return library_->sendLine(engine_, number, bytes / 3, bytes, pixels.data());
}

bool PrintEngine::endPage(bool isCancelled, DropCounts& drops) {
  driverLog(kLogDriverFlow, "HPEGATE:FinishPage -- entry");
  // Cleared before the engine is asked, so a page that fails to end is not ended a second time by
  // the destructor.
  if (!std::exchange(isPageOpen_, false)) return true;
  const bool isEnded = call("HPEEndPage", int{isCancelled}) == 0;
  call("GetDropCounts", reinterpret_cast<int*>(&drops));
  return isEnded;
}

bool PrintEngine::end(bool isCancelled) {
  return !std::exchange(isStarted_, false) || call("HPEEndDoc", int{isCancelled}) == 0;
}

}  // namespace kiv
