#pragma once
#include <memory>

#include "platform/programs/allinone/Printer.h"
#include "platform/programs/allinone/Scanner.h"

namespace platform {

/// The device: its plug, its functions, and what people do to it.
class AllInOne {
public:
  /// Plugs it in. Throws when that does not work.
  explicit AllInOne(const Options& options);

  /// Does what a line says: "unplug". Throws std::invalid_argument when it says nothing that can be done.
  void obey(const std::string& line);
  static std::string help();

  bool hasFailures() { return diary_.hasFailures(); }

private:
  struct Command;
  static const Command kCommands[];

  void plug();
  void unplug();
  void move(const std::string& where, const std::string& place);
  void restart();
  void lay(const std::string& file);
  void press(const std::string& button);
  void send(const std::string& function, const std::string& bytes);

  Options options_;
  Diary diary_;
  UsbDevice usb_;
  Wire wire_{usb_, diary_};
  Printer printer_{options_, wire_, diary_};
  const std::unique_ptr<Scanner> scanner_;
};

}  // namespace platform
