#pragma once
#include <string>

#include "ui/scan/image/Image.h"

namespace kiv {

/// On a page of the default printer, in its middle and as large as there is room. Throws an Exception when it does not
/// get to the spooler whole; then nothing is printed.
void printPicture(HGLOBAL image, const std::string& title);

}  // namespace kiv
