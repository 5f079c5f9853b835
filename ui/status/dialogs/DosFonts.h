#pragma once
#include <afxwin.h>

namespace kiv {

// What the printer can do with plain text, in the order in which people choose it; `text` is a string's number. The
// values are those of the printer's language: a set of characters is its number * 32 and its letter counted from A = 1,
// so 341 is 10U.

struct DosFont {
  UINT text;
  int typeFace, pitch;  // characters per inch * 100; 0 is proportional
};
constexpr DosFont kDosFonts[] = {
    {6169, 4101, 0}, {6170, 3, 1000}, {6171, 3, 1667}, {6173, 4101, 2000}, {6172, 6, 1200}};

struct DosCharacters {
  UINT text;
  int value;
};
constexpr DosCharacters kDosCharacters[] = {
    {6174, 341}, {6175, 373}, {6176, 39},  {6177, 9},   {6179, 19},  {6178, 21},  {6180, 405}, {6181, 53},
    {6182, 277}, {6183, 37},  {6184, 38},  {6185, 4},   {6186, 83},  {6188, 147}, {6189, 14},  {6190, 115},
    {6187, 11},  {6192, 36},  {6191, 85},  {6193, 661}, {6194, 565}, {6195, 78},  {6196, 785}, {6197, 881},
    {6202, 276}, {6198, 308}, {6199, 174}, {6200, 597}, {6201, 533}, {6203, 114}, {6204, 338}, {6205, 334},
    {6206, 434}, {6207, 466}, {6208, 263}, {6209, 327}, {6210, 359}, {6211, 398}, {6212, 455}, {6213, 8},
    {6214, 264}, {6215, 488}, {6216, 232}, {6217, 342}, {6219, 817}, {6218, 849}, {6221, 464}, {6222, 432},
    {6223, 437}, {6225, 302}, {6226, 206}, {6224, 757}};

}  // namespace kiv
