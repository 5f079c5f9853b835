#pragma once
#include <afxcmn.h>
#include <afxwin.h>

#include <map>
#include <string>

namespace kiv {

/// Asks where print servers shall be looked for.
class DiscoverDevices : public CDialog {
  DECLARE_DYNAMIC(DiscoverDevices)
public:
  static constexpr UINT kTemplate = 1131;
  /// Hosts by their addresses or names, with no mask; and subnets with theirs.
  using Targets = std::map<std::string, std::string>;

  explicit DiscoverDevices(CWnd* parent) : CDialog(kTemplate, parent) {}

  const Targets& GetDiscoverItems() const { return targets_; }

private:
  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  void OnBnClickedRadioHostnameIp();
  void OnBnClickedRadioSubnet();
  void OnBnClickedButtonAdd();
  void OnBnClickedButtonRemove();
  void OnBnClickedButtonHelp();
  void OnListClicked(NMHDR*, LRESULT*) { enableButtons(); }
  void OnListKeyDown(NMHDR*, LRESULT*);
  LRESULT OnListKeyPressed(WPARAM, LPARAM);

  bool isOneHost() const { return oneHost_.GetCheck() == BST_CHECKED; }
  bool isSubnetValid() const;
  /// Says what is wrong, and waits for something else.
  void refuse(UINT message);
  void enableButtons();
  void fitColumns();

  CButton oneHost_, add_, remove_, ok_;
  CEdit hostField_;
  CIPAddressCtrl subnetField_, maskField_;
  CListCtrl list_;
  CString host_;
  DWORD subnet_ = 0, mask_ = 0xFFFFFF00;
  Targets targets_;

  DECLARE_MESSAGE_MAP()
};

}  // namespace kiv
