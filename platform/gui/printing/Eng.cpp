/*
 * Gives the driver services empty bodies: no call reads its arguments, changes any state or sets
 * the last error. A function that returns a handle or a record returns null, and one that returns
 * BOOL returns FALSE, so a driver that checks its results sees a failure at its first request for
 * a surface or palette. The drawing functions have the same names and parameters as those in
 * EngDrawing.cpp, so one binary can hold only one of the two sets.
 */
#include "platform/base/LastError.h"
#include "platform/gui/printing/Objects.h"
using namespace platform;
HANDLE WINAPI EngLoadModule(LPWSTR) {
  return nullptr;
}
VOID WINAPI EngFreeModule(HANDLE) {}
HSURF WINAPI EngCreateDeviceSurface(DHSURF, SIZEL, ULONG) {
  return nullptr;
}
HBITMAP WINAPI EngCreateBitmap(SIZEL, LONG, ULONG, FLONG, PVOID) {
  return nullptr;
}
BOOL WINAPI EngAssociateSurface(HSURF, HDEV, FLONG) {
  return FALSE;
}
SURFOBJ* WINAPI EngLockSurface(HSURF) {
  return nullptr;
}
VOID WINAPI EngUnlockSurface(SURFOBJ*) {}
BOOL WINAPI EngDeleteSurface(HSURF) {
  return FALSE;
}
BOOL WINAPI EngMarkBandingSurface(HSURF) {
  return FALSE;
}
// Unlike in the functions around it, FALSE is no failure here: it tells the driver that the job
// has not been cancelled and that it may go on.
BOOL WINAPI EngCheckAbort(SURFOBJ*) {
  return FALSE;
}
HPALETTE WINAPI EngCreatePalette(ULONG, ULONG, ULONG*, FLONG, FLONG, FLONG) {
  return nullptr;
}
BOOL WINAPI EngDeletePalette(HPALETTE) {
  return FALSE;
}
BOOL WINAPI EngEraseSurface(SURFOBJ*, RECTL*, ULONG) {
  return FALSE;
}
BOOL WINAPI EngBitBlt(SURFOBJ*, SURFOBJ*, SURFOBJ*, CLIPOBJ*, XLATEOBJ*, RECTL*, POINTL*, POINTL*, BRUSHOBJ*,
                      POINTL*, ROP4) {
  return FALSE;
}
BOOL WINAPI EngStretchBlt(SURFOBJ*, SURFOBJ*, SURFOBJ*, CLIPOBJ*, XLATEOBJ*, COLORADJUSTMENT*, POINTL*,
                          RECTL*, RECTL*, POINTL*, ULONG) {
  return FALSE;
}
BOOL WINAPI EngStretchBltROP(SURFOBJ*, SURFOBJ*, SURFOBJ*, CLIPOBJ*, XLATEOBJ*, COLORADJUSTMENT*, POINTL*,
                             RECTL*, RECTL*, POINTL*, ULONG, BRUSHOBJ*, DWORD) {
  return FALSE;
}
BOOL WINAPI EngCopyBits(SURFOBJ*, SURFOBJ*, CLIPOBJ*, XLATEOBJ*, RECTL*, POINTL*) {
  return FALSE;
}
BOOL WINAPI EngTextOut(SURFOBJ*, STROBJ*, FONTOBJ*, CLIPOBJ*, RECTL*, RECTL*, BRUSHOBJ*, BRUSHOBJ*, POINTL*,
                       MIX) {
  return FALSE;
}
BOOL WINAPI EngFillPath(SURFOBJ*, PATHOBJ*, CLIPOBJ*, BRUSHOBJ*, POINTL*, MIX, FLONG) {
  return FALSE;
}
BOOL WINAPI EngStrokePath(SURFOBJ*, PATHOBJ*, CLIPOBJ*, XFORMOBJ*, BRUSHOBJ*, POINTL*, LINEATTRS*, MIX) {
  return FALSE;
}
BOOL WINAPI EngStrokeAndFillPath(SURFOBJ*, PATHOBJ*, CLIPOBJ*, XFORMOBJ*, BRUSHOBJ*, LINEATTRS*, BRUSHOBJ*,
                                 POINTL*, MIX, FLONG) {
  return FALSE;
}
