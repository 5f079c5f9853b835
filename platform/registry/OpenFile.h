#pragma once

namespace platform {

/// The name of the way in which SQLite opens a file that every user may write, in a folder where every user may make
/// names. It opens nothing through a link, believes no rollback journal that lies there, and its index of the log is no
/// mapped memory: see LogIndex. Who opens it only to read learns soon when that index is lost and another process,
/// which may wait for him, has the right to make it anew. Then "alone=1" behind the name reads without.
const char* wayOfOpenFiles(bool toRead);

}  // namespace platform
