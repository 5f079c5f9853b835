#pragma once
#include "ui/util/options/QnlProduct.h"

namespace kiv {

/// Where the printer's driver and the libraries that come with it lie; ends in "\". The spooler has a folder for each
/// kind of driver, Windows 9x has none.
CString getDriverFolder(QnlProduct& product);

}  // namespace kiv
