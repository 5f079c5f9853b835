#pragma once
#include <sys/mman.h>
#include <unistd.h>

#include <memory>
#include <type_traits>
#include <utility>

namespace platform {

/// Owns an open file.
class Descriptor {
public:
  explicit Descriptor(int file = -1) : file_(file) {}
  Descriptor(Descriptor&& other) noexcept : file_(std::exchange(other.file_, -1)) {}
  Descriptor& operator=(Descriptor&& other) noexcept {
    std::swap(file_, other.file_);
    return *this;
  }
  ~Descriptor() {
    if (file_ >= 0) close(file_);
  }

  explicit operator bool() const { return file_ >= 0; }
  operator int() const { return file_; }

private:
  int file_;
};

struct Unmap {
  template <class T>
  void operator()(T* page) const {
    munmap(const_cast<std::remove_const_t<T>*>(page), sizeof(T));
  }
};

/// A T that processes share through a file; for a const T only to read. The file must be long enough.
template <class T>
using Shared = std::unique_ptr<T, Unmap>;

template <class T>
Shared<T> share(int file) {
  int access = std::is_const_v<T> ? PROT_READ : PROT_READ | PROT_WRITE;
  void* page = mmap(nullptr, sizeof(T), access, MAP_SHARED, file, 0);
  return Shared<T>(page == MAP_FAILED ? nullptr : static_cast<T*>(page));
}

}  // namespace platform
