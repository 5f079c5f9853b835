#include "platform/base/SharedPage.h"

#include <sys/mman.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <csignal>
#include <mutex>
#include <utility>

#include "platform/base/Immortal.h"

namespace platform {
namespace {

/// All shared pages of the process lie side by side, so that the handler knows them by their addresses.
class Gallery {
public:
  Gallery() {
    void* room = mmap(nullptr, kPages * kSharedPageSize, PROT_NONE,
                      MAP_PRIVATE | MAP_ANONYMOUS | MAP_NORESERVE, -1, 0);
    if (room == MAP_FAILED) return;
    begin_ = static_cast<char*>(room);
    struct sigaction action {};
    action.sa_sigaction = [](int, siginfo_t* fault, void*) { immortal<Gallery>().mend(fault->si_addr); };
    action.sa_flags = SA_SIGINFO | SA_ONSTACK | SA_RESTART;
    sigaction(SIGBUS, &action, &before_);
  }

  void* add(int file, bool toWrite) {
    std::lock_guard lock(mutex_);
    if (!begin_ || (free_ < 0 && used_ == kPages)) return errno = ENOMEM, nullptr;
    const auto place = static_cast<size_t>(free_ < 0 ? used_++ : std::exchange(free_, files_[free_]));
    files_[place] = toWrite ? file : -1;
    const int access = toWrite ? PROT_READ | PROT_WRITE : PROT_READ;
    void* page =
        mmap(begin_ + place * kSharedPageSize, kSharedPageSize, access, MAP_SHARED | MAP_FIXED, file, 0);
    if (page != MAP_FAILED) return page;
    const int error = errno;
    giveBack(place);
    errno = error;
    return nullptr;
  }

  void remove(void* page) {
    std::lock_guard lock(mutex_);
    mmap(page, kSharedPageSize, PROT_NONE, MAP_PRIVATE | MAP_ANONYMOUS | MAP_NORESERVE | MAP_FIXED, -1, 0);
    giveBack(placeOf(page));
  }

private:
  static constexpr int kPages = 4096;

  size_t placeOf(const void* address) const {
    return static_cast<size_t>(static_cast<const char*>(address) - begin_) / kSharedPageSize;
  }

  void giveBack(size_t place) { files_[place] = std::exchange(free_, static_cast<int>(place)); }

  // Where the file cannot be made whole, on a full disk for example, this process goes on with a page of its own.
  void mend(const void* address) {
    const int error = errno;
    const size_t place = placeOf(address);
    if (place >= kPages) {
      sigaction(SIGBUS, &before_, nullptr);  // the fault comes again, and is no longer ours
    } else if (++mended_ > kPages || pwrite(files_[place], "", 1, kSharedPageSize - 1) != 1) {
      mmap(begin_ + place * kSharedPageSize, kSharedPageSize, PROT_READ | PROT_WRITE,
           MAP_PRIVATE | MAP_ANONYMOUS | MAP_FIXED, -1, 0);
    }
    errno = error;
  }

  char* begin_ = nullptr;
  struct sigaction before_ {};
  std::atomic<int> files_[kPages];  // of a free place: the next free one
  std::atomic<size_t> mended_ = 0;
  std::mutex mutex_;  // guards the two below
  int free_ = -1;
  int used_ = 0;
};

}  // namespace

void* mapSharedPage(int file, bool toWrite) {
  return immortal<Gallery>().add(file, toWrite);
}

void unmapSharedPage(const volatile void* page) {
  immortal<Gallery>().remove(const_cast<void*>(page));
}

}  // namespace platform
