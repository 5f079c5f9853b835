#include "platform/base/SharedPlace.h"

#include <sys/stat.h>

#include <cstdio>
#include <filesystem>
#include <random>

namespace platform {

static bool isOfTrusted(const std::string& path, const std::string& computer) {
  struct stat found;
  return lstat(path.c_str(), &found) == 0 && isTrusted(found.st_uid, computer);
}

std::string placeToFind(const std::string& path, const std::string& computer) {
  if (isOfTrusted(path, computer)) return path;
  const std::string begin = path + "~~";
  std::error_code error;
  std::filesystem::directory_iterator entry(path.substr(0, path.rfind('/')), error), end;
  for (; !error && entry != end; entry.increment(error))
    if (const std::string& other = entry->path().native();
        other.starts_with(begin) && isOfTrusted(other, computer))
      return other;
  return path;
}

std::string placeToMake(const std::string& path) {
  const std::string place = placeToFind(path);
  struct stat found;
  const bool isTaken =
      lstat(place.c_str(), &found) == 0 && (S_ISDIR(found.st_mode) || !isTrusted(found.st_uid));
  if (!isTaken) return place;
  const std::string other = path + "~~" + std::to_string(std::random_device()());
  return rename(place.c_str(), other.c_str()) == 0 ? place : other;
}

}  // namespace platform
