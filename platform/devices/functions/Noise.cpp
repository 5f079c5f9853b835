/*
 * Makes up bytes out of the sixteen latest different things that it has learnt, or out of nothing.
 */
#include "platform/devices/functions/Noise.h"

#include <algorithm>

namespace platform {

void Noise::learn(const std::string& bytes) {
  // Nothing empty is kept, because next takes a place below the size of what it picks, and a
  // remainder by zero is undefined.
  if (bytes.empty() || std::count(known_.begin(), known_.end(), bytes)) return;
  known_.push_back(bytes);
  if (known_.size() > 16) known_.pop_front();
}

std::string Noise::nonsense(size_t size) {
  std::string bytes(size, '\0');
  for (char& byte : bytes) byte = static_cast<char>(chance_());
  return bytes;
}

std::string Noise::next() {
  // Before anything is learnt, and in about one call of eight after that, it is plain nonsense of
  // up to 5999 bytes.
  if (known_.empty() || below(8) == 0) return nonsense(below(6000));
  std::string bytes = known_[below(known_.size())];
  size_t place = below(bytes.size());
  switch (below(5)) {
    case 0:  // torn
      return bytes.substr(0, place);
    case 1:  // damaged
      for (size_t i = 1 + below(4); i > 0; --i) bytes[below(bytes.size())] = static_cast<char>(chance_());
      return bytes;
    case 2:  // with a size that cannot be
      for (size_t i = place; i < std::min(place + 4, bytes.size()); ++i) bytes[i] = '\xFF';
      return bytes;
    case 3:  // with more in it
      return bytes.insert(place, nonsense(below(3000)));
    default:  // joined with another
      return bytes + known_[below(known_.size())].substr(0, place);
  }
}

}  // namespace platform
