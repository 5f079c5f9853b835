#pragma once
#include "framework/base/Data.h"

namespace kiv {

/// Cuts a scanner's byte stream into its ESC frames (protocols/esc/EscCommand.h). What arrives together need not be
/// whole, and there may be stray bytes between frames; these are skipped.
///
///     filter.put(received);
///     for (Data frame; filter.next(frame); frame.clear()) ...
///
/// Used by one thread at a time.
class FilterEscCommands {
public:
  void put(const Data& received);
  /// Appends the next whole frame. False when its end, or even its beginning, has not come yet.
  bool next(Data& frame);
  /// Forgets what there is of an unfinished frame.
  void clear() { input_.clear(); }

private:
  void skip(size_t count);

  Data input_;
};

}  // namespace kiv
