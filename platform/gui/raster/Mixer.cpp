#include "platform/gui/raster/Mixer.h"

namespace platform::raster {

/// All bits of a colour set when the operation's table has a set bit there.
static Colour answer(Operation operation, int brush, int source, int destination) {
  return static_cast<int>(operation) >> (4 * brush + 2 * source + destination) & 1 ? ~Colour{0} : 0;
}

Mixer::Mixer(Operation operation, const Brush& brush) : operation_(operation), brush_(brush) {
  if (brush.isPlain()) plain_ = masksAt({});
}

Mixer::Masks Mixer::masksAt(Point at) const {
  // The masks for a brush bit of 0 and of 1.
  struct {
    Colour constant, destination, source, both;
  } of[2];
  for (int brush : {0, 1}) {
    const Colour none = answer(operation_, brush, 0, 0), destination = answer(operation_, brush, 0, 1),
                 source = answer(operation_, brush, 1, 0), both = answer(operation_, brush, 1, 1);
    of[brush] = {none, none ^ destination, none ^ source, none ^ destination ^ source ^ both};
  }
  Masks masks;
  for (int i = 0; i < kPeriod; i++) {
    const Colour brush = brush_.at({at.x + i, at.y});
    const auto choose = [brush](Colour zero, Colour one) { return (zero & ~brush) | (one & brush); };
    masks.constant[i] = choose(of[0].constant, of[1].constant);
    masks.destination[i] = choose(of[0].destination, of[1].destination);
    masks.source[i] = choose(of[0].source, of[1].source);
    masks.both[i] = choose(of[0].both, of[1].both);
  }
  return masks;
}

void Mixer::mix(Point at, int count, Colour* row, const Colour* source) const {
  const Masks masks = brush_.isPlain() ? plain_ : masksAt(at);
  const auto mixOne = [&masks](int i, Colour from, Colour to) {
    return masks.constant[i] ^ (masks.destination[i] & to) ^ (masks.source[i] & from) ^
           (masks.both[i] & from & to);
  };
  if (!source) source = row;
  // Whole periods without a branch inside: the compiler makes a few wide instructions of them.
  int x = 0;
  for (; x + kPeriod <= count; x += kPeriod) {
    Colour mixed[kPeriod];
    for (int i = 0; i < kPeriod; i++) mixed[i] = mixOne(i, source[x + i], row[x + i]);
    for (int i = 0; i < kPeriod; i++) row[x + i] = mixed[i];
  }
  for (int i = 0; x < count; i++, x++) row[x] = mixOne(i, source[x], row[x]);
}

}  // namespace platform::raster
