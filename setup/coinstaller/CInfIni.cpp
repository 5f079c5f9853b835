/*
 * Wraps one INF handle of SetupAPI for lookups by section and key. Both queries go through find,
 * which traces a miss and also covers the state with no open file, so a failed reset needs no
 * extra check before a query.
 */
#include "setup/coinstaller/CInfIni.h"

#include "setup/coinstaller/Paths.h"
#include "setup/coinstaller/Trace.h"

namespace kiv {

bool CInfIni::reset(const std::string& path) {
  TraceFunction function("CInfIni::reset");
  // Closed first, so that a failure below leaves no file open rather than the old one.
  close();
  path_ = path;
  UINT errorLine = 0;
  // A missing file leaves errorLine at 0 and so takes the message without a line number.
  if (doesFileExist(path)) inf_ = SetupOpenInfFileA(path.c_str(), nullptr, INF_STYLE_WIN4, &errorLine);
  if (inf_ != INVALID_HANDLE_VALUE) return true;
  if (errorLine)
    trace(kCallFailure, "Failed to open inf %s, error reported on inf line %u", path.c_str(), errorLine);
  else
    trace(kCallFailure, "Failed to open inf %s", path.c_str());
  return false;
}

void CInfIni::close() {
  if (inf_ != INVALID_HANDLE_VALUE) SetupCloseInfFile(inf_);
  // Makes a second close harmless, as when the destructor follows a failed reset.
  inf_ = INVALID_HANDLE_VALUE;
}

bool CInfIni::find(const std::string& section, const std::string& key, INFCONTEXT& line) const {
  if (inf_ != INVALID_HANDLE_VALUE && SetupFindFirstLineA(inf_, section.c_str(), key.c_str(), &line))
    return true;
  trace(kCallFailure, "Unable to locate Section=%s/Key=%s in inf", section.c_str(), key.c_str());
  return false;
}

std::optional<std::string> CInfIni::getField(const std::string& section, const std::string& key,
                                             int index) const {
  TraceFunction function("CInfIni::getField");
  INFCONTEXT line;
  if (!find(section, key, line)) return std::nullopt;
  auto read = [&](LPSTR buffer, DWORD size, DWORD& needed) {
    return index < 0 ? SetupGetLineTextA(&line, nullptr, nullptr, nullptr, buffer, size, &needed)
                     : SetupGetStringFieldA(&line, static_cast<DWORD>(index), buffer, size, &needed);
  };
  DWORD size = 0;
  read(nullptr, 0, size);
  // Even an empty text needs room for its end, so 0 means that the query failed, as for an index
  // behind the last field.
  if (size == 0) {
    trace(kFailure, "Failed to retrieve the necessary size of buffer");
    return std::nullopt;
  }
  std::string text(size, '\0');
  // The size counts the closing null, so abc needs 4; c_str() cuts it off again.
  if (read(text.data(), size, size)) return text.c_str();
  if (index < 0)
    trace(kFailure, "Unable to retrieve line from inf");
  else
    trace(kCallFailure, "Unable to retrieve field from inf");
  return std::nullopt;
}

DWORD CInfIni::getNumFields(const std::string& section, const std::string& key) const {
  TraceFunction function("CInfIni::getNumFields");
  INFCONTEXT line;
  return find(section, key, line) ? SetupGetFieldCount(&line) : 0;
}

}  // namespace kiv
