#pragma once
// run/com/{CLSID}         where an administrator's server offers a class to all users
//         {CLSID}.1000    where a user's own does, to that user
//
// Who connects gets a link (Link.h) on which the class is the first object. It has one method:
//
//   create   {iid} isRemote      answer: number of the new object among the message's references
//
// A name by itself says nothing: the server may have been killed. Before NT there are no accounts, and anybody may
// serve.

#include "platform/include/unknwn.h"
#include "platform/sockets/SocketFolder.h"

namespace platform {

/// On this computer, for the servers of this process's user. None, and errno, when the system has no room.
Descriptor listenForClass(REFCLSID clsid);

/// To a server on the computer in that folder whom this process's user can trust; no descriptor when there is
/// none.
Descriptor connectToClass(const std::string& computer, REFCLSID clsid);

}  // namespace platform
