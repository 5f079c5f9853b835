#pragma once
#include "framework/base/Data.h"

namespace kiv {

/// A command for a device: its bytes are the command as it goes on the wire.
class CommandData : public Data {
public:
  using Data::Data;
  explicit CommandData(const Data& data) : Data(data) {}

  /// Whether both have the same unread bytes.
  virtual bool equals(const Data& other) const { return size() == other.size() && beginsWith(other); }
  virtual bool notEquals(const Data& other) const { return !equals(other); }
  /// Whether the received data answers this command.
  virtual bool isReply(const Data&) const { return false; }
  /// Whether the sender must wait for an answer.
  virtual bool expectsReply() const { return false; }
};

}  // namespace kiv
