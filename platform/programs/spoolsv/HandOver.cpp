#include "platform/programs/spoolsv/HandOver.h"

#include <algorithm>
#include <random>

#include "platform/programs/spoolsv/LocalPort.h"
#include "platform/spooler/PrintKey.h"

namespace platform {
namespace {

/// Job numbers would not do: computers share names, and begin at 1 again when they are set up anew.
std::string newTicket() {
  std::random_device random;
  return Message(uint32_t{random()}, uint32_t{random()}, uint32_t{random()}, uint32_t{random()}).bytes();
}

}  // namespace

DWORD HandOver::run() {
  JobList::Receipt receipt = jobs_.receiptOf(job_.number);
  if (!receipt && !isAddedPort(port_)) return ERROR_UNKNOWN_PORT;
  if (!receipt) receipt = {port_, newTicket()};
  SharePort port(receipt.port);
  SpoolerCall call = SpoolerCall::to(port.computer);
  if (call.code()) return call.code();
  DWORD code = call.say(Message(static_cast<uint32_t>(SpoolerRequest::kHandOver), port.share, receipt.ticket,
                                job_.document, job_.machine, job_.datatype));
  if (code == ERROR_ALREADY_EXISTS) return follow(call);
  if (code == RPC_S_CALL_FAILED) return code;
  // Whatever else it says, the document is not there: from now on it is for the port that its printer has now.
  if (jobs_.receiptOf(job_.number)) {
    jobs_.takeBack(job_.number);
    return stop();
  }
  return code ? code : send(call, receipt);
}

DWORD HandOver::send(SpoolerCall& call, const JobList::Receipt& receipt) {
  Descriptor data = jobs_.open(job_.number);
  std::string piece(65536, '\0');
  for (uint64_t at = 0; at < job_.size;) {
    if (!jobs_.mayGoOn(job_.number)) return stop();
    ssize_t size =
        pread(data, piece.data(), std::min<uint64_t>(piece.size(), job_.size - at), static_cast<off_t>(at));
    if (size <= 0) return ERROR_READ_FAULT;
    if (!call.send({piece.data(), static_cast<size_t>(size)})) return RPC_S_CALL_FAILED;
    at += static_cast<uint64_t>(size);
  }
  if (DWORD code = jobs_.entrust(job_.number, receipt)) return code == ERROR_CANCELLED ? stop() : code;
  call.send({});
  DWORD code = call.receive();
  if (code && code != RPC_S_CALL_FAILED) jobs_.takeBack(job_.number);
  return code ? code : follow(call);
}

DWORD HandOver::follow(SpoolerCall& call) {
  auto wish = [](Wish wish) { return Message(static_cast<uint32_t>(wish)); };
  for (;;) {
    if (DWORD code = call.say(wish(jobs_.mayGoOn(job_.number) ? Wish::kTell : Wish::kCancel))) return code;
    MessageReader answer = call.answer();
    JobRecord there = answer.read<OldJobRecord>();
    bool isLast = answer.number();
    if (!answer.isWhole()) return RPC_S_CALL_FAILED;
    jobs_.progress(job_.number, std::min(there.sent, job_.size), there.trouble);
    if (!isLast) continue;
    if (jobs_.conclude(job_.number, there.state, there.trouble)) call.send(wish(Wish::kForget).bytes());
    return ERROR_SUCCESS;
  }
}

DWORD HandOver::stop() {
  jobs_.endTurn(job_.number, false);
  return ERROR_SUCCESS;
}

}  // namespace platform
