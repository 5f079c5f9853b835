#pragma once
#include <string>
#include <vector>

#include "framework/base/Data.h"
#include "framework/settings/Brand.h"

namespace kiv {

/// Typed values below a root key, in the product's own part of it or in the one that all products share (see
/// KeySelector); sub keys are relative to that part. Failures become the thread's last error and a false
/// answer. It keeps nothing open: make one where a value is needed.
class RegistrySettings {
public:
  /// The root ends in "\". Without a local id, every selector means the root itself.
  RegistrySettings(std::string root, const std::string& localId);
  virtual ~RegistrySettings() = default;

  // With a default: what is missing, key or value, is created with it, so that the registry shows every
  // switch that was ever asked for. Only when the root is missing they answer false and create nothing.

  /// Appends to the out value.
  virtual bool getBinaryDefault(const std::string& subKey, const std::string& name, Data& value,
                                const Data& otherwise, int selector);
  virtual bool getBinary(const std::string& subKey, const std::string& name, Data& value, int selector);
  virtual bool getLongDefault(const std::string& subKey, const std::string& name, DWORD& value,
                              DWORD otherwise, int selector);
  virtual bool getLong(const std::string& subKey, const std::string& name, DWORD& value, int selector);
  virtual bool getStringDefault(const std::string& subKey, const std::string& name, std::string& value,
                                const std::string& otherwise, int selector);
  virtual bool getString(const std::string& subKey, const std::string& name, std::string& value,
                         int selector);

  virtual bool setString(const std::string& subKey, const std::string& name, const std::string& value,
                         int selector);
  virtual bool setLong(const std::string& subKey, const std::string& name, DWORD value, int selector);
  virtual bool getValueNames(const std::string& subKey, std::vector<std::string>& names, int selector);
  /// With all below it. Raises when there is no such key.
  virtual bool deleteKey(const std::string& subKey, int selector);
  /// Answers 0, also when there is no such value, or the code of the failure.
  virtual int deleteValue(const std::string& subKey, const std::string& name, int selector);
  /// The uninstallation of the product. Answers whether it was the last one, and the shared parts went with
  /// it. Raises what the registry refuses.
  virtual bool deleteProductKeys();
  virtual std::string keyPath(int selector) const;

protected:
  /// Whether any product of the brand is left.
  bool hasProducts() const;

  std::string root_;

private:
  std::string localId_;  // ends in "\", too, when there is one
};

}  // namespace kiv
