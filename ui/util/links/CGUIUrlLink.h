#pragma once
#include "ui/util/links/CGUILink.h"
#include "ui/util/links/WebAddress.h"

namespace kiv {

/// A link into the web: blue and underlined. Its owner follows it by naming the kind of page, with what he knows of the
/// printer:
///
///   link_.FollowLink(product_.getText("IDO_SUPPORT_SUBURL"), serialNumber, TRUE);
///
/// WebAddress.h tells where that leads. With a serial number the visit is counted.
class CGUIUrlLink : public CGUILink {
  DECLARE_DYNAMIC(CGUIUrlLink)
public:
  CGUIUrlLink();

  // Through the shell, or else with the program for web pages. What is known of the printer stays known for the next
  // time; of a serial number 31 characters. A link that leads nowhere does nothing, one of no kind leads where the last
  // one did.

  void FollowLink(const CString& link, BOOL useShell);
  void FollowLink(const CString& link, const char* serialNumber, BOOL useShell);
  void FollowLink(const CString& link, const INKINFO* ink, BOOL useShell);
  void FollowLink(const CString& link, const INKINFO* ink, const char* serialNumber, BOOL useShell);

  /// Through the shell, and where that fails like the next one. Above 32 when something has started.
  HINSTANCE GotoURL(const CString& address, int show);
  /// With the program for web pages. Null when it has not started.
  HINSTANCE GotoURLManually(const CString& address, int show);

  /// Logs why the shell has not opened a link; a product for testing says it, too.
  void ReportError(int code);

private:
  bool open(const CString& link, BOOL useShell);
  void WebContactHistory(const CString& link);

  QnlProduct product_;
  CSpy spy_;
  const INKINFO* ink_ = nullptr;
  CString serialNumber_;
  WebAddress::Target target_;
};

}  // namespace kiv
