#pragma once
// Lines and shapes, by the context's pen and brush.

#include "../windef.h"

PLATFORM_API BOOL WINAPI MoveToEx(HDC context, int x, int y, LPPOINT previous);
/// Up to that point, which is not drawn but where the next line begins.
PLATFORM_API BOOL WINAPI LineTo(HDC context, int x, int y);
/// Outlined, its inside filled. Right and bottom lie just outside.
PLATFORM_API BOOL WINAPI Rectangle(HDC context, int left, int top, int right, int bottom);
