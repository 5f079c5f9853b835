#pragma once
// On a connection devices send their data in frames (numbers high byte first):
//
//   0   "VUD3"
//   4   of no interest
//   5   size of the data, 4 bytes; 0 is a sign of life
//   9   data
//
// Now and then there is a message between them (Vud3Message.h). Its head looks like that of a frame with 256, 512 or
// 1024 bytes: so it takes 24 bytes to tell them apart.

#include "framework/base/Data.h"

namespace kiv {

/// What a device has sent, taken apart.
struct Vud3Piece {
  enum Kind { kSignOfLife, kData, kMessage };

  Kind kind = kSignOfLife;
  DWORD type = 0;     // of a message
  Data content = {};  // the data of a frame, or the message with its head
};

/// Cuts what arrives into its pieces, however it was joined and torn on its way. Stray bytes are skipped, and so is the
/// head of a frame with more than 16 MB, which no device sends.
///
///     filter.put(received);
///     for (Vud3Piece piece; filter.next(piece);) ...
///
/// Used by one thread at a time.
class FilterVud3Frames {
public:
  void put(const Data& received);
  /// False when the end of the next piece, or even its beginning, has not come yet. Messages do not tell where they
  /// end: but for the short one that says yes, everything belongs to it that has come with it.
  bool next(Vud3Piece& piece);
  /// Forgets what there is of an unfinished piece.
  void clear() { input_.clear(); }

private:
  bool take(Vud3Piece& piece, Vud3Piece::Kind kind, size_t headSize, size_t size);

  Data input_;
};

}  // namespace kiv
