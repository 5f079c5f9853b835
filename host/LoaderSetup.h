#pragma once

namespace kiv {

// Windows 9x starts no server for other computers; there a program of ours does it, the peer-to-peer loader. It runs
// from the start of Windows on, from the entry "run" of win.ini, which other programs use as well.

void installPeerToPeerLoader();
void uninstallPeerToPeerLoader();

}  // namespace kiv
