#pragma once
// Small pictures of one size, for lists, tabs and trees.

#include "../windef.h"

struct IMAGELIST__;
using HIMAGELIST = IMAGELIST__*;

constexpr UINT ILC_COLOR = 0;
constexpr UINT ILC_MASK = 1;
constexpr UINT ILC_COLOR4 = 4;
constexpr UINT ILC_COLOR8 = 8;
constexpr UINT ILC_COLOR16 = 0x10;
constexpr UINT ILC_COLOR24 = 0x18;
constexpr UINT ILC_COLOR32 = 0x20;
constexpr UINT ILD_NORMAL = 0;
constexpr UINT ILD_TRANSPARENT = 1;

PLATFORM_API HIMAGELIST WINAPI ImageList_Create(int width, int height, UINT flags, int count, int growBy);
/// Lists that show its pictures show none from then on.
PLATFORM_API BOOL WINAPI ImageList_Destroy(HIMAGELIST list);
/// Cuts the bitmap, which may hold several pictures side by side; it stays the caller's. The first one's number, or -1.
PLATFORM_API int WINAPI ImageList_Add(HIMAGELIST list, HBITMAP pictures, HBITMAP mask);
/// What has that colour shows what is behind it.
PLATFORM_API int WINAPI ImageList_AddMasked(HIMAGELIST list, HBITMAP pictures, COLORREF transparent);
/// -1 as number adds one; the icon stays the caller's.
PLATFORM_API int WINAPI ImageList_ReplaceIcon(HIMAGELIST list, int number, HICON icon);
/// -1 removes all.
PLATFORM_API BOOL WINAPI ImageList_Remove(HIMAGELIST list, int number);
PLATFORM_API int WINAPI ImageList_GetImageCount(HIMAGELIST list);
PLATFORM_API BOOL WINAPI ImageList_GetIconSize(HIMAGELIST list, int* width, int* height);
PLATFORM_API BOOL WINAPI ImageList_Draw(HIMAGELIST list, int number, HDC dc, int x, int y, UINT flags);

inline BOOL ImageList_RemoveAll(HIMAGELIST list) {
  return ImageList_Remove(list, -1);
}
inline int ImageList_AddIcon(HIMAGELIST list, HICON icon) {
  return ImageList_ReplaceIcon(list, -1, icon);
}
