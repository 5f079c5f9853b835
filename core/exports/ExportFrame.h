#pragma once
#include <algorithm>
#include <cstring>
#include <tuple>

#include "api/Calls.h"
#include "framework/Logger.h"
#include "protocols/PropertyDescriptors.h"

namespace kiv {

/// What all exports of the system library have in common: they refuse what is missing, let no exception out,
/// and trace both ends:
///
///   +KivGetStringPrinter(8193) clientId=7
///   -KivGetStringPrinter(8193) clientId=7 rc=0 key=<Name>Portname... value=USB001
///
///   return ExportFrame<api::KivOpenPrinter>::run(System::KivOpenPrinter, clientId, handle);
template <class Call, class = typename Call::Description>
class ExportFrame;

template <class Call, class... Tokens>
class ExportFrame<Call, api::Call<Tokens...>> {
public:
  using Function = typename Call::Function;

  static LONG run(Function* operation, typename Tokens::Type... values) {
    return ExportFrame(values...).trace([&] { return call(operation, values...); });
  }

  /// For exports that leave no trace of their own.
  static LONG call(Function* operation, typename Tokens::Type... values) {
    if (int code = Call::refuse(api::kSystem, values...)) return code;
    return guard([&] { return operation(values...); });
  }

private:
  explicit ExportFrame(typename Tokens::Type... values) : values_(values...) {}

  template <std::invocable Work>
  LONG trace(Work work) const {
    TraceScope trace(category::kServer, [this] { return begin(); });
    int code = work();
    // Requests that belong to the printer's own machinery end without a word.
    if (std::is_same_v<Call, api::KivExchangeNpaPrinter> && code == ERROR_ACCESS_DENIED) return code;
    if (trace.isActive()) guard([&] { trace.setResult(end(code)); });
    return code;
  }

  /// Visits the arguments in their order: visit(Token, its place).
  template <class Visit>
  void forEach(Visit visit) const {
    [&]<size_t... i>(std::index_sequence<i...>) {
      (visit(Tokens{}, std::integral_constant<size_t, i>()), ...);
    }
    (std::index_sequence_for<Tokens...>());
  }

  std::string begin() const {
    StringBuilder text(Call::kName);
    if constexpr (std::is_same_v<Call, api::KivEnumWindowsHids>)
      return (text << "(clientId=" << get<0>() << ", transport=" << get<1>() << ")").str();
    text << "(";
    forEach([&]<class Token>(Token, auto place) {
      if constexpr (std::is_base_of_v<api::Handle, Token>) text << get<place>();
    });
    text << ")";
    forEach([&]<class Token>(Token, auto place) {
      if constexpr (Token::kIsClient) text << " clientId=" << get<place>();
    });
    forEach([&]<class Token>(Token, auto place) {
      if constexpr (Token::kBegin != nullptr) text << Token::kBegin << get<place>();
    });
    return text.str();
  }

  std::string end(int code) const {
    StringBuilder text;
    text << code;
    if (code == ERROR_INVALID_PARAMETER || code == ERROR_INVALID_HANDLE) return text.str();
    constexpr auto isLast = []<class Token>(Token) { return std::is_same_v<Token, api::SpoolerJobId>; };
    for (bool last : {false, true})
      forEach([&]<class Token>(Token token, auto place) {
        if constexpr (Token::kEnd != nullptr)
          if (isLast(token) == last) show(text, token, place, code);
      });
    return text.str();
  }

  template <class Token, size_t i>
  void show(StringBuilder& text, Token, std::integral_constant<size_t, i> place, int code) const {
    using api::Travel;
    auto value = get<place>();
    if constexpr (Token::kTravel == Travel::kInOut) {
      if (code == ERROR_SUCCESS) text << Token::kEnd << *value;
    } else if constexpr (Token::kTravel == Travel::kBuffer) {
      // What a buffer holds after a failure is the caller's, and the length may be the one that is needed.
      if (code == ERROR_SUCCESS)
        text << Token::kEnd << showBytes(value, std::min(get<i + 1>(), *get<i + 2>()));
    } else if constexpr (Token::kTravel == Travel::kBytes) {
      bool isHidden = Token::kIsSecret && std::string(get<i - 1>()) == property::kPinNumber;
      text << Token::kEnd << (isHidden ? "****" : showBytes(value, get<i + 1>()));
    } else if constexpr (std::is_same_v<Token, api::Mask>) {
      text << Token::kEnd << toHexString(&value, sizeof value);
    } else {
      text << Token::kEnd << value;
    }
  }

  static std::string showBytes(const BYTE* bytes, LONG size) { return toHexString(bytes, size); }
  /// A text may end before its size, and below 1 it has just its NUL.
  static std::string showBytes(const char* text, LONG size) {
    return size < 1 ? std::string(text) : std::string(text, strnlen(text, static_cast<size_t>(size)));
  }
  static std::string showBytes(const char16_t* text, LONG size) {
    return toNarrowString(text, static_cast<size_t>(size) / sizeof(char16_t));
  }

  template <size_t i>
  auto get() const {
    return std::get<i>(values_);
  }

  const std::tuple<typename Tokens::Type...> values_;
};

}  // namespace kiv
