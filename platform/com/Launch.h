#pragma once
#include <functional>

#include "platform/base/Clock.h"
#include "platform/base/Inner.h"
#include "platform/include/unknwn.h"

namespace platform {

/// Starts the server of a class on this computer and asks it until it answers something else than that nobody is
/// there. One process at a time does that for a class: who comes second may find it running.
///
/// 0x80040154: nothing is registered; 0x80080005: it has ended, or is not there after 30 s.
HRESULT launchServer(REFCLSID clsid, const std::function<HRESULT()>& ask);
/// The same until somebody listens, for callers on other computers. Windows 9x starts nothing for them.
PLATFORM_INNER HRESULT launchServer(REFCLSID clsid);

/// How long this process waits for the first client: one that launchServer has started was started for one, which
/// may have been killed.
Deadline patienceWithClients();

/// Whether an answer means that nobody is there, or has just gone.
bool isNobody(HRESULT code);

}  // namespace platform
