/*
 * Translates between a language's folder name, the name people read and the numbers that
 * installers take. All lookups run over one table, built from languages.def; texts are compared
 * without regard to case, and the first matching row wins. A text that no row knows gives a
 * fallback instead of an error, so any folder name may be passed in. The number found can also be
 * written to the registry, where a refusal is swallowed.
 */
#include "ui/status/wizard/Languages.h"

#include "ui/status/centre/StatusLibrary.h"
#include "ui/util/registry/CRegistry.h"

namespace kiv {
namespace {

struct Language {
  UINT folder, name;
  const char *number, *transform, *ocrLanguage;
};
// FOLDER rows get 0 as their name. They can still be found by folder, but are skipped wherever a
// name for people is needed.
constexpr Language kLanguages[] = {
#define LANGUAGE(folder, folderName, name, text, ...) {folder, name, __VA_ARGS__},
#define FOLDER(folder, folderName, ...) {folder, 0, __VA_ARGS__},
#include "ui/status/resources/languages.def"
};

constexpr UINT kBrazilian = 10004, kPortuguese = 10048;

// The member pointer chooses the column, so one loop serves all three kinds of number.
CString find(const CString& folder, const char* Language::*value, const char* otherwise) {
  for (const Language& language : kLanguages)
    if (isSame(folder, language.folder)) return language.*value;
  return otherwise;
}

bool isChinese(const Language& language) {
  return language.folder == IDS_TRADITIONAL_CHINESE || language.folder == IDS_SIMPLIFIED_CHINESE;
}

/// 0 for what has none.
UINT nameOf(const Language& language, bool ocrFlag) {
  if (!ocrFlag) return language.name;
  // With ocrFlag, folder 10004 is shown under name 10048; DisplayNameToFolder has to turn exactly
  // this back.
  return isChinese(language) ? 0 : language.folder == kBrazilian ? kPortuguese : language.name;
}

}  // namespace

bool isSame(const CString& folder, UINT language) {
  return folder.CompareNoCase(getText(language)) == 0;
}

CString GetLangID(const CString& folder) {
  return find(folder, &Language::number, "");
}
CString GetTransformLangID(const CString& folder) {
  return find(folder, &Language::transform, "1033");
}
CString GetOcrUiLanguage(const CString& folder) {
  return find(folder, &Language::ocrLanguage, "0");
}

std::vector<CString> getLanguageNames(const CString& folder, bool ocrFlag) {
  std::vector<CString> names;
  for (const Language& language : kLanguages)
    if (const UINT name = nameOf(language, ocrFlag); name && isSame(folder, language.folder))
      names.push_back(getText(name));
  return names;
}

CString DisplayNameToFolder(const CString& name, bool ocrFlag) {
  for (const Language& language : kLanguages) {
    // The test for 0 comes first, so that no text is fetched for a row without a name.
    if (!language.name || !isSame(name, language.name)) continue;
    if (ocrFlag && isChinese(language))
      return isOption("IDO_USE_BUNDLED_APP2_DIRECTORY_FOR_CHINESE") ? getText(IDS_CHINESE) : name;
    // With ocrFlag, name 10048 leads to folder 10004, whatever folder its own row has.
    return getText(ocrFlag && language.name == kPortuguese ? kBrazilian : language.folder);
  }
  return name;
}

void WriteLangIDToRegistry(const CString& folder, const CString& valueName) {
  CSpy& spy = shared().spy;
  for (const char* text : {"WriteLangIDToRegistry", folder.GetString(), valueName.GetString()})
    spy.OutputData(text);
  const CString number = GetLangID(folder);
  // Leaves before the key is created, so an unknown folder changes nothing in the registry.
  if (number.IsEmpty()) return;
  const CString key = getOption("IDO_OEM_INKJET_IDENT") + "\\" + getOption("IDO_PRODUCT_PREFIX") + "\\" +
                      getOption("IDO_REGISTRY_INSTALL_KEYNAME");
  spy.OutputData(key);
  try {
    CRegistry registry;
    DWORD disposition = 0;
    registry.Create(disposition, HKEY_LOCAL_MACHINE, key, 0, KEY_ALL_ACCESS, nullptr);
    // Without a zero at its end.
    registry.Write(valueName, reinterpret_cast<const BYTE*>(number.GetString()),
                   static_cast<DWORD>(number.GetLength()), REG_SZ);
  } catch (CRegistryException* refusal) {  // nobody depends on it
    refusal->Delete();
  }
}

}  // namespace kiv
