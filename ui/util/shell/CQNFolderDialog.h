#pragma once
#include <afxdlgs.h>
#include <shlobj.h>

namespace kiv {

/// Asks for a folder. A deriving class hears of each choice and may then answer by the three calls below.
class CQNFolderDialog : public CCommonDialog {
public:
  /// What DoModal answers: a folder of a drive, something else such as My Computer, or nothing.
  enum Result { kChosen = 1, kNoFolder = 2, kCancelled = -1 };

  explicit CQNFolderDialog(const char* title = nullptr, const char* selected = nullptr,
                           CWnd* parent = nullptr, UINT flags = BIF_RETURNONLYFSDIRS);

  INT_PTR DoModal() override;

  /// Where it begins; up to 259 characters.
  BOOL SetSelectedFolder(const char* path);
  const char* GetSelectedFolder() const { return selected_; }

  const char* GetFolderPath() const { return path_; }
  const char* GetFolderDisplayName() const { return name_; }
  int GetFolderImageIndex() const { return question_.iImage; }
  const BROWSEINFOA& GetBI() const { return question_; }

protected:
  // While the browser is open. The object has its window only in these.

  /// Goes to the selected folder.
  virtual void OnInitialized();
  virtual void OnSelChanged(LPCITEMIDLIST) {}
  virtual int OnValidateFailed(const char*) { return TRUE; }

  void EnableOK(BOOL isEnabled) { SendMessage(BFFM_ENABLEOK, static_cast<WPARAM>(isEnabled)); }
  void SetSelection(LPCITEMIDLIST place) {
    SendMessage(BFFM_SETSELECTIONA, FALSE, reinterpret_cast<LPARAM>(place));
  }
  void SetSelection(const char* path) {
    SendMessage(BFFM_SETSELECTIONA, TRUE, reinterpret_cast<LPARAM>(path));
  }
  void SetStatusText(const char* text) {
    SendMessage(BFFM_SETSTATUSTEXTA, 0, reinterpret_cast<LPARAM>(text));
  }

private:
  static int CALLBACK BrowseCallbackProc(HWND window, UINT message, LPARAM parameter, LPARAM dialog);

  BROWSEINFOA question_{};
  char path_[MAX_PATH] = "", selected_[MAX_PATH] = "", name_[MAX_PATH] = "";
};

}  // namespace kiv
