#pragma once
#include <optional>
#include <string>
#include <string_view>

namespace kiv::journal {

// How a bitmap's bits become fewer.

/// Of 24 bits a pixel: appends a row, without what fills it up:
///
///   c pixel*c       c to 7F
///   c n             c from 80: so many white pixels, (c-80)*100 + n
///   c pixel         c from C0: c-C0 times
void packPixels(std::string_view row, std::string& packed);
/// Of fewer:  c byte*(c+1)  to 7F,  c byte  from 81: 101-c times. Nothing when they would not become fewer.
std::optional<std::string> packBytes(std::string_view bits);

// And back. Whatever the packed ones say, there are as many bits as there should be: what is too much is left out, and
// what is missing is white.

std::string unpackPixels(std::string_view packed, size_t width, size_t rowSize, size_t rows);
std::string unpackBytes(std::string_view packed, size_t size);

}  // namespace kiv::journal
