#pragma once
// Texts and truth values as components take them.

#include "windef.h"

/// With its length in front of it, so only what SysAllocString has made is one. Null is an empty text.
using BSTR = WCHAR*;
using VARIANT_BOOL = SHORT;
constexpr VARIANT_BOOL VARIANT_TRUE = -1;
constexpr VARIANT_BOOL VARIANT_FALSE = 0;

PLATFORM_API BSTR WINAPI SysAllocString(LPCWSTR text);
PLATFORM_API UINT WINAPI SysStringLen(BSTR text);
PLATFORM_API void WINAPI SysFreeString(BSTR text);
