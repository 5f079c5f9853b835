#pragma once
// How a value's bytes stand in the file: so that a person reads and changes them with the sqlite3 shell.
//
//   REG_DWORD      number
//   REG_SZ         text, without the NUL at its end
//   REG_MULTI_SZ   text, a line for each of its strings
//   others         blob; also bytes that do not have one of these forms

#include "platform/registry/Database.h"

namespace platform {

StoredValue toStored(DWORD type, std::string_view bytes);
std::string fromStored(DWORD type, const Statement& row, int column);

}  // namespace platform
