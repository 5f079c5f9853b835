#pragma once
// The commands that old programs send to printers by number: an NPA packet's flags and what follows them. Its start
// byte and length come with the sending.

#include <windows.h>

#include <string_view>

namespace kiv::bce {

using namespace std::string_view_literals;

/// The last byte grows with the number.
inline constexpr struct BidiCommand {
  WORD first, last;
  std::string_view body;
} kBidiCommands[] = {
    {0, 0, ""sv},
    {1, 13, "\x50\x04\x00"sv},
    {16, 16, "\x50\x01\x00"sv},
    {18, 18, "\x50\x01\x02\x00"sv},
    {19, 19, "\x50\x01\x03\x00"sv},
    {20, 21, "\x50\x01\x04"sv},
    {32, 35, "\x50\x02\x00"sv},
    {48, 56, "\x50\x03\x00"sv},
    {60, 60, "\x50\x03\x03\x00\x00\x00"sv},
    {64, 64, "\x50\xE0\xE0"sv},
    {65, 66, "\x50\xE0\xE1\x00"sv},
    {67, 67, "\x50\xE0\xE1\x04"sv},
    {68, 69, "\x50\xE0\xE1\x05\x00"sv},
    {70, 71, "\x50\xE0\xE2"sv},
    {72, 72, "\x50\xE0\xE4\x00"sv},
    {73, 74, "\x50\xE0\xE5\x00"sv},
    {75, 77, "\x50\xE0\xE6\x00"sv},
    {78, 82, "\x50\xE0\xE7\x00"sv},
    {83, 84, "\x50\xE0\xE8\x00"sv},
    {85, 85, "\x50\xE0\xEA"sv},
    {86, 87, "\x50\xE0\xEB\x00"sv},
    {88, 88, "\x50\xE0\xEC"sv},
    {89, 89, "\x50\xE0\xEB\x01\x00\xC9\x00"sv},
    {90, 90, "\x50\xE0\xEB\x01\x00\xC9\x02"sv},
    {91, 91, "\x50\xE0\x03"sv},
    {92, 96, "\x50\xE0\x10"sv},
    {97, 97, "\x50\xE0\x16"sv},
    {99, 102, "\x40\xE0\x09"sv},
    {103, 103, "\x50\xE0\xE1\x03\x01"sv},
    {104, 104, "\x50\xE0\xE1\x03\x00"sv},
    {105, 105, "\x50\xE0\x0E"sv},
    {106, 106, "\x50\xE0\xE1\x02"sv},
    {107, 107, "\x50\xE0\x0B\x03"sv},
    {108, 108, "\x50\xE0\x0B\x02"sv},
    {109, 109, "\x50\xE0\xE7\x08\x00"sv},
    {110, 110, "\x50\xE0\xEB\x00\x00\xC8"sv},
    {111, 111, "\x40\xE0\x0B\x01"sv},
    {112, 112, "\x50\xE0\x0B\x04"sv},
    {113, 115, "\x50\xE1\x00"sv},
    {116, 116, "\x50\xE0\x40"sv},
    {117, 119, "\x50\xE0\x33"sv},
    {120, 126, "\x50\xE0\x18"sv},
    {127, 127, "\x50\xE0\x17"sv},
    {128, 128, "\x50\xE0\x30"sv},
    {129, 129, "\x40\x05\x01"sv},
    {130, 130, "\x40\xE0\x31"sv},
    {131, 131, "\x50\xE0\x36"sv},
    {132, 135, "\x50\xE0\x50"sv},
    {136, 136, "\x50\xE0\xEB\x01\x00\xC9\x08"sv},
    {137, 138, "\x50\x05\x00"sv},
    {139, 140, "\x50\xE0\x54"sv},
    {141, 141, "\x50\xE0\xE7\x0C"sv},
    {142, 142, "\x50\xE0\xE7\x14"sv},
    {143, 143, "\x50\xE0\xE7\x16"sv},
    {144, 145, "\x50\xE0\xE7\x10"sv},
    {146, 146, "\x50\xE0\xE7\x15"sv},
    {147, 147, "\x50"sv},
    {148, 148, "\x50\xE0\xE7\x20"sv},
    {149, 151, "\x50\xE0\xE7\x0D"sv},
    {152, 152, "\x50\xE0\x56"sv},
    {153, 154, "\x50\xE0\x07\x01"sv},
    {155, 155, "\x50\xE0\x71"sv},
    {156, 156, "\x50\xE0\x70"sv},
    {157, 157, "\x50\xE0\x5B"sv},
    {158, 158, "\x50\x05\x02"sv},
    {159, 159, "\x50\xE0\x0A\x01\x00"sv},
    {160, 160, "\x50\xE0\x0A\x1D\x70"sv},
    {161, 161, "\x50\xE0\x0D\x01"sv},
    {162, 162, "\x50\xE0\x41"sv},
    {163, 164, "\x50\xE0\x73\x01"sv},
    {165, 165, "\x50\xE0\x80"sv},
    {166, 166, "\x50\xE0\xE7\x07\x00\x00"sv},
    {167, 167, "\x50\xE0\xEB\x00\x00\x00\xB2"sv},
    {168, 168, "\x40\x03\x01\x01"sv},
    {169, 169, "\x50\x03\x01\x02"sv},
    {171, 171, "\x50\xE0\x81\x00\xFF"sv},
    {172, 172, "\x50\xE0\x81\x00\x01"sv},
    {173, 176, "\x50\xE0\x73\x03"sv},
    {177, 177, "\x50\xE0\x81\x10\x00"sv},
    {178, 178, "\x50\xE0\x81\x00\x02"sv},
    {179, 180, "\x50\xE0\x73\x07"sv},
};

/// Any packet, as the program brings it.
inline constexpr WORD kWholePacket = 170;

}  // namespace kiv::bce
