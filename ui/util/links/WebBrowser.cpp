#include "ui/util/links/WebBrowser.h"

#include <shellapi.h>

#include <string>

#include "framework/base/Exception.h"
#include "framework/settings/RegistryKey.h"

namespace kiv {
namespace {

/// The unnamed value of a class's key; empty when there is none.
std::string GetRegKey(const std::string& path) try {
  std::string text;
  RegistryKey(path, false, HKEY_CLASSES_ROOT).getValue("", text);
  return text;
} catch (const Exception&) {
  return "";
}

/// As one argument, whatever is in it.
CString quote(CString address) {
  if (address.FindOneOf(" \t\"") < 0) return address;
  address.Replace("\"", "%22");
  return '"' + address + '"';
}

}  // namespace

CString getBrowserCommand(const CString& address) {
  const std::string kind = GetRegKey(".htm");
  std::string command = kind.empty() ? "" : GetRegKey(kind + "\\shell\\open\\command");
  if (command.empty()) return "";
  for (const char* place : {"\"%1\"", "%1"})
    if (const size_t at = command.find(place); at != std::string::npos) command.erase(at);
  return command.c_str() + (' ' + quote(address));
}

CString describeLinkFailure(int code) {
  CString text = "Can't open link:\n\n";
  switch (code) {
    case 0:
      return text + "The operating system is out\nof memory or resources.";
    case ERROR_FILE_NOT_FOUND:
      return text + "The specified file was not found.";
    case ERROR_PATH_NOT_FOUND:
      return text + "The specified path was not found.";
    case ERROR_ACCESS_DENIED:
      return text + "The operating system denied\naccess to the specified file.";
    case ERROR_NOT_ENOUGH_MEMORY:
      return text + "There was not enough memory to complete the operation.";
    case 11:
      return text + "The .EXE file is invalid\n(non-Win32 .EXE or error in .EXE image).";
    case 26:
      return text + "A sharing violation occurred. ";
    case 27:
      return text + "The filename association is\nincomplete or invalid.";
    case 28:
      return text + "The DDE transaction could not\nbe completed because the request timed out.";
    case 29:
      return text + "The DDE transaction failed.";
    case 30:
      return text +
             "The DDE transaction could not\nbe completed because other DDE transactions\nwere being "
             "processed.";
    case SE_ERR_NOASSOC:
      return text + "There is no application associated\nwith the given filename extension.";
    case 32:
      return text + "The specified dynamic-link library was not found.";
  }
  text.AppendFormat("Unknown Error (%d) occurred.", code);
  return text;
}

}  // namespace kiv
