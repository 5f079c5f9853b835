#pragma once
// What only the driver's half for programs can find out while a document is drawn, and tells the half that draws: on
// the program's device context, and again on the one that prints its journal.

#include <windows.h>

#include "driver/settings/DriverDevMode.h"
#include "driver/settings/Escapes.h"

namespace kiv {

/// The context stands, with these settings: the calls below go by them until it is forgotten.
void rememberContext(HDC dc, const DriverDevMode& settings);
void forgetContext(HDC dc);

/// Whether the half that draws knows the question.
bool isAnswered(HDC dc, Escape code);
bool isJournaling(HDC dc);

/// `output` is what the program prints to instead of the printer's port; null for that port.
void startDocument(HANDLE printer, HDC dc, const WCHAR* output);
void startPage(HANDLE printer, HDC dc);
void endDocument(HANDLE printer, HDC dc);

}  // namespace kiv
