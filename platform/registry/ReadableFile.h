#pragma once

namespace platform {

/// The name of the way in which SQLite opens a file that everybody may read and only administrators may write.
///
/// SQLite locks bytes of NAME-shm. Whoever may read that file may lock it against writers, too, and keep the lock: then
/// nobody could change anything, nor make the log's index after a boot, without which nobody reads. So whoever wants a
/// byte for himself has it in NAME-lock first, which only administrators can open. There a reader keeps them from
/// nothing but this:
///
///   byte   3 to 7   readers' marks, how far each of them looks. Where one is in use, it counts, and the log grows
const char* wayOfReadableFiles();

}  // namespace platform
