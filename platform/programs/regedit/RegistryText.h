#pragma once
// The text form of registry keys that installations bring along, in the computer's code page:
//
//   text   = "REGEDIT4" line end, { line }
//   line   = [ key | value ] [ ";" comment ] line end
//   key    = "[" path "]"                              the values below belong to it
//          | "[-" path "]"                             it goes, with all that is in it
//   path   = ( "HKEY_LOCAL_MACHINE" | "HKEY_CLASSES_ROOT" | "HKEY_CURRENT_USER" ) { "\" name }
//   value  = ( string | "@" ) "=" ( "-" | string | number | bytes )       "@" has no name, "-" deletes
//   string = '"' { character | '\\' | '\"' } '"'
//   number = "dword:" 1 to 8 digits
//   bytes  = "hex" [ "(" type ")" ] ":" [ byte { "," byte } ]             "\" goes on in the next line
//
// All digits are hexadecimal.

#include <windows.h>

#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

struct ValueText {
  std::string name;
  bool isDeleted = false;
  DWORD type = REG_SZ;
  std::string data;
};

struct KeyText {
  std::string path;
  bool isDeleted = false;
  std::vector<ValueText> values;
};

/// The root that a path begins with, and the path from there. Throws std::invalid_argument when it has none.
std::pair<HKEY, std::string> splitRoot(const std::string& path);

/// Throws std::runtime_error that names the line when anything in the text is wrong.
std::vector<KeyText> parseRegistryText(std::string_view text);

std::string formatRegistryText(const std::vector<KeyText>& keys);
