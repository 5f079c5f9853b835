#pragma once
#include <functional>
#include <span>

#include "driver/render/EngineLibrary.h"
#include "driver/render/EngineSettings.h"

namespace kiv {

/// How much ink a page took, by the engine's count: for each cartridge its kind, how its inks are told apart, and the
/// inks.
struct DropCounts {
  struct Cartridge {
    int kind, layout;
    int inks[6];
  };
  Cartridge cartridges[2];
};

/// One document in the print engine. It takes pages of lines and hands back printer commands. Whatever ends the object
/// ends the document there, as cancelled when it was not done.
class PrintEngine {
public:
  /// Takes the printer's commands.
  using Output = std::function<void(std::string_view)>;

  /// Null when there is no engine, or it will not start.
  static std::unique_ptr<PrintEngine> start(const std::string& colourLibrary, DWORD printerId, Output output);
  ~PrintEngine();
  PrintEngine(const PrintEngine&) = delete;

  bool isPageOpen() const { return isPageOpen_; }
  /// Settings that the engine refuses are only logged.
  bool beginPage(const EnginePage& page, const std::string& serialNumber);
  /// A line of RGB pixels. 0, or what the engine has against it; kCannotPrintSo is for a person to know.
  int sendLine(int number, std::span<const unsigned char> pixels);
  static constexpr int kCannotPrintSo = 47;
  /// False when the engine could not finish it. The drops stay as they are when it does not count them.
  bool endPage(bool isCancelled, DropCounts& drops);
  bool end(bool isCancelled);

private:
  PrintEngine(std::shared_ptr<const EngineLibrary> library, EngineLibrary::Handle* engine, Output output)
      : library_(std::move(library)), engine_(engine), output_(std::move(output)) {}

  static void take(void* engine, const unsigned char* bytes, int count);
  template <class... Values>
  int call(const char* name, Values... values) {
    return library_->call(name, engine_, values...);
  }

  const std::shared_ptr<const EngineLibrary> library_;
  EngineLibrary::Handle* const engine_;
  const Output output_;
  bool isStarted_ = false, isPageOpen_ = false;
};

}  // namespace kiv
