/*
 * Carries one call at a time over a line of the link: GetBuffer takes the line, SendReceive
 * exchanges request and answer on it, and FreeBuffer returns it. Between these steps the message's
 * reserved1 owns the line.
 */
#include "platform/com/Channel.h"

#include "platform/com/Apartment.h"
#include "platform/include/rpc.h"

namespace platform {
namespace {

// Emptying the field leaves the line with a single owner.
std::unique_ptr<Line> takeLine(RPCOLEMESSAGE* message) {
  return std::unique_ptr<Line>(static_cast<Line*>(std::exchange(message->reserved1, nullptr)));
}

}  // namespace

HRESULT Channel::GetBuffer(RPCOLEMESSAGE* message, REFIID) {
  if (!Apartment::isMultithreaded()) return CO_E_NOTINITIALIZED;
  auto line = link_->takeLine();
  if (!line) return HRESULT_FROM_WIN32(RPC_S_SERVER_UNAVAILABLE);
  message->Buffer = line->prepare(message->cbBuffer);
  if (!message->Buffer) return HRESULT_FROM_WIN32(RPC_X_BAD_STUB_DATA);
  message->reserved1 = line.release();
  return S_OK;
}

HRESULT Channel::SendReceive(RPCOLEMESSAGE* message, ULONG*) {
  // Held locally, a broken line is destroyed on return and does not get back to the link.
  auto line = takeLine(message);
  if (!line->send(message->iMethod, reference_)) return lose(RPC_S_SERVER_UNAVAILABLE);
  if (!line->receive()) return lose(RPC_S_CALL_FAILED);
  message->Buffer = line->bytes();
  message->cbBuffer = line->frame().size;
  auto code = static_cast<HRESULT>(line->frame().what);
  // A successful answer keeps its line until FreeBuffer. A failed one returns it here, so
  // FreeBuffer must not follow.
  if (SUCCEEDED(code))
    message->reserved1 = line.release();
  else
    link_->returnLine(std::move(line));
  return code;
}

HRESULT Channel::lose(DWORD codeOfDeath) const {
  if (!link_->hasGone()) return HRESULT_FROM_WIN32(RPC_S_SERVER_TOO_BUSY);
  link_->hangUp();
  return HRESULT_FROM_WIN32(codeOfDeath);
}

HRESULT Channel::FreeBuffer(RPCOLEMESSAGE* message) {
  link_->returnLine(takeLine(message));
  return S_OK;
}

HRESULT Channel::QueryInterface(REFIID, void** object) {
  *object = nullptr;
  return E_NOINTERFACE;
}

}  // namespace platform
