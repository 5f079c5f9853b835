/*
 * Looks up a setting by name, as a text or a number. GetSetting and CompareSetting both go through
 * getText or getNumber to lookUp, which adapts the name to the system and tries three sources in
 * order: the seller's file for cartridges, an override from the computer's configuration library,
 * and the product's settings library. If none knows the name, the result is "ERROR" or 0. Tokens
 * in a text are replaced last, whatever its source.
 */
#include "ui/util/options/QnlProduct.h"

#include <charconv>
#include <cstring>
#include <optional>

#include "framework/libraries/findData.h"
#include "setup/Product.h"
#include "ui/util/options/SystemConfigDLL.h"
#include "ui/util/registry/CRegistry.h"

namespace kiv {
namespace {

/// What an option of that name stands for on this system.
std::string translate(std::string_view name) {
  const bool is9x = CRegistry::GetOSPlatform() == CRegistry::kWin9xFamily;
  if (name == "IDO_DEBUGMSG") return PRODUCT_VERSION[0] == '0' ? "IDO_FEATURE_ON" : "IDO_FEATURE_OFF";
  if (name == "IDO_TSA_TECHNICALCONTACT_HELPFILE")
    return is9x ? "IDO_TSA_TECHNICALCONTACT_HELPFILE9X" : "IDO_TSA_TECHNICALCONTACT_HELPFILENT";
  if (name == "IDO_TSA_EXECUTABLENAME_PATH")
    return is9x                                       ? "IDO_TSA_EXECUTABLENAME_9X_PATH"
           : CRegistry::GetOSVer() == CRegistry::kNt4 ? "IDO_TSA_EXECUTABLENAME_NT_PATH"
                                                      : "IDO_TSA_EXECUTABLENAME_WIN2000_PATH";
  return std::string(name);
}

// Shorter data count as filled up with zeros, and a text ends with its data.

void assign(DWORD& value, std::string_view data) {
  // Clearing first fills up short data: the single byte 5 gives 5. Bytes after the fourth are left
  // out.
  value = 0;
  memcpy(&value, data.data(), std::min(data.size(), sizeof value));
}
void assign(CString& value, std::string_view data) {
  // Without a zero in the data find answers npos, the largest number, so the minimum is the data's
  // own length.
  value = CString(data.data(), static_cast<int>(std::min(data.size(), data.find('\0'))));
}

bool isFailure(DWORD answer) {
  return answer == SystemConfigDLL::kFailure;
}
bool isFailure(const CString& answer) {
  return answer == SystemConfigDLL::kFailureText;
}

}  // namespace

/// One look-up, beginning where the library was found.
class QnlProduct::Search {
public:
  // The library is found once and serves every step of this look-up. If it is missing, that is
  // only noted when the spy is on.
  Search(QnlProduct& product) : library_(product.library_.find()), spy_(product.spy_) {
    if (library_ || !spy_.isOn()) return;
    spy_.OutputData("ERROR:");
    spy_.OutputData(getOwnFolder() + SettingsLibrary::kName);
  }

  /// By the computer's configuration library, if that has to say something about it.
  template <class Value>
  std::optional<Value> findOverride(const std::string& name) const {
    // The data under this name are not the value itself but the number of the item to ask the
    // configuration library for.
    const std::string overriding = name + "_OVERRIDE";
    auto data = findData(library_, overriding.c_str());
    if (!data) return {};
    DWORD item;
    // The bytes are taken as they are: the text "1" is the byte 0x31 and a zero, and so asks for
    // item 49.
    assign(item, *data);
    spy_.trace("Override---->%s---->%d", overriding.c_str(), static_cast<int>(item));
    auto fileName = findData(library_, "IDO_CONFIG_DLL");
    if (!fileName) {
      spy_.trace("!Warning! %s => Setting not found", "IDO_CONFIG_DLL");
      return {};
    }
    CString file;
    assign(file, *fileName);
    Value value;
    Value answer = SystemConfigDLL(file).GetItemData(item, value);
    if (!isFailure(answer)) return answer;
    spy_.trace("GetItemData returned %s", SystemConfigDLL::kFailureText);
    return {};
  }

  template <class Value>
  Value find(const std::string& name, Value otherwise) const {
    // Data that are there but empty still replace the default, by 0 or an empty text.
    if (auto data = findData(library_, name.c_str())) assign(otherwise, *data);
    return otherwise;
  }

  /// Only overrides count, and only the first token of each kind.
  void replaceToken(CString& text, const char* token, const char* option) const {
    int place = text.Find(token);
    if (place < 0) return;
    // With X1 as the override, "Buy ~MODEL~ ink" becomes "Buy X1 ink"; without an override the
    // token stays in the text.
    if (auto value = findOverride<CString>(option))
      text = text.Left(place) + *value + text.Mid(place + static_cast<int>(strlen(token)));
  }

private:
  const HMODULE library_;
  CSpy& spy_;
};

/// The cartridges of a computer that was sold with the printer, as the seller's file says: a hexadecimal number.
template <class Value>
std::optional<Value> QnlProduct::findPreloaded(const std::string& name) {
  const bool isColour = name == "IDO_DEFAULT_COLORCART";
  // Must come before the calls of getText below. They lead back here through lookUp, and their
  // names have to end at this line, or the calls would never stop.
  if (!isColour && name != "IDO_DEFAULT_BLACKCART") return {};
  char folder[MAX_PATH];
  GetSystemDirectoryA(folder, sizeof folder);
  char text[256];
  // The folder is put in front because Windows looks for a bare file name in its own folder
  // instead of the system folder.
  GetPrivateProfileStringA(
      getText("IDO_PLC_SECTION_NAME"),
      getText(isColour ? "IDO_PRELOAD_KEY_DEFINEINSTALLEDCART1" : "IDO_PRELOAD_KEY_DEFINEINSTALLEDCART2"), "",
      text, sizeof text, folder + ("\\" + getText("IDO_PLC_FILENAME")));
  const char* end = text + strlen(text);
  DWORD number = 0;
  auto [parsed, failure] = std::from_chars(text, end, number, 16);
  // The number must use up the whole text: "1A" gives 26, while "1AG" and "0x1A" stop early and
  // count as nothing. So do 0, a number too large for a DWORD and the text of IDO_DEFAULTSTRING.
  if (failure != std::errc() || parsed != end || number == 0 || getText("IDO_DEFAULTSTRING") == text)
    return {};
  if constexpr (std::is_same_v<Value, DWORD>)
    return number;
  else
    return text;
}

template <class Value>
Value QnlProduct::lookUp(const char* name, Value value) {
  const Search search(*this);
  const std::string current = translate(name);
  std::optional<Value> preloaded = findPreloaded<Value>(current), overriding;
  // A preloaded cartridge wins, and then the configuration library is not even asked.
  if (!preloaded) overriding = search.findOverride<Value>(current);
  value = preloaded ? *preloaded : overriding ? *overriding : search.find(current, value);
  const char* source = overriding ? "CFG DLL" : "WVTR DLL";
  if constexpr (std::is_same_v<Value, CString>) {
    // These ask for overrides directly and not through lookUp, so replacing a token cannot start
    // another replacement.
    search.replaceToken(value, "~MODEL~", "IDO_MODEL");
    search.replaceToken(value, "~MFG~", "IDO_MFG");
    spy_.trace("%s---->%s---->%s", source, name, value.GetString());
  } else {
    spy_.trace("%s---->%s---->%u", source, name, value);
  }
  return value;
}

CString QnlProduct::GetSetting(const char* name, CString& value) {
  // The caller's variable is overwritten in any case, with "ERROR" if the setting is unknown; what
  // it held before is no default.
  return value = getText(name);
}
DWORD QnlProduct::GetSetting(const char* name, DWORD& value) {
  return value = getNumber(name);
}

BOOL QnlProduct::CompareSetting(const char* name, const CString& expected) {
  return getText(name) == expected;
}
BOOL QnlProduct::CompareSetting(const char* name, DWORD expected) {
  return getNumber(name) == expected;
}

CString QnlProduct::getText(const char* name) {
  return lookUp<CString>(name, "ERROR");
}
DWORD QnlProduct::getNumber(const char* name) {
  return lookUp<DWORD>(name, 0);
}

}  // namespace kiv
