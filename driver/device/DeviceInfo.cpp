/*
 * Fills the structures by which a printer driver tells GDI about its page, fonts and colours, all
 * from one PageSetup. The functions ask isBlackAndWhite() separately, and their answers have to
 * agree: one bit a dot goes with a palette of two colours, 24 bits with one that has no entries.
 * Sizes are given in dots and in millimetres, so the resolution has to be the one that the
 * geometry was computed for, and not 0.
 */
#include "driver/device/DeviceInfo.h"

#include <string_view>

#include "driver/settings/rescale.h"

namespace kiv {
namespace {

/// Of ten points.
LOGFONTW makeFont(std::u16string_view face, BYTE pitchAndFamily, int resolution) {
  LOGFONTW font{};
  // Ten points are 10/72 inch, and adding 36 rounds to the nearest dot: at 300 dots an inch, 3036
  // / 72 gives 42. The minus sign asks for the height of the characters, not of the line.
  font.lfHeight = -((10 * resolution + 36) / 72);
  font.lfWeight = FW_NORMAL;
  font.lfPitchAndFamily = pitchAndFamily;
  // copy() writes no end mark; the zeroed structure provides it, so a name must be shorter than
  // the field.
  face.copy(font.lfFaceName, face.size());
  return font;
}

ULONG toMillimetres(LONG dots, int resolution) {
  // An inch has 254 tenths of a millimetre: 4799 dots at 600 are 4799 * 254 / 6000, about 203 mm.
  return static_cast<ULONG>(rescale(dots, 254, resolution * 10));
}

}  // namespace

GDIINFO describeDevice(const PageSetup& setup) {
  const PageGeometry& page = setup.devMode.geometry;
  const auto resolution = static_cast<ULONG>(setup.resolution);
  const bool isBlackAndWhite = setup.isBlackAndWhite();
  GDIINFO info{};
  info.ulVersion = 0x5001;
  info.ulTechnology = DT_RASPRINTER;
  info.ulHorzSize = toMillimetres(page.width, setup.resolution);
  info.ulVertSize = toMillimetres(page.length, setup.resolution);
  // These two are the printable part in dots; szlPhysSize below is the whole paper.
  info.ulHorzRes = static_cast<ULONG>(page.width);
  info.ulVertRes = static_cast<ULONG>(page.length);
  info.cBitsPixel = isBlackAndWhite ? 1 : 24;
  info.cPlanes = 1;
  info.ulNumColors = isBlackAndWhite ? 2 : 8;
  info.ulLogPixelsX = info.ulLogPixelsY = info.ulAspectX = info.ulAspectY = resolution;
  info.flTextCaps = 0x1809;
  // The diagonal of a square of dots, with 1.414 for the root of two: 600 gives 848.
  info.ulAspectXY = resolution * 1414 / 1000;
  info.xStyleStep = info.yStyleStep = 1;
  // Divides evenly for the resolutions that PageSetup::from lets through: 12, 24 and 48.
  info.denStyleStep = setup.resolution / 25;
  // On a landscape page the bottom margin takes the place of the left one; the vertical offset is
  // the top in both cases.
  info.ptlPhysOffset = {setup.isLandscape() ? page.bottomMargin : page.left, page.top};
  info.szlPhysSize = {page.paperWidth, page.paperLength};
  // Colour coordinates and gammas are in ten-thousandths: white lies at 0.3127 and 0.3290, and the
  // gamma is 1.25.
  info.ciDevice = {.Red = {6380, 3350, 0},
                   .Green = {2345, 6075, 0},
                   .Blue = {1410, 932, 0},
                   .Cyan = {2000, 2450, 0},
                   .Magenta = {5210, 2100, 0},
                   .Yellow = {4750, 5100, 0},
                   .AlignmentWhite = {3127, 3290, 0},
                   .RedGamma = 12500,
                   .GreenGamma = 12500,
                   .BlueGamma = 12500,
                   .MagentaInCyanDye = 585,
                   .YellowInCyanDye = 120,
                   .CyanInMagentaDye = 0,
                   .YellowInMagentaDye = 0,
                   .CyanInYellowDye = 0,
                   .MagentaInYellowDye = 10000};
  info.ulHTPatternSize = 7;
  info.ulHTOutputFormat = isBlackAndWhite ? 0 : 2;
  info.flHTFlags = 2;
  return info;
}

DEVINFO describeDrawing(const PageSetup& setup, HPALETTE colours) {
  constexpr BYTE kFixedModern = 49, kVariableSwiss = 34;
  const bool isBlackAndWhite = setup.isBlackAndWhite();
  DEVINFO info{};
  // Whoever else is to print it may write it down.
  const bool isOurs = setup.printPath == DriverDevMode::kJournal || setup.printPath == DriverDevMode::kRaw;
  // PageSetup::from has already turned one-page documents and kRendering into kRaw, so they get
  // the flag as well.
  info.flGraphicsCaps = 0x2005FF | (isOurs ? GCAPS_DONTJOURNAL : 0);
  info.lfDefaultFont = makeFont(u"Courier", kFixedModern, setup.resolution);
  info.lfAnsiVarFont = makeFont(u"Arial", kVariableSwiss, setup.resolution);
  info.lfAnsiFixFont = makeFont(u"Courier", kFixedModern, setup.resolution);
  info.cFonts = static_cast<ULONG>(-1);  // as many as there are
  info.iDitherFormat = isBlackAndWhite ? BMF_1BPP : BMF_24BPP;
  info.cxDither = info.cyDither = isBlackAndWhite ? 32 : 0;
  info.hpalDefault = colours;
  return info;
}

HPALETTE makePalette(const PageSetup& setup) {
  if (!setup.isBlackAndWhite()) return EngCreatePalette(PAL_RGB, 0, nullptr, 0, 0, 0);
  // The order gives the bits their meaning: 0 is black and 1 is white.
  ULONG colours[] = {0x000000, 0xFFFFFF};
  return EngCreatePalette(PAL_INDEXED, 2, colours, 0, 0, 0);
}

}  // namespace kiv
