/*
 * Drives printer 8193 through its handle and writes down what its callbacks deliver. The
 * constructor adds the device and scripts the answer to kStart; after opening the printer, a test
 * uses the helpers and compares told() with the lines it expects. Packets and replies are texts of
 * hex bytes, converted by parseBytes and showBytes.
 */
#pragma once
#include "core/standin/CoreFixture.h"

namespace kiv {

/// Clients print on the printer 8193 of a family, and remember what they are told of it.
class PrinterFixture : public CoreFixture {
protected:
  explicit PrinterFixture(const std::string& type) {
    current = this;
    addDevice(type);
    sim_.answer(kStart, {"a5 00 06 50 05 00 00 00 07"});
  }

  static constexpr char kStart[] = "a5 00 06 50 05 00 00 00 00";
  static constexpr char kEnd[] = "a5 00 06 50 05 01 00 00 07";
  static std::string visited(const std::string& packet) { return "npaDataVisitor " + packet; }

  static void set(const char* name, DWORD value, const char* key = "Settings") {
    RegistryKey(std::string(kProduct) + key, true).setValue(name, value);
  }
  static DWORD get(const char* name) {
    DWORD value = 0xDEAD;
    RegistryKey(std::string(kProduct) + "Settings").getValue(name, value);
    return value;
  }

  static int start(LONG clientId, const std::string& title = "job") {
    return printer(8193)->startJob(clientId, PrintJobInfo(12, 0, "queue", u"", "host", title, "user", ""));
  }
  static int write(LONG clientId, const std::string& bytes) {
    Data data(parseBytes(bytes));
    // The size is noted before the write, which gets data by reference; a write that succeeds must
    // leave that size as the attribute.
    int size = static_cast<int>(data.size()), code = printer(8193)->write(clientId, data);
    EXPECT_TRUE(code != 0 || data.getAttribute() == size);
    return code;
  }
  static int end(LONG clientId) { return printer(8193)->endJob(clientId); }
  static int exchange(const std::string& packet, std::string& reply) {
    Data request(parseBytes(packet)), answer;
    int code = printer(8193)->exchangeNpa(7, request, answer);
    reply = showBytes(answer.data(), answer.size());
    return code;
  }
  static LONG state() {
    LONG code = 0;
    EXPECT_EQ(printer(8193)->getCurrentState(code), 0);
    return code;
  }

  static int listen(LONG clientId) {
    return printer(8193)->registerForNotifications({clientId, 1, 0, onNotification, nullptr});
  }
  static int registerForAlerts(LONG clientId, DWORD mask) {
    return printer(8193)->registerForAlerts({clientId, mask, onAlert});
  }
  /// What the clients were told since the last time.
  Lines told() {
    // Takes and empties the list in one change, so that no line added in between is lost.
    return told_.change([](Lines& told) { return std::exchange(told, {}); });
  }
  /// What clients do when they get a notification.
  std::function<void(DWORD id)> onNotified_ = [](DWORD) {};

private:
  static void add(const std::string& line) {
    current->told_.change([&](Lines& told) { told.push_back(line); });
  }
  static int onNotification(DWORD handle, DWORD category, DWORD id, const BYTE* data, DWORD size, LONG) {
    EXPECT_EQ(handle, 8193u);
    EXPECT_EQ(category, 1u);
    // Id 5 with the byte 06 becomes "5 06", and without data just "5". The line is added before
    // the hook runs, so told() inside the hook already finds it.
    add(std::to_string(id) + (size ? " " + showBytes(data, size) : ""));
    current->onNotified_(id);
    return 0;
  }
  static int onAlert(DWORD handle, const BYTE* alert, DWORD size, LONG clientId) {
    EXPECT_EQ(handle, 8193u);
    add(std::to_string(clientId) + ": " + showBytes(alert, size));
    return 0;
  }

  // The callbacks are static and get no fixture, so they find it here; the constructor sets it
  // before it adds the device.
  static inline PrinterFixture* current;
  Guarded<Lines> told_;
};

}  // namespace kiv
