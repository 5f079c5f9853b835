#pragma once
#include "platform/devices/allinone/Options.h"
#include "platform/devices/allinone/UsbLine.h"
#include "platform/devices/functions/Functions.h"

namespace platform {

/// The device: its plug, its functions, and what people do to it.
class AllInOne {
public:
  /// Plugs it in. Throws when that does not work.
  explicit AllInOne(const Options& options);

  /// Does what a line says: "unplug". Throws std::invalid_argument when it says nothing that can be done.
  void obey(const std::string& line);
  static std::string help();

  bool hasFailures() { return functions_.diary().hasFailures(); }

private:
  struct Commands;

  void plug();
  void unplug();
  void move(const std::string& where, const std::string& place);
  void restart();
  void press(const std::string& button);
  void change(const std::function<void(Supplies&)>& step) { functions_.printer().change(step); }
  void send(const std::string& function, const std::string& bytes);

  Options options_;
  UsbDevice usb_;
  UsbLine line_{usb_};
  Functions functions_;
};

}  // namespace platform
