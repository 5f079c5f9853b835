/*
 * Turns a double or a text into an int, and a text into a truth value; a text is tried as a number
 * first and as a word second.
 */
#include "protocols/xml/DataElem.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "framework/base/Exception.h"
#include "protocols/bytes/StringToi.h"

namespace kiv {
namespace {

bool isOneOf(std::string value, std::initializer_list<const char*> words) {
  for (char& c : value) c = static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
  return std::find(words.begin(), words.end(), value) != words.end();
}

}  // namespace

int DoubleElem::intValue() const {
  using Limits = std::numeric_limits<int>;
  // A NaN passes through clamp unchanged, and casting it to int is undefined.
  if (std::isnan(value_)) return 0;
  return static_cast<int>(std::clamp<double>(value_, Limits::min(), Limits::max()));
}

int StringElem::intValue() const {
  try {
    return StringToi(value_);
  } catch (const Win32Exception&) {
    // "Yes" gets here, since StringToi refuses it, and becomes 1.
    if (booleanValue()) return 1;
    if (isOneOf(value_, {"false", "n", "no"})) return 0;
    throw Win32Exception("StringElem::intValue: convert to integer" + value_, 0);
  }
}

bool StringElem::booleanValue() const {
  return isOneOf(value_, {"true", "y", "yes"});
}

}  // namespace kiv
