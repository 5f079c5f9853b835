#pragma once
#include <span>

#include "tools/VR__cfg/GuiInterface.h"

/// What a person sees in place of windows.
namespace kiv::terminal {

void showSteps();
void show(std::span<const GuiPrinterRecord> printers, std::span<const GuiSubnet> subnets);
void showAnswer(LONG addressAnswer);

}  // namespace kiv::terminal
