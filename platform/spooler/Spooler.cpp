#include "platform/spooler/Spooler.h"

#include "platform/laws/Root.h"

namespace platform {

// Documents are for an administrator's spooler only, not for whoever has taken its name.
SpoolerCall::SpoolerCall() : conversation_(Conversation::with(kSpooler)) {
  if (conversation_.isOpen() && !isAdministrator(conversation_.user())) conversation_ = Conversation();
}

DWORD SpoolerCall::say(const Message& message) {
  conversation_.send(message.bytes());
  return receive();
}

DWORD SpoolerCall::receive() {
  answer_ = conversation_.receive().value_or("");
  bool isWhole = answer_.size() >= sizeof(DWORD);
  if (!isWhole) answer_.assign(sizeof(DWORD), '\0');
  return code_ = isWhole ? MessageReader(answer_).number() : RPC_S_CALL_FAILED;
}

void JobRecord::addTo(Message& message) const {
  message.add(number).add(static_cast<uint32_t>(state)).add(uint32_t{isHeld}).add(trouble);
  for (auto& text : {printer, document, user, machine}) message.add(std::string_view(text));
  message.add(size).add(sent).add(
      std::string_view(reinterpret_cast<const char*>(&submitted), sizeof submitted));
}

JobRecord JobRecord::read(MessageReader& message) {
  JobRecord job;
  job.number = message.longNumber();
  job.state = static_cast<JobState>(message.number());
  job.isHeld = message.number();
  job.trouble = message.number();
  for (auto* text : {&job.printer, &job.document, &job.user, &job.machine}) *text = message.text();
  job.size = message.longNumber();
  job.sent = message.longNumber();
  message.bytes().copy(reinterpret_cast<char*>(&job.submitted), sizeof job.submitted);
  return job;
}

}  // namespace platform
