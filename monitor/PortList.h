#pragma once
#include <winspool.h>

#include <cstring>

#include <string>
#include <vector>

#include "monitor/Families.h"

namespace kiv {

/// The names of the ports that the spooler lists: a first question has all devices looked for.
std::vector<std::string> getListedPorts(const char* family, const FamilyTexts& texts, bool is9x);

/// Lays a list down in the spooler's buffer: the records from its begin on, their texts from its end backwards.
///
///   | record | record | ...        | text | text |
template <class Family>
class PortListWriter {
  using Character = typename Family::Character;
  using Record1 = std::conditional_t<Family::kIs9x, PORT_INFO_1A, PORT_INFO_1W>;
  using Record2 = std::conditional_t<Family::kIs9x, PORT_INFO_2A, PORT_INFO_2W>;
  using Text = std::basic_string<Character>;

public:
  PortListWriter(const std::vector<std::string>& names, const std::string& monitor,
                 const std::string& description)
      : monitor_(convert(monitor)), description_(convert(description)) {
    for (const std::string& name : names) names_.push_back(convert(name));
  }

  DWORD getSize(DWORD level) const {
    size_t size = 0;
    for (const Text& name : names_) {
      if (level == 1) size += sizeof(Record1) + sizeOf(name);
      if (level == 2) size += sizeof(Record2) + sizeOf(name) + sizeOf(monitor_) + sizeOf(description_);
    }
    return static_cast<DWORD>(size);
  }

  /// Answers the number of records.
  DWORD write(DWORD level, LPBYTE buffer, DWORD size) const {
    end_ = buffer + size / sizeof(Character) * sizeof(Character);
    for (size_t i = 0; i < names_.size(); ++i) {
      if (level == 1) {
        Record1* record = reinterpret_cast<Record1*>(buffer) + i;
        record->pName = place(names_[i]);
      } else {
        Record2* record = reinterpret_cast<Record2*>(buffer) + i;
        record->pPortName = place(names_[i]);
        record->pMonitorName = place(monitor_);
        record->pDescription = place(description_);
        record->fPortType = PORT_TYPE_WRITE | PORT_TYPE_READ;
      }
    }
    return static_cast<DWORD>(names_.size());
  }

private:
  static Text convert(const std::string& text) {
    if constexpr (Family::kIs9x)
      return text;
    else
      return toWideString(text);
  }
  static size_t sizeOf(const Text& text) { return (text.size() + 1) * sizeof(Character); }
  Character* place(const Text& text) const {
    end_ -= sizeOf(text);
    memcpy(end_, text.c_str(), sizeOf(text));
    return reinterpret_cast<Character*>(end_);
  }

  std::vector<Text> names_;
  const Text monitor_, description_;
  mutable LPBYTE end_ = nullptr;
};

}  // namespace kiv
