#include "transports/vud3/connections/FilterVud3Frames.h"

#include <algorithm>

#include "protocols/bytes/ByteReader.h"
#include "transports/vud3/connections/Vud3Message.h"

namespace kiv {
namespace {

constexpr std::string_view kMagic = "VUD3";
constexpr size_t kFrameHead = 9, kMessageHead = 24;
constexpr DWORD kMaximumSize = 16 << 20;

bool mayBeMessage(DWORD size) {
  return size == 0x100 || size == 0x200 || size == 0x400;
}

}  // namespace

void FilterVud3Frames::put(const Data& received) {
  input_.consume(0, true);
  input_.append(received);
}

bool FilterVud3Frames::next(Vud3Piece& piece) {
  while (input_.size() >= kFrameHead) {
    const ByteReader stream(input_);
    if (!stream.beginsWith(kMagic)) {
      input_.consume(std::min(textOf(input_).find(kMagic[0], 1), input_.size()), false);
      continue;
    }
    const DWORD size = stream.big32(5);
    if (size > kMaximumSize) {
      input_.consume(kMagic.size(), false);
      continue;
    }
    if (mayBeMessage(size)) {
      if (stream.size() < kMessageHead) return false;
      if (isVud3ControlMessage(input_, piece.type))
        return take(piece, Vud3Piece::kMessage, 0, piece.type == kVud3Yes ? kMessageHead : stream.size());
    }
    if (stream.size() - kFrameHead < size) return false;
    return take(piece, size ? Vud3Piece::kData : Vud3Piece::kSignOfLife, kFrameHead, size);
  }
  return false;
}

bool FilterVud3Frames::take(Vud3Piece& piece, Vud3Piece::Kind kind, size_t headSize, size_t size) {
  piece.kind = kind;
  piece.content = Data(input_.data() + headSize, size);
  input_.consume(headSize + size, false);
  return true;
}

}  // namespace kiv
