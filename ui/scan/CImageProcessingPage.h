#pragma once
#include <vector>

#include "ui/scan/ScanPage.h"

namespace kiv {

/// What to do with a picture, step by step. People put the steps together in a list; their values stay in the fields,
/// from which they are taken when the picture is processed.
class CImageProcessingPage : public ScanPage {
private:
  struct Operation;
  struct Task;
  static const Operation kOperations[];
  static const Task kTasks[];

  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  void OnOperationChange();
  void OnAdd();
  void OnMoveUp() { move(-1); }
  void OnMoveDown() { move(1); }
  void OnProcessImage();
  void OnLoadImage();
  void OnBrowseProfile(UINT button);

  void show(const Operation& operation, bool isShown);
  void preset(const Operation& operation);
  /// Its lines for the list; none when a value is out of range, which the person is told.
  std::vector<CString> describe(const Operation& operation);
  std::vector<CString> describeDescreen();
  /// Whether it is what it may be. When not, its field has the focus.
  bool expectNumber(int field, double least, double most, LPCSTR name);
  void move(int by);
  void perform(const Task& task);

  CListBox list_;

  DECLARE_MESSAGE_MAP()
};

}  // namespace kiv
