/*
 * Keeps the table of rooms, each with its number, name, title, sign and a function that lists what
 * is in it. Both findRoom functions search it through findIf, one by number and one by path. The
 * pointers lead into the constant table, so they stay valid and nobody frees them.
 */
#include "platform/shell/Rooms.h"

#include <algorithm>

#include "platform/include/shlobj.h"
#include "platform/include/winspool.h"

namespace platform {
namespace {

/// The others are known only by the names that people type.
std::vector<std::string> computers() {
  char name[MAX_PATH] = "";
  DWORD size = sizeof name;
  GetComputerNameA(name, &size);
  return {name};
}

std::vector<std::string> printers() {
  std::vector<std::string> names;
  DWORD size = 0, count = 0;
  // Asks only for the size needed.
  EnumPrintersA(PRINTER_ENUM_LOCAL, nullptr, 2, nullptr, 0, &size, &count);
  // The size need not be a multiple of the structure, so one more rounds it up. The names lie in
  // this buffer too and are copied before it goes.
  std::vector<PRINTER_INFO_2A> found(size / sizeof(PRINTER_INFO_2A) + 1);
  if (EnumPrintersA(PRINTER_ENUM_LOCAL, nullptr, 2, reinterpret_cast<BYTE*>(found.data()),
                    static_cast<DWORD>(found.size() * sizeof found[0]), &size, &count))
    for (DWORD i = 0; i < count; ++i) names.push_back(found[i].pPrinterName);
  return names;
}

/// What is deleted is gone.
std::vector<std::string> nothing() {
  return {};
}

constexpr Room kRooms[] = {
    {CSIDL_PRINTERS, "::{2227A280-3AEA-1069-A2DE-08002B30309D}", "Printers", look::FileSign::kPrinter,
     printers},
    {CSIDL_BITBUCKET, "::{645FF040-5081-101B-9F08-00AA002F954E}", "Recycle Bin", look::FileSign::kFolder,
     nothing},
    {CSIDL_NETWORK, "::{208D2C60-3AEA-1069-A2D7-08002B30309D}", "Network", look::FileSign::kComputer,
     computers},
};

const Room* findIf(auto condition) {
  auto found = std::ranges::find_if(kRooms, condition);
  return found == std::end(kRooms) ? nullptr : found;
}

}  // namespace

const Room* findRoom(int folder) {
  return findIf([=](const Room& room) { return room.folder == folder; });
}

const Room* findRoom(const std::string& path) {
  // Only what stands before the first backslash is compared, so a printer's path finds the room of
  // printers, and "C:\a" finds none.
  return findIf([&](const Room& room) { return path.substr(0, path.find('\\')) == room.name; });
}

}  // namespace platform
