#pragma once
#include <span>
#include <vector>

#include "tools/VR__cfg/GuiInterface.h"

/// What a person sees and types in place of windows.
namespace kiv::terminal {

bool isThere();
void say(const std::string& line);
void showSteps();
void show(std::span<const GuiPrinterRecord> printers, std::span<const GuiSubnet> subnets);
void showAnswer(LONG addressAnswer);
/// Waits for the words of a step. The end of the input is "close".
std::vector<std::string> ask();

}  // namespace kiv::terminal
