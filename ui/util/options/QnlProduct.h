#pragma once
#include <optional>

#include "ui/util/options/SettingsLibrary.h"
#include "ui/util/registry/CSpy.h"

namespace kiv {

/// What this product can do and what it is called: options by name, such as "IDO_MODEL". options.def has them all.
///
///   QnlProduct product;
///   if (product.CompareSetting("IDO_SUPPORT_E2E", 1)) ...
///
/// A look-up never fails: a missing option is the text "ERROR" and the number 0, which reads as a switch that is off.
/// The computer's own configuration library can override single options (SystemConfigDLL). Nothing is remembered from
/// one look-up to the next, so windows may keep an object for long; several threads may use it.
class QnlProduct : public CObject {
public:
  CString GetSetting(const char* name, CString& value);
  DWORD GetSetting(const char* name, DWORD& value);
  BOOL CompareSetting(const char* name, const CString& expected);
  BOOL CompareSetting(const char* name, DWORD expected);

  // The same for one expression.

  CString getText(const char* name);
  DWORD getNumber(const char* name);

private:
  class Search;
  template <class Value>
  Value lookUp(const char* name, Value missing);
  template <class Value>
  std::optional<Value> findPreloaded(const std::string& name);

  SettingsLibrary library_;
  CSpy spy_;
};

}  // namespace kiv
