#pragma once
#include <cstdint>
#include <map>
#include <span>
#include <string>
#include <string_view>

namespace kiv {

/// Makes pictures of pages into what the simulated printers understand:
///
///   document = 1B 40 page* 1B 2A 82 00 00 00 00 AC
///   page     = 1B 2A 70 00 width height left top resolution paperwidth line* 1B 2A 65 00
///   line     = 1B 2A 6C 00 number size run*    size: bytes of the runs; white at the end is left out
///   run      = c pixel*(c+1)   c to 127       or c pixel   c from 129: 257-c times
///
/// Numbers have 32 bits, the lowest byte first; a pixel is red, green and blue. Lines without ink are left out.
class Engine {
public:
  using Output = void(void* context, const unsigned char* bytes, int count);

  void begin(Output* output, void* context);
  void set(std::string_view property, int value) { properties_[std::string(property)] = value; }
  void beginPage();
  void addLine(int number, std::span<const uint8_t> pixels);
  void endPage();
  void end();

  int lines() const { return lines_; }
  /// Of the last page. A grey pixel takes one drop of black, any other one of each ink that it needs.
  struct Drops {
    int black = 0, cyan = 0, magenta = 0, yellow = 0;
  };
  const Drops& drops() const { return drops_; }

private:
  void send(std::string_view bytes) const;

  Output* output_ = nullptr;
  void* context_ = nullptr;
  std::map<std::string, int> properties_;
  int lines_ = 0;
  Drops drops_;
};

}  // namespace kiv
