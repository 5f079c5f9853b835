/*
 * Cuts any bytes into records and plays them on a memory bitmap of 100 by 100 dots, which is made
 * once and serves all runs.
 */
#include "outside/qemf/PagePlayer.h"

#include <cstring>

using kiv::journal::Reader;

// What a journal draws, whoever has written it: the records of a page are the input.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  static const HDC context = [] {
    const BITMAPINFO info{{sizeof(BITMAPINFOHEADER), 100, 100, 1, 32, BI_RGB, 0, 0, 0, 0, 0}, {}};
    void* pixels;
    const HDC made = CreateCompatibleDC(nullptr);
    SelectObject(made, CreateDIBSection(nullptr, &info, DIB_RGB_COLORS, &pixels, nullptr, 0));
    return made;
  }();
  std::vector<Reader::RecordView> records;
  for (std::string_view rest(reinterpret_cast<const char*>(bytes), size); rest.size() >= 8;) {
    DWORD head[2];
    std::memcpy(head, rest.data(), sizeof head);
    // The length counts its own head of 8 bytes. One of 0 would never move on, and one beyond the
    // rest would cut too much.
    const size_t length = std::clamp<size_t>(head[1], 8, rest.size());
    records.push_back({head[0], rest.substr(8, length - 8)});
    rest.remove_prefix(length);
  }
  kiv::LastPicture picture;
  kiv::PagePlayer(context, {0, 0, 100, 100}, picture).play(records);
  return 0;
}
