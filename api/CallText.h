#pragma once
#include <algorithm>
#include <tuple>

#include "api/Calls.h"
#include "framework/base/StringBuilder.h"
#include "protocols/properties/PropertyDescriptors.h"

namespace kiv::api {

/// What the system library shows of a call: all that has a name.
struct EverythingShown {
  /// Whether what a failed call has not filled is still named, with nothing behind it.
  static constexpr bool kNamesEmpty = false;
  /// For a call whose trace begins in a way of its own: "(clientId=7, ..." instead of "() clientId=7".
  template <class Call>
  static constexpr bool kIdInside = std::is_same_v<Call, KivEnumWindowsHids>;
  template <class Call, class Token>
  static constexpr bool kBegin = Token::kBegin != nullptr;
  template <class Call, class Token>
  static constexpr bool kEnd = Token::kEnd != nullptr;
};

/// The texts with which a library traces a call, made from its description:
///
///   KivGetStringPrinter(8193) clientId=7                      begin()
///   0 key=<Name>Portname... value=USB001                      end(0)
///
/// `Shown` says which arguments are in them.
template <class Call, class Shown = EverythingShown, class = typename Call::Description>
class CallText;

template <class Call, class Shown, class... Tokens>
class CallText<Call, Shown, api::Call<Tokens...>> {
public:
  explicit CallText(typename Tokens::Type... values) : values_(values...) {}

  std::string begin() const {
    StringBuilder text(Call::kName);
    if constexpr (Shown::template kIdInside<Call>)
      return (text << "(clientId=" << get<0>() << ", transport=" << get<1>() << ")").str();
    text << "(";
    forEach([&]<class Token>(Token, auto place) {
      if constexpr (std::is_base_of_v<Handle, Token>) text << get<place>();
    });
    text << ")";
    forEach([&]<class Token>(Token, auto place) {
      if constexpr (Token::kIsClient) text << " clientId=" << get<place>();
    });
    forEach([&]<class Token>(Token, auto place) {
      if constexpr (Shown::template kBegin<Call, Token>) text << Token::kBegin << get<place>();
    });
    return text.str();
  }

  std::string end(int code) const {
    bool isRefused = code == ERROR_INVALID_PARAMETER || code == ERROR_INVALID_HANDLE;
    return std::to_string(code) + (isRefused ? "" : outcome(code));
  }

  /// What stands behind the code. Only for a call that has all its arguments.
  std::string outcome(int code) const {
    StringBuilder text;
    constexpr auto isLast = []<class Token>(Token) { return std::is_same_v<Token, SpoolerJobId>; };
    for (bool last : {false, true})
      forEach([&]<class Token>(Token token, auto place) {
        if constexpr (Shown::template kEnd<Call, Token>)
          if (isLast(token) == last) show(text, token, place, code);
      });
    return text.str();
  }

  template <size_t i>
  auto get() const {
    return std::get<i>(values_);
  }

private:
  /// Visits the arguments in their order: visit(Token, its place).
  template <class Visit>
  void forEach(Visit visit) const {
    [&]<size_t... i>(std::index_sequence<i...>) {
      (visit(Tokens{}, std::integral_constant<size_t, i>()), ...);
    }
    (std::index_sequence_for<Tokens...>());
  }

  template <class Token, size_t i>
  void show(StringBuilder& text, Token, std::integral_constant<size_t, i> place, int code) const {
    auto value = get<place>();
    if constexpr (Token::kTravel == Travel::kInOut) {
      if (code == ERROR_SUCCESS)
        text << Token::kEnd << *value;
      else if (Shown::kNamesEmpty)
        text << Token::kEnd;
    } else if constexpr (Token::kTravel == Travel::kBuffer) {
      // What a buffer holds after a failure is the caller's, and the length may be the one that is needed.
      if (code != ERROR_SUCCESS) {
        if (Shown::kNamesEmpty) text << Token::kEnd;
        return;
      }
      LONG size = std::min(get<i + 1>(), *get<i + 2>());
      text << Token::kEnd;
      // A transport's defaults may be something else than a text.
      if constexpr (std::is_same_v<Token, DefaultsBuffer>)
        text << toHexString(value, size);
      else
        text << showBytes(value, size);
    } else if constexpr (Token::kTravel == Travel::kBytes) {
      bool isHidden = Token::kIsSecret && std::string(get<i - 1>()) == property::kPinNumber;
      text << Token::kEnd << (isHidden ? "****" : showBytes(value, get<i + 1>()));
    } else if constexpr (std::is_same_v<Token, Mask>) {
      text << Token::kEnd << toHexString(&value, sizeof value);
    } else {
      text << Token::kEnd << value;
    }
  }

  static std::string showBytes(const BYTE* bytes, LONG size) { return toHexString(bytes, size); }
  static std::string showBytes(const char* text, LONG size) { return readText(text, size); }
  static std::string showBytes(const char16_t* text, LONG size) {
    return toNarrowString(text, static_cast<size_t>(size) / sizeof(char16_t));
  }

  const std::tuple<typename Tokens::Type...> values_;
};

}  // namespace kiv::api
