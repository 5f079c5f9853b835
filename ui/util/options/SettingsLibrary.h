#pragma once
#include <afxwin.h>

#include <atomic>

namespace kiv {

/// The folder of the module that this code was compiled into, ending in "\": the product's files lie there.
CString getOwnFolder();

/// vrkawvtr.dll, which comes with the product: it has the options (QnlProduct), the language and the font of all
/// windows. One that the process has already is taken, else that in getOwnFolder(). Each object holds it for itself, so
/// it stays as long as somebody uses it. Several threads may use one object.
class SettingsLibrary {
public:
  static constexpr char kName[] = "vrkawvtr.dll";

  SettingsLibrary() = default;
  ~SettingsLibrary();
  SettingsLibrary(const SettingsLibrary&) = delete;
  SettingsLibrary& operator=(const SettingsLibrary&) = delete;

  /// Looked for until it is found. Null when there is none: then resources are looked for in the program itself.
  HMODULE find();
  /// The same, and a message box says where it is missing.
  HMODULE findOrTell();
  /// Of its string table; empty when there is none.
  CString getString(UINT id);

private:
  std::atomic<HMODULE> module_ = nullptr;
};

}  // namespace kiv
