#pragma once
#include <cstdint>
#include <filesystem>
#include <future>
#include <string>
#include <string_view>
#include <vector>

namespace platform {

/// What lies in the tray: a picture of each page of a document, made from what has arrived. Only for documents that the
/// print engine of this family has made (vr__zuda.dll); all others are paper that nobody can read.
///
///   document = 1B 40 page* 1B 2A 82 00 00 00 00 AC
///   page     = 1B 2A 70 00 width height left top resolution paperwidth line* 1B 2A 65 00
///   line     = 1B 2A 6C 00 number size run*
///   run      = c pixel*(c+1)   c to 127       or c pixel   c from 129: 257-c times
class Pages {
public:
  /// The pictures lie beside the document: "document-1.prn" has "document-1-page-1.png".
  explicit Pages(std::filesystem::path document) : document_(std::move(document)) {}

  void add(std::string_view bytes);
  /// Waits for the last picture. False when the disk had no room for all.
  bool end();

private:
  /// Takes the next command off the front. False when more has to come.
  bool takeCommand(std::string_view& rest);
  void beginPage(size_t width, size_t height);
  void draw(size_t number, std::string_view runs);
  void endPage();

  const std::filesystem::path document_;
  bool isReadable_ = true;
  std::string arrived_;  // of a command that is not whole yet
  int pages_ = 0;
  size_t width_ = 0;
  std::vector<char> pixels_;  // red, green and blue, from the top
  bool areSaved_ = true;
  std::future<bool> picture_;  // of the last page; whoever ends this waits for it
};

}  // namespace platform
