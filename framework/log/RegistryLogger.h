#pragma once
#include "framework/base/Singleton.h"
#include "framework/log/BasicLogger.h"
#include "framework/log/CachedRegistryLong.h"
#include "framework/settings/LocalizedSettings.h"

namespace kiv {

/// The logger of every module: it writes its product's log, "<local id>.log", and has its switches in the
/// product's key "Logger". Nothing is written before "startLog" is set there, but errors.
class RegistryLogger : public BasicLogger {
public:
  RegistryLogger();

  void writeLine(const LogCategory& category, DWORD level, const char* text) override;
  void getSetting(const std::string& name, DWORD& value, DWORD otherwise) override;

private:
  void getStartLog(DWORD& value);
  bool isProductInstalled() const;

  LocalizedSettings settings_;
  Singleton<CachedRegistryLong> startLog_;
};

}  // namespace kiv
