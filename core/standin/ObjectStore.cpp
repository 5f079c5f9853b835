/*
 * Plays the object store by cutting the request id and method out of the request text with plain
 * searches. answer sends the reply first and then what follows from it, such as host mode events
 * or a scanned page; only a cancel sends the job's end before its reply. Everything goes out
 * through say, which does not wait for delivery.
 */
#include "core/standin/ObjectStore.h"

#include "framework/base/StringBuilder.h"

namespace kiv {
namespace {

// Answers the text between the two marks, or nothing without the first: in "<a>7<" the marks "<a>"
// and "<" give 7. Without the second mark, substr takes all the rest.
std::string between(const std::string& text, const std::string& before, const std::string& after) {
  size_t begin = text.find(before);
  if (begin == std::string::npos) return "";
  begin += before.size();
  return text.substr(begin, text.find(after, begin) - begin);
}

}  // namespace

ObjectStore::Request ObjectStore::answer(const StandInCall& call) {
  const std::string text(reinterpret_cast<const char*>(call.bytes), call.size);
  const std::string id = between(text, "requestID=\"", "\"");
  std::string what = between(text, "<arg name=\"method\">", "<");
  if (what.empty()) what = between(text, "<method name=\"", "\"");
  const bool isRefused = what == "removeObserver" && between(text, "\"objName\">", "<").empty();

  std::string result = "<IntegerElem>0</IntegerElem>";
  // Busy changes the result and, further down, also keeps the event back; silent keeps back only
  // the event.
  if (what == "enterHostUSBSendMode" && isBusy) result = "<IntegerElem>-1</IntegerElem>";
  if (what == "create") result = "<StringElem>job1</StringElem>";
  if (what == "cancel") sayEnd();
  const std::string kind = isRefused ? "exception" : "response";
  say("<?xml version=\"1.0\"?><" + kind + " requestID=\"" + id + "\">" + result + "</" + kind + ">");
  if (what == "enterHostUSBSendMode" && !isBusy && !isSilent) saySystemUpdate("Enter HostSend OK");
  if (what == "exitHostUSBSendMode" && !isBusy) saySystemUpdate("HostSend Exited");
  if (what == "start" && scans) {
    say("<Job.Start>");
    sayPage();
    sayEnd();
  }
  return {id, what, text};
}

void ObjectStore::say(const std::string& block) {
  // sayAndGoOn reads its block as hex digits, so the raw text has to be turned into them first.
  sim_.sayAndGoOn(handle_, toHexString(block.data(), static_cast<int>(block.size())));
}

void ObjectStore::sayPage() {
  // Each literal ends at its first zero byte on becoming a string, so scan data written here can
  // contain none.
  for (const char* block : {"<Page.Start>", "<Scan.Data>\x11\x22\x33\x44", "<Page.End>"}) say(block);
}

void ObjectStore::sayEnd() {
  say("<Job.End>");
  sayState("Complete");
}

void ObjectStore::saySystemUpdate(const std::string& detail) {
  sayEvent("Observer_System", "system", "systemUpdate", detail);
}

void ObjectStore::sayState(const std::string& state) {
  sayEvent(std::to_string(handle_) + "_Observer", "job1", "stateChanged",
           "<MapElem><child name=\"state\"><StringElem>" + state +
               "</StringElem></child><child name=\"job type\"><StringElem>ScanJob</StringElem></child>"
               "</MapElem>");
}

void ObjectStore::sayEvent(const std::string& observer, const std::string& object, const std::string& event,
                           const std::string& data) {
  say("<?xml version=\"1.0\"?><method name=\"event\"><arg name=\"observer\">" + observer +
      "</arg><arg name=\"objName\">" + object + "</arg><arg name=\"event\">" + event +
      "</arg><arg name=\"data\">" + data + "</arg></method>");
}

}  // namespace kiv
