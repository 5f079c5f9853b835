/*
 * Turns a LinkFile into the bytes of a .lnk file and back. Both directions walk kTexts, so flags
 * and order of the optional texts agree. Writing sets a flag only for what is not empty; parsing
 * refuses unknown flags and input that ends too early. A Reader goes on after a shortage, so one
 * look at isWhole covers several reads.
 */
#include "platform/shell/LinkFile.h"

#include <algorithm>
#include <cstdint>

#include "platform/include/shlobj.h"

namespace platform {
namespace {

constexpr uint32_t kHeaderSize = 0x4C, kShowNormally = 1;
constexpr uint32_t kHasTarget = 0x02;
constexpr uint32_t kTargetHeader = 0x1C, kOnADrive = 1, kFixedDrive = 3, kDriveSize = 0x11, kDriveName = 0x10;
constexpr size_t kMostText = 0xFFFF, kBeforeIcon = 32;

/// In the order in which they stand in the file.
constexpr struct {
  uint32_t flag;
  std::string LinkFile::*text;
} kTexts[] = {{0x04, &LinkFile::description},
              {0x10, &LinkFile::folder},
              {0x20, &LinkFile::arguments},
              {0x40, &LinkFile::icon}};

template <class Number>
void add(std::string& bytes, Number number) {
  // The number's type decides how many bytes are written, in the machine's own order, which must
  // be little-endian for this format.
  bytes.append(reinterpret_cast<const char*>(&number), sizeof number);
}

void addText(std::string& bytes, std::string_view text) {
  // The length has 16 bits; a longer text would wrap it and no longer match what follows.
  text = text.substr(0, kMostText);
  add(bytes, static_cast<uint16_t>(text.size()));
  bytes += text;
}

std::string targetOf(const std::string& path) {
  // Offsets count from the start of the target. For "C:\a", begin is 28 + 17 = 45, end is 45 + 4 +
  // 1 = 50, and the whole size is 51.
  uint32_t begin = kTargetHeader + kDriveSize, end = begin + static_cast<uint32_t>(path.size()) + 1;
  std::string bytes;
  // The first seven numbers make up the 28 bytes of the header; the last four and a NUL are the 17
  // of the drive.
  for (uint32_t number : {end + 1, kTargetHeader, kOnADrive, kTargetHeader, begin, 0u, end, kDriveSize,
                          kFixedDrive, 0u, kDriveName})
    add(bytes, number);
  return bytes + '\0' + path + '\0' + '\0';
}

/// What is missing reads as nothing, and isWhole is false from then on.
struct Reader {
  std::string_view rest;
  bool isWhole = true;

  std::string_view take(size_t size) {
    if (size > rest.size()) {
      isWhole = false;
      // With nothing left, later reads cannot pick up bytes from the wrong position.
      return rest = {};
    }
    auto taken = rest.substr(0, size);
    rest.remove_prefix(size);
    return taken;
  }
  template <class Number>
  Number number() {
    // Stays 0 when too few bytes are left.
    Number number = 0;
    take(sizeof number).copy(reinterpret_cast<char*>(&number), sizeof number);
    return number;
  }
};

}  // namespace

std::string LinkFile::bytes() const {
  uint32_t flags = path.empty() ? 0 : kHasTarget;
  for (auto& [flag, text] : kTexts)
    if (!(this->*text).empty()) flags |= flag;
  std::string bytes;
  add(bytes, kHeaderSize);
  add(bytes, CLSID_ShellLink);
  add(bytes, flags);
  bytes.append(kBeforeIcon, '\0');
  add(bytes, iconIndex);
  add(bytes, kShowNormally);
  bytes.append(12, '\0');
  if (flags & kHasTarget) bytes += targetOf(path);
  for (auto& [flag, text] : kTexts)
    if (flags & flag) addText(bytes, this->*text);
  add(bytes, uint32_t{0});
  return bytes;
}

std::optional<LinkFile> LinkFile::parse(std::string_view bytes) {
  // The show number and 12 zeros, which bytes() writes behind the index.
  constexpr size_t kBehindIcon = 16;
  Reader reader{bytes};
  auto size = reader.number<uint32_t>();
  bool isLink = reader.take(sizeof(CLSID)) ==
                std::string_view(reinterpret_cast<const char*>(&CLSID_ShellLink), sizeof(CLSID));
  auto flags = reader.number<uint32_t>();
  LinkFile link;
  reader.take(kBeforeIcon);
  link.iconIndex = reader.number<int32_t>();
  reader.take(kBehindIcon);
  uint32_t known = kHasTarget;
  for (auto& row : kTexts) known |= row.flag;
  // An unknown flag would mean a part of unknown length, and all behind it would be read wrongly.
  if (!reader.isWhole || size != kHeaderSize || !isLink || flags & ~known) return std::nullopt;

  if (flags & kHasTarget) {
    auto targetSize = reader.number<uint32_t>();
    // The size counts its own 4 bytes. A smaller one is raised to 4, or the subtraction would
    // wrap. The target gets its own Reader so that it cannot run into the texts behind it.
    Reader target{reader.take(std::max<uint32_t>(targetSize, sizeof targetSize) - sizeof targetSize)};
    target.take(12);
    auto begin = target.number<uint32_t>();
    // Keeps the subtraction below from wrapping. By then 4 + 12 + 4 + 8 = 28 bytes are behind, so
    // begin - 28 are left to skip.
    if (begin < kTargetHeader) return std::nullopt;
    target.take(8);
    target.take(begin - kTargetHeader);
    link.path = target.rest.substr(0, target.rest.find('\0'));
    if (!target.isWhole || link.path.empty()) return std::nullopt;
  }
  for (auto& [flag, text] : kTexts)
    if (flags & flag) link.*text = reader.take(reader.number<uint16_t>());
  return reader.isWhole ? std::optional(link) : std::nullopt;
}

}  // namespace platform
