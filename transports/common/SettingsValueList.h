#pragma once
#include <string>
#include <vector>

namespace kiv {

/// Numbers that the product's settings allow or refuse, in tag texts:
///
///   <EndpointAddress>129</EndpointAddress><EndpointAddress>2</EndpointAddress>
///
/// Used by one thread at a time.
class SettingsValueList {
public:
  /// Where the texts are: in the value of that name under the key, or, without a value name, in the names of
  /// all values there.
  struct Source {
    std::string key;
    std::string valueName;
    std::string tag;
  };

  /// `allows` says what the numbers in the list are. It starts empty.
  SettingsValueList(bool allows, Source source);
  virtual ~SettingsValueList() = default;

  /// An empty list accepts every number.
  virtual bool accepts(int number) const;
  /// Adds what the settings have.
  virtual void load();

  void clearValues() { values_.clear(); }
  void addValue(int number);

private:
  void addValues(const std::string& text);

  const bool allows_;
  const Source source_;
  std::vector<int> values_;
};

}  // namespace kiv
