#pragma once
#include <setupapi.h>

#include <optional>
#include <string>

namespace kiv {

/// Reads an INF file. Used by one thread.
class CInfIni {
public:
  CInfIni() = default;
  explicit CInfIni(const std::string& path) { reset(path); }
  ~CInfIni() { close(); }
  CInfIni(const CInfIni&) = delete;
  CInfIni& operator=(const CInfIni&) = delete;

  /// Opens another file; false when it is not there or no such file. Then none is open, and nothing is found.
  bool reset(const std::string& path);

  // Of the first line of the section with that key:

  /// 0 is the key itself, 1 the first field, a negative index the whole line.
  std::optional<std::string> getField(const std::string& section, const std::string& key, int index) const;
  /// 0 also when there is no such line.
  DWORD getNumFields(const std::string& section, const std::string& key) const;

private:
  void close();
  bool find(const std::string& section, const std::string& key, INFCONTEXT& line) const;

  std::string path_;
  HINF inf_ = INVALID_HANDLE_VALUE;
};

}  // namespace kiv
