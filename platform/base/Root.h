#pragma once
// One directory is one computer: two of them live side by side and share nothing.
//
//   computer.conf   name=OFFICE
//                   version=5.1          4.0 (NT), 5.0, 5.1, 5.2; 95, 98, me
//                   servicepack=2
//                   accounts=Guest,Offer Remote Assistance Helpers      besides the users of Linux
//                   network=none                                        when there is none
//                   interface 127.7.0.1/255.255.255.0 0200000000FE      its network: platform/winsock/Network.h
//                   screen=1024x768                                     colours=256 for one with a palette
//                   memory=16777216                                     bytes that programs find free
//                   disc=d                                              D: is a disc drive; the disc is drives/d
//                   usb=12ab:0042                                       a device of the machine that is here, too
//   hosts/NAME      -> the root of another computer
//   drives/c/       C:\ with WINDOWS and WINDOWS\system32
//   registry/       machine, open
//   run/            what lives only as long as a process holds it: named objects, clock, sockets
//   spool/          documents to be printed

#include <unistd.h>

#include <string>
#include <string_view>
#include <vector>

#include "platform/base/Inner.h"

namespace platform {

/// The Linux path of this process's computer, without a slash at the end: WINROOT, or the machine's own. Its
/// folders are made at the first call, each open to all users.
PLATFORM_INNER const std::string& root();

/// Makes the folders of a computer in that place, where missing.
PLATFORM_INNER void makeComputer(const std::string& path);

/// A line of computer.conf, as it was when the process started; `otherwise` when the file does not have it.
/// WINCONF in the environment ("version=98;name=OLD") comes before the file: a test gives one process another
/// system without touching the others.
std::string computerSetting(std::string_view name, std::string_view otherwise);
/// Of a setting that may have several lines, all of them in their order.
PLATFORM_INNER std::vector<std::string> computerSettings(std::string_view name);

/// Gives what root has made to the owner of its folder: on the computer of somebody else, that one is an
/// administrator too.
void inheritOwner(const std::string& path);

/// Root, or the owner of the computer's directory. Without a user: whoever runs this process.
PLATFORM_INNER bool isAdministrator(uid_t user = geteuid(), const std::string& computer = root());
/// An administrator or this process's own user: nobody else's files and processes are believed.
bool isTrusted(uid_t user, const std::string& computer = root());
/// Who trust each other: all administrators are one circle, 0, and every other user is his own.
uid_t circleOf(uid_t user = geteuid());

/// run/NAME, its folder made when missing.
std::string runPath(std::string_view name);

}  // namespace platform
