#include "outside/zuda/Engine.h"

#include <algorithm>

namespace kiv {
namespace {

constexpr size_t kPixel = 3, kLongestRun = 128;

void addNumber(std::string& bytes, size_t number) {
  for (int shift = 0; shift < 32; shift += 8) bytes += static_cast<char>(number >> shift);
}

/// How many pixels are the same as the first.
size_t countSame(std::string_view pixels) {
  const size_t most = std::min(pixels.size(), kLongestRun * kPixel);
  size_t end = kPixel;
  while (end < most && pixels[end] == pixels[end - kPixel]) ++end;
  return end / kPixel;
}

/// As light as before.
void turnGrey(std::string& pixels) {
  for (size_t i = 0; i + kPixel <= pixels.size(); i += kPixel) {
    auto part = [&](size_t colour) { return static_cast<uint8_t>(pixels[i + colour]); };
    const char grey = static_cast<char>((30 * part(0) + 59 * part(1) + 11 * part(2)) / 100);
    std::fill_n(&pixels[i], kPixel, grey);
  }
}

std::string pack(std::string_view pixels) {
  std::string runs;
  while (!pixels.empty()) {
    size_t count = countSame(pixels), bytes = kPixel;
    if (count > 1) {
      runs += static_cast<char>(257 - count);
    } else {
      while (count < kLongestRun && bytes < pixels.size() && countSame(pixels.substr(bytes)) == 1) {
        ++count;
        bytes += kPixel;
      }
      runs += static_cast<char>(count - 1);
    }
    runs += pixels.substr(0, bytes);
    pixels.remove_prefix(count * kPixel);
  }
  return runs;
}

}  // namespace

void Engine::send(std::string_view bytes) const {
  output_(context_, reinterpret_cast<const unsigned char*>(bytes.data()), static_cast<int>(bytes.size()));
}

void Engine::begin(Output* output, void* context) {
  output_ = output;
  context_ = context;
  send("\x1B@");
}

void Engine::beginPage() {
  lines_ = 0;
  drops_ = {};
  std::string head("\x1B*p\0", 4);
  for (const char* property : {"SetPrintableWidth", "SetPrintableHeight", "SetLeftMargin", "SetTopMargin",
                               "SetInputResolution", "SetPhysicalWidth"})
    addNumber(head, static_cast<size_t>(properties_[property]));
  send(head);
}

void Engine::addLine(int number, std::span<const uint8_t> pixels) {
  std::string line(reinterpret_cast<const char*>(pixels.data()), pixels.size());
  const size_t end = line.find_last_not_of('\xFF');
  if (end == line.npos) return;
  line.resize((end / kPixel + 1) * kPixel);
  if (properties_["SetGrayscaleOutput"]) turnGrey(line);
  ++lines_;
  for (size_t i = 0; i < line.size(); i += kPixel) {
    const auto red = static_cast<uint8_t>(line[i]), green = static_cast<uint8_t>(line[i + 1]),
               blue = static_cast<uint8_t>(line[i + 2]);
    const bool isGrey = red == green && green == blue;
    drops_.black += isGrey && red < 255;
    drops_.cyan += !isGrey && red < 255;
    drops_.magenta += !isGrey && green < 255;
    drops_.yellow += !isGrey && blue < 255;
  }
  const std::string runs = pack(line);
  std::string command("\x1B*l\0", 4);
  addNumber(command, static_cast<size_t>(number));
  addNumber(command, runs.size());
  send(command + runs);
}

void Engine::endPage() {
  send({"\x1B*e\0", 4});
}

void Engine::end() {
  send({"\x1B*\x82\0\0\0\0\xAC", 8});
}

}  // namespace kiv
