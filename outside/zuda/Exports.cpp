// vr__zuda.dll, the print engine.
//
// While C:\vr__zuda.log exists, each call adds a line to it: its name with its numbers, and texts in quotes; lines of
// pixels are only counted. C:\vr__zuda.txt makes calls fail: HPESendBand 47 3, so that the third one answers 47.

#include <windows.h>

#include <memory>
#include <vector>

#include "framework/base/Guarded.h"
#include "outside/script/TextFile.h"
#include "outside/zuda/Engine.h"

using namespace kiv;

namespace {

constexpr char kLog[] = "C:\\vr__zuda.log", kOrders[] = "C:\\vr__zuda.txt";
constexpr int kDamaged = 1;

/// What was ordered for each call, and how often it was made by this process.
class Orders {
public:
  Orders() {
    for (const std::string& line : splitLines(TextFile(kOrders).read().value_or(""))) {
      const std::vector<std::string> words = splitWords(line);
      if (words.size() == 3)
        orders_.change([&](Lines& lines) {
          lines.push_back({words[0], std::stoi(words[1]), std::stoi(words[2])});
        });
    }
  }
  int answer(std::string_view name) {
    return orders_.change([&](Lines& lines) {
      for (Order& order : lines)
        if (order.name == name && --order.callsLeft == 0) return order.answer;
      return 0;
    });
  }

private:
  struct Order {
    std::string name;
    int answer, callsLeft;
  };
  using Lines = std::vector<Order>;

  Guarded<Lines> orders_;
};

Orders& orders() {
  static Orders orders;
  return orders;
}

void log(const std::string& line) {
  if (TextFile(kLog).read()) TextFile(kLog).append(line);
}

struct LineCount {
  int count;
};
std::string show(LineCount lines) {
  return " lines " + std::to_string(lines.count);
}
std::string show(int number) {
  return ' ' + std::to_string(number);
}
std::string show(const char* text) {
  return std::string(" \"") + (text ? text : "") + '"';
}

/// Logs the call and does it, unless it was ordered to fail. Nothing is raised into the driver.
template <class Body, class... Values>
int call(const char* name, Body body, Values... values) {
  try {
    log(name + (std::string() + ... + show(values)));
    if (int answer = orders().answer(name)) return answer;
    body();
    return 0;
  } catch (...) {
    return kDamaged;
  }
}

}  // namespace

BOOL APIENTRY DllMain(HINSTANCE, DWORD, LPVOID) {
  return TRUE;
}

#define EXPORT extern "C" __declspec(dllexport)

EXPORT Engine* CreateHostPrintEngine() {
  std::unique_ptr<Engine> engine;
  call("CreateHostPrintEngine", [&] { engine = std::make_unique<Engine>(); });
  return engine.release();
}

EXPORT int DestroyHostPrintEngine(Engine* engine) {
  return call("DestroyHostPrintEngine", [=] { delete engine; });
}

EXPORT int HPEInitialize(Engine*, const char* one, const char* two, const char* three) {
  return call(
      "HPEInitialize", [] {}, one, two, three);
}

EXPORT int HPEStartDoc(Engine* engine, Engine::Output* output, const char* colours, int a, int b, int printer,
                       void* context) {
  return call(
      "HPEStartDoc", [=] { engine->begin(output, context); }, colours, a, b, printer);
}

EXPORT int HPEStartPage(Engine* engine) {
  return call("HPEStartPage", [=] { engine->beginPage(); });
}

EXPORT int HPESendBand(Engine* engine, int, int line, int, int pixels, int bytes, const unsigned char* data) {
  if (int answer = orders().answer("HPESendBand")) return answer;
  if (pixels < 0 || bytes / 3 < pixels) return kDamaged;
  try {
    engine->addLine(line, {data, static_cast<size_t>(pixels) * 3});
    return 0;
  } catch (...) {
    return kDamaged;
  }
}

EXPORT int HPEEndPage(Engine* engine, int isCancelled) {
  return call(
      "HPEEndPage", [=] { engine->endPage(); }, isCancelled, LineCount{engine->lines()});
}

EXPORT int HPEEndDoc(Engine* engine, int isCancelled) {
  return call(
      "HPEEndDoc", [=] { engine->end(); }, isCancelled);
}

EXPORT int ValidateProperties(Engine*) {
  return call("ValidateProperties", [] {});
}

/// Two cartridges: what it is, how its inks are counted, and its inks.
EXPORT int GetDropCounts(Engine* engine, int* counts) {
  return call("GetDropCounts", [=] {
    const auto& [black, cyan, magenta, yellow] = engine->drops();
    const int all[16] = {4, 1, cyan, magenta, yellow, 0, 0, 0, 3, 4, black};
    std::copy(std::begin(all), std::end(all), counts);
  });
}

EXPORT int SetInstalledCartridge(Engine*, int holder, int kind, int isInUse) {
  return call(
      "SetInstalledCartridge", [] {}, holder, kind, isInUse);
}
EXPORT int SetAlignmentInformation(Engine*, int item, int value) {
  return call(
      "SetAlignmentInformation", [] {}, item, value);
}
EXPORT int SetInputResolution(Engine* engine, int direction, int resolution) {
  return call(
      "SetInputResolution", [=] { engine->set("SetInputResolution", resolution); }, direction, resolution);
}
EXPORT int SetPrinterSerialNumber(Engine*, const char* number) {
  return call(
      "SetPrinterSerialNumber", [] {}, number);
}

#define SET(name)                                          \
  EXPORT int name(Engine* engine, int value) {             \
    return call(                                           \
        #name, [=] { engine->set(#name, value); }, value); \
  }
SET(SetLeftMargin)
SET(SetTopMargin)
SET(SetPrintableWidth)
SET(SetPrintableHeight)
SET(SetPhysicalWidth)
SET(SetGrayscaleOutput)
SET(SetHPERasterFormat)
SET(SetHalftoneAlgorithm)
SET(SetPageIntent)
SET(SetMediaType)
SET(SetOutputPrintQuality)
SET(SetColorPreference)
SET(SetPaperTray)
SET(SetUseBothTrays)
SET(SetPaperCharacteristics)
SET(SetEdgeDetection)
SET(SetQuickPick)
SET(SetEdgeToEdge)
SET(SetImageSharpeningLevel)
SET(SetPageCharacteristics)
SET(SetPrintMaximumResolution)
SET(SetPaperSize)
