#pragma once
// Pictures for a test, drawn with letters:
//
//   PlayedPictures pictures({{902, {"gbbg",      g green   r red    b blue
//                                   "bbbb",      k black   y yellow . white
//                                   "gbbg"}}});
//
// As long as the object lives, resources are loaded from it in place of the program's own.

#include <afxwin.h>

#include <map>
#include <string>
#include <vector>

#include "platform/computer/Computer.h"
#include "platform/modules/ResourceFile.h"

namespace kiv {

class PlayedPictures {
public:
  using Rows = std::vector<std::string>;

  explicit PlayedPictures(const std::map<WORD, Rows>& pictures) : before_(AfxGetResourceHandle()) {
    static int number = 0;  // a module that is loaded is not read again
    const std::string file = "C:\\pictures" + std::to_string(++number) + ".dll";
    platform::ResourceFile resources;
    for (const auto& [id, rows] : pictures) resources.add(RT_BITMAP, id, pack(rows));
    resources.write(platform::Computer::own().file(file));
    module_ = LoadLibraryA(file.c_str());
    AfxSetResourceHandle(module_);
  }
  ~PlayedPictures() {
    AfxSetResourceHandle(before_);
    FreeLibrary(module_);
  }
  PlayedPictures(const PlayedPictures&) = delete;

  HMODULE module() const { return module_; }

  static COLORREF colourOf(char letter) {
    switch (letter) {
      case 'g':
        return RGB(0, 255, 0);
      case 'r':
        return RGB(255, 0, 0);
      case 'b':
        return RGB(0, 0, 255);
      case 'k':
        return RGB(0, 0, 0);
      case 'y':
        return RGB(255, 255, 0);
      default:
        return RGB(255, 255, 255);
    }
  }

private:
  static std::string pack(const Rows& rows) {
    BITMAPINFOHEADER header{};
    header.biSize = sizeof header;
    header.biWidth = static_cast<LONG>(rows.front().size());
    header.biHeight = -static_cast<LONG>(rows.size());
    header.biPlanes = 1;
    header.biBitCount = 32;
    std::string bytes(reinterpret_cast<const char*>(&header), sizeof header);
    for (const std::string& row : rows)
      for (const char letter : row) {
        const COLORREF colour = colourOf(letter);
        const RGBQUAD pixel{GetBValue(colour), GetGValue(colour), GetRValue(colour), 0};
        bytes.append(reinterpret_cast<const char*>(&pixel), sizeof pixel);
      }
    return bytes;
  }

  const HINSTANCE before_;
  HMODULE module_;
};

}  // namespace kiv
