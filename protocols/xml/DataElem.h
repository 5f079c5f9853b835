#pragma once
#include <concepts>
#include <vector>

#include "protocols/xml/TerminalElem.h"

namespace kiv {

/// A leaf whose value never changes.
class DataElem : public TerminalElem {
public:
  std::string toString() const override { return ": " + stringValue(); }
  bool isA(std::string_view type) const override { return type == "DataElem" || TerminalElem::isA(type); }
};

template <class Derived>
class ValueElem : public ElementOf<Derived, DataElem> {
public:
  std::unique_ptr<Element> copy() const override {
    return std::make_unique<Derived>(static_cast<const Derived&>(*this));
  }
  std::unique_ptr<Element> clone() const override { return copy(); }
};

class IntegerElem : public ValueElem<IntegerElem> {
public:
  static constexpr char kName[] = "IntegerElem";

  explicit IntegerElem(int value) : value_(value) {}
  std::string stringValue() const override { return std::to_string(value_); }
  int intValue() const override { return value_; }
  bool booleanValue() const override { return value_ != 0; }

private:
  int value_;
};

class DoubleElem : public ValueElem<DoubleElem> {
public:
  static constexpr char kName[] = "DoubleElem";

  explicit DoubleElem(double value) : value_(value) {}
  double doubleValue() const { return value_; }
  /// In single precision.
  std::string stringValue() const override { return std::to_string(static_cast<float>(value_)); }
  /// Toward zero, and no further than the limits of an int; 0 for what is no number.
  int intValue() const override;
  bool booleanValue() const override { return value_ != 0; }

private:
  double value_;
};

class StringElem : public ValueElem<StringElem> {
public:
  static constexpr char kName[] = "StringElem";

  explicit StringElem(std::string value, std::string encoding = "")
      : value_(std::move(value)), encoding_(std::move(encoding)) {}
  const std::string& encoding() const { return encoding_; }
  std::string stringValue() const override { return value_; }
  /// A number as StringToi reads it, or 1 and 0 for "true", "y", "yes" and "false", "n", "no" in any case.
  int intValue() const override;
  bool booleanValue() const override;

private:
  std::string value_;
  std::string encoding_;
};

class BooleanElem : public ValueElem<BooleanElem> {
public:
  static constexpr char kName[] = "BooleanElem";

  /// Nothing but a truth value: a character string would silently be taken for true.
  explicit BooleanElem(std::same_as<bool> auto value) : value_(value) {}
  /// True for "true", "yes" and "y" in any case.
  explicit BooleanElem(const std::string& text) : value_(StringElem(text).booleanValue()) {}
  std::string stringValue() const override { return value_ ? "true" : "false"; }
  int intValue() const override { return value_; }
  bool booleanValue() const override { return value_; }

private:
  bool value_;
};

class BinaryElem : public ValueElem<BinaryElem> {
public:
  static constexpr char kName[] = "BinaryElem";

  BinaryElem(const BYTE* bytes, size_t length) : bytes_(bytes, bytes + length) {}
  const BYTE* binaryValue() const override { return bytes_.data(); }
  size_t binaryLength() const override { return bytes_.size(); }
  std::string stringValue() const override { refuse("BinaryElem::stringValue"); }
  int intValue() const override { refuse("BinaryElem::intValue"); }
  bool booleanValue() const override { refuse("BinaryElem::booleanValue"); }
  std::string toString() const override { return kName; }

private:
  std::vector<BYTE> bytes_;
};

class NullElem : public ValueElem<NullElem> {
public:
  static constexpr char kName[] = "NullElem";

  std::string stringValue() const override { return ""; }
  int intValue() const override { refuse("NullElem::intValue"); }
  bool booleanValue() const override { return false; }
  std::string toString() const override { return ":NULL"; }
};

}  // namespace kiv
