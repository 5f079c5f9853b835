/*
 * Sorts an alert packet by its leading bytes and tells whether a status window wants it. classify
 * checks the size before it reads a byte and has a log text for each outcome, wanted or not;
 * statusWindowAlert traces that text and passes the message on.
 */
#include "bce/StatusWindowAlert.h"

#include "framework/log/Logger.h"

namespace kiv::bce {
namespace {

constexpr BYTE kExtended = 0x73;
constexpr BYTE kExtension = 0x03;
constexpr size_t kSmallestPrediction = 21;

constexpr struct {
  BYTE change;
  Message message;
  const char* text;
} kChanges[] = {{1, kJobOirAlertEx, " Alert message = WM_BCE_JOBOIRALERTEX"},
                {2, kWarningsEx, " Alert message = WM_BCE_WARNINGSEX"},
                {4, kConfigChangeEx, " Alert message = WM_BCE_CONFIGCHANGEEX"}};

/// Sets the message when there is one, and answers what to log.
const char* classify(const Data& alert, Message& message) {
  const BYTE* bytes = alert.data();
  if (alert.size() < 6) return " Size of alert is not valid.";
  if (bytes[0] != 0xA5) return " Alert does not begin with 0xA5";
  if (bytes[4] != 0xF0) return " Alert does not have a command byte of 0xF0";
  if (bytes[5] == kExtended) {
    for (const auto& known : kChanges) {
      // Byte 10 tells what has changed, so a packet needs 11 bytes to match. With a 2 there the
      // second entry gives kWarningsEx; a shorter packet falls through to the refusal below.
      if (alert.size() <= 10 || bytes[10] != known.change) continue;
      message = known.message;
      return known.text;
    }
    return " Alert is an extended alert but not one that the staus window cares about.";
  }
  if (bytes[5] == kExtension) {
    if (alert.size() < kSmallestPrediction || bytes[6] != 0x80 || bytes[7] != 1)
      return " Alert is an extension alert but not one that the staus window cares about.";
    message = kTonerPrediction;
    return " Alert message = WM_BCE_TONERPREDICTION";
  }
  return " Alert not one that the staus window cares about.";
}

}  // namespace

bool statusWindowAlert(const Data& alert, Message& message) {
  TraceScope trace(category::kLegacyClient, "statusWindowAlert");
  // Zero stands for no message, so no known message may be zero. The caller's variable is then
  // left as it was.
  Message found{};
  trace.log(classify(alert, found));
  bool isWanted = found != Message{};
  if (isWanted) message = found;
  trace.setResult(boolToText(isWanted));
  return isWanted;
}

}  // namespace kiv::bce
