#pragma once
#include <afxwin.h>

#include <vector>

namespace kiv {

// Programs lie on the discs once for each language, in folders with names of their own: "hungaran". People read
// "Hungarian", and installers hear its number.

constexpr UINT IDS_OWN_LANGUAGE = 8003;  // the folder of this installation's language
constexpr UINT IDS_JAPANESE = 10007, IDS_KOREAN = 10056, IDS_TRADITIONAL_CHINESE = 10019,
               IDS_SIMPLIFIED_CHINESE = 10020;
/// Where text recognition has both kinds of Chinese.
constexpr UINT IDS_CHINESE = 10045;

bool isSame(const CString& folder, UINT language);

/// "1038"; empty for what has no number.
CString GetLangID(const CString& folder);
// For the installer of text recognition.
CString GetTransformLangID(const CString& folder);
CString GetOcrUiLanguage(const CString& folder);

/// What people read for a folder; nothing when it is no language. Text recognition has one kind of Portuguese, and its
/// Chinese is never offered.
std::vector<CString> getLanguageNames(const CString& folder, bool ocrFlag);
/// The way back. What is no name for people stays as it is.
CString DisplayNameToFolder(const CString& name, bool ocrFlag);

/// Notes for which language a program has been installed.
void WriteLangIDToRegistry(const CString& folder, const CString& valueName);

}  // namespace kiv
