#pragma once
#include <string>

namespace kiv {

/// Which account a client of this host works for. Before NT nobody can say: then it is an unknown one.
class ClientAccount {
public:
  /// Of whoever makes the call that this thread serves.
  static ClientAccount ofCaller();

  /// Whether its clients get the pictures that the other one scans. Administrators get all, and where one of both is
  /// unknown, everybody does.
  bool maySeeScansOf(const ClientAccount& owner) const {
    return isAdministrator_ || name_.empty() || owner.name_.empty() || name_ == owner.name_;
  }

private:
  std::u16string name_;  // "COMPUTER\user"
  bool isAdministrator_ = false;
};

}  // namespace kiv
