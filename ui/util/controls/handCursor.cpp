#include "ui/util/controls/handCursor.h"

#include <winbase.h>

#include <string>

namespace kiv {
namespace {

constexpr UINT kHand = 106;

HCURSOR load() {
  char folder[MAX_PATH];
  if (!GetWindowsDirectoryA(folder, sizeof folder)) return nullptr;
  const HMODULE program = LoadLibraryA((std::string(folder) + "\\winhlp32.exe").c_str());
  if (!program) return nullptr;
  const HCURSOR hand = LoadCursorA(program, MAKEINTRESOURCEA(kHand));
  const HCURSOR copy = hand ? CopyIcon(hand) : nullptr;
  FreeLibrary(program);
  return copy;
}

struct Hand {
  ~Hand() {
    if (cursor) DestroyCursor(cursor);
  }
  HCURSOR cursor = nullptr;
};

}  // namespace

HCURSOR handCursor() {
  static Hand hand;
  if (!hand.cursor) hand.cursor = load();
  return hand.cursor;
}

}  // namespace kiv
