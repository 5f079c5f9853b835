#pragma once
#include "ui/status/centre/CentreSettings.h"

namespace kiv {

/// Copies files that come with the printer to their places: from the installation disc, from where an installer has
/// left them, or from where a maker of computers has put them, which his preload file tells. What is there already
/// stays, and what is found nowhere is left out.
class PubFiles {
public:
  /// The disc's root, such as "D:\", is empty without a disc. The language is the name of its folder there.
  PubFiles(CentreSettings& settings, CString disc, CString language)
      : settings_(settings), disc_(std::move(disc)), language_(std::move(language)) {}

  /// To the status program's folder. The preload file counts when there is a key, and then comes first.
  void CopyPubFiles(const CString& name, bool hasLanguageFolder, const CString& preloadKey = "");
  void CopyZunoXmlFile();
  void CopyOwnUserGuide();
  /// For all users, when the guide is there.
  void CreateUserGuideShortcut();

private:
  CString getInstallRoot();
  CString getPreloaded(const char* section, const CString& key);

  CentreSettings& settings_;
  const CString disc_, language_;
};

}  // namespace kiv
