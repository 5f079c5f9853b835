#pragma once
#include <winuser.h>

// What stands in the controls of the gallery's pages and dialogs.

void fillButtons(HWND page);
void fillFields(HWND page);
void fillLists(HWND page);
void fillValues(HWND page);
void showSliderValue(HWND page);

void fillAddPort(HWND dialog);
void fillSelectPort(HWND page);
