#include "framework/base/Data.h"

#include <cstring>
#include <utility>

namespace kiv {

Data::Data(const unsigned char* bytes, size_t count) {
  assign(bytes, count);
}
Data::Data(const char* characters, size_t count)
    : Data(reinterpret_cast<const unsigned char*>(characters), count) {}
Data::Data(const std::string& text) : Data(text.data(), text.size()) {}
Data::Data(size_t count, unsigned char fill) : storage_(count, fill) {}

Data::Data(const Data& other)
    : storage_(other.data(), other.data() + other.size()),
      status_(other.getStatus()),
      attribute_(other.getAttribute()) {}

Data& Data::operator=(const Data& other) {
  if (this == &other) return *this;
  assign(other.data(), other.size());
  status_ = other.getStatus();
  attribute_ = other.getAttribute();
  return *this;
}

Data& Data::operator=(Data&& other) noexcept {
  storage_ = std::exchange(other.storage_, {});
  position_ = std::exchange(other.position_, 0);
  status_ = other.status_;
  attribute_ = other.attribute_;
  return *this;
}

void Data::consume(size_t count, bool compact) {
  if (count <= size()) position_ += count;
  if (!compact) return;
  storage_.erase(storage_.begin(), storage_.begin() + position_);
  position_ = 0;
}

void Data::append(const unsigned char* bytes, size_t count) {
  if (bytes) storage_.insert(storage_.end(), bytes, bytes + count);
}

void Data::append(const Data& other) {
  if (&other == this) return append(Data(other));  // its bytes move while it grows
  append(other.data(), other.size());
}

void Data::clear() {
  storage_ = {};
  resetPositions();
}

bool Data::setTail(const unsigned char* bytes, size_t count) {
  if (size() < count) return false;
  consume(size() - count, false);
  if (count > 0) std::memmove(data(), bytes, count);
  return true;
}

void Data::assign(const unsigned char* bytes, size_t count) {
  // Made apart, for the bytes may be this buffer's own.
  storage_ = bytes ? std::vector<unsigned char>(bytes, bytes + count) : std::vector<unsigned char>();
  resetPositions();
}

void Data::assign(size_t count, unsigned char fill) {
  storage_.assign(count, fill);
  resetPositions();
}

bool Data::beginsWith(const Data& other) const {
  return other.size() <= size() && std::equal(other.data(), other.data() + other.size(), data());
}

void Data::resetPositions() {
  position_ = status_ = attribute_ = 0;
}

}  // namespace kiv
