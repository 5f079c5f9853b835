#pragma once
#include "outside/qemf/Picture.h"

namespace kiv {

/// The picture that was drawn last, ready to be drawn again. One that fills the page lies in each of its bands, and
/// takes longer to unpack than to draw.
///
/// It points into its page's records, and so must go before they do.
class LastPicture {
public:
  /// Null for what Picture::read answers nothing.
  const Picture* read(const Fields& record, const Picture::Place& place, bool isPacked) {
    const char* header = record.part(place.header, place.headerSize).data();
    if (header_ != header) {
      picture_.reset();  // the next one may need its memory
      picture_ = Picture::read(record, place, isPacked);
      header_ = header;
    }
    return picture_ ? &*picture_ : nullptr;
  }

private:
  const char* header_ = nullptr;
  std::optional<Picture> picture_;
};

}  // namespace kiv
