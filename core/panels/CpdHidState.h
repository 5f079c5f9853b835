#pragma once

namespace kiv {

class CpdHid;

/// What a Cpd button panel does with an operation depends on its state:
///
///                first open
///     +--------+ ----------> +------+
///     | Closed |             | Open |
///     +--------+ <---------- +------+
///                last close
///
/// Clients can register for reports only while the panel is open. The registrations themselves are kept
/// elsewhere: see HidReportManager.
///
/// All operations run under the panel's state lock.
class CpdHidState {
public:
  static const CpdHidState& closed();

  virtual ~CpdHidState() = default;
  virtual void doEnterState(CpdHid& hid) const = 0;
  virtual int doOpen(CpdHid& hid) const;
  virtual int doClose(CpdHid& hid) const;
  virtual int doRegisterForReports(CpdHid& hid) const;
  virtual int doUnregisterForReports(CpdHid& hid) const;
};

}  // namespace kiv
