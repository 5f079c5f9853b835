#pragma once
#include <afxwin.h>

namespace kiv {

/// The name of a file and its parts: "C:", "\Temp\", "report" and ".txt". The file itself need not be there.
class CFileName {
public:
  explicit CFileName(const CString& name = "") { SetFileName(name); }
  virtual ~CFileName() = default;

  void SetFileName(const CString& name);

  CString GetFileName() const { return title_ + extension_; }
  CString GetFileTitle() const { return title_; }
  CString GetFileExtension() const { return extension_; }
  CString GetFilePath() const { return folder_; }
  CString GetDrive() const { return drive_ + "\\"; }
  CString GetRoot() const { return drive_ + folder_; }
  /// What kind of file people call it: "TXT File". Empty when it is not there.
  CString GetDescription() const;

  BOOL IsFolder() const;
  bool Exist() const;

  // Whether a part has only characters that names may have. Colons and backslashes pass.

  bool IsFilenameValid() const { return CheckValidity(title_); }
  bool IsFilepathValid() const { return CheckValidity(folder_); }
  bool IsFilextnValid() const { return CheckValidity(extension_); }

  /// Leaves the last part of a path. FALSE when there is no folder before it, or nothing behind the last one.
  static int RemoveDirectoryA(CString& name);
  /// Moves the name into the folder for temporary files, and answers the length of that one's path; 0 when there is
  /// none.
  static int ConvertToUserTempPath(CString& name);

private:
  static bool CheckValidity(const CString& part) { return part.FindOneOf("/*?\"<>|") < 0; }

  CString name_, drive_, folder_, title_, extension_;
};

}  // namespace kiv
