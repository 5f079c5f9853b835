/*
 * Hands each operation on a port to the function table of another print monitor, for narrow or
 * wide spoolers alike. open() stores the handle that the other operations pass on, so it has to
 * come first.
 */
#pragma once
#include "monitor/Families.h"
#include "monitor/OtherPort.h"

namespace kiv {

/// A port that is reached through the other monitor's table.
template <class Family>
class OtherPortOf final : public OtherPort {
public:
  using Table = typename Family::Table;

  // Keeps a reference to the table, which therefore has to outlive this object.
  OtherPortOf(HANDLE monitor, Table* table) : monitor_(monitor), table_(*table) {}

  BOOL open(const std::string& name) override {
    return Family::open(table_, monitor_, toWideString(name), &handle_);
  }
  BOOL startDoc(const std::u16string& printer, DWORD job, DWORD level, LPBYTE document) override {
    // The two families' tables take different character types, so only the fitting branch may be
    // compiled. The function wants writable text, hence a temporary that lives until the call
    // returns.
    if constexpr (Family::kIs9x)
      return table_.pfnStartDocPort(handle_, toNarrowString(printer).data(), job, level, document);
    else
      return table_.pfnStartDocPort(handle_, std::u16string(printer).data(), job, level, document);
  }
  BOOL write(LPBYTE data, DWORD size, LPDWORD written) override {
    return table_.pfnWritePort(handle_, data, size, written);
  }
  BOOL endDoc() override { return table_.pfnEndDocPort(handle_); }
  BOOL close() override { return table_.pfnClosePort(handle_); }
  HANDLE getHandle() const override { return handle_; }

private:
  const HANDLE monitor_;
  Table& table_;
  HANDLE handle_ = nullptr;
};

}  // namespace kiv
