#pragma once
#include "ui/util/links/LinkButton.h"

namespace kiv {

/// The older family of links, which paint themselves. New windows have CGUILink.
class CLink : public LinkButton<COwnButton> {
  DECLARE_DYNAMIC(CLink)
public:
  void SetTextStart(int x) { textStart_ = CPoint(x, 0); }

  void DrawButton(CDC* dc, const CRect& area, UINT state);
  void DrawItem(DRAWITEMSTRUCT* item) override;
  /// Does nothing: the owner acts on the click.
  void FollowLink(UINT) {}

protected:
  DECLARE_MESSAGE_MAP()
};

/// Leads to the home page of the printer's maker.
class CUrlLink : public CLink {
  DECLARE_DYNAMIC(CUrlLink)
public:
  CUrlLink();
  void FollowLink(UINT) { GotoURL("http://www.vorn.example/", SW_SHOW); }
  /// Through the shell, or else with the program for web pages. Answers what the shell said: above 32 it has opened it.
  static HINSTANCE GotoURL(const CString& address, int show);
  /// Says why the shell has not opened a link.
  static void ReportError(int code);
};

/// Opens a topic of the application's help.
class CHelpLink : public CLink {
  DECLARE_DYNAMIC(CHelpLink)
public:
  void FollowLink(UINT topic) { showHelp(topic); }
};

/// Moves a wizard, which does it itself.
class CWizardLink : public CLink {
  DECLARE_DYNAMIC(CWizardLink)
};

}  // namespace kiv
