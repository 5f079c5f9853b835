#pragma once
#include "api/CallText.h"

namespace kiv {

/// What the client library shows of a call: less than the system library, which has the rest.
struct ClientShown {
  static constexpr bool kNamesEmpty = true;
  template <class T, class... Others>
  static constexpr bool isAny = (std::is_same_v<T, Others> || ...);

  template <class Call>
  static constexpr bool kIdInside = false;
  template <class Call, class Token>
  static constexpr bool kBegin = isAny<Token, api::PortName, api::DeviceName>;
  template <class Call, class Token>
  static constexpr bool kEnd = isAny<Token, api::Transport, api::PortName, api::DeviceName, api::FoundHandle,
                                     api::Key, api::Cache, api::TextBuffer, api::ByteBuffer> ||
                               (isAny<Call, api::KivSetClientInfo> && isAny<Token, api::Text>) ||
                               (isAny<Call, api::KivGetLongPrinter> && isAny<Token, api::FoundNumber>);
};

/// The texts with which the client library traces a call. Those who read logs know the few that are out of line.
template <class Call>
class ClientText : api::CallText<Call, ClientShown> {
  using Regular = api::CallText<Call, ClientShown>;
  template <class... Calls>
  static constexpr bool kIs = ClientShown::isAny<Call, Calls...>;

public:
  using Regular::Regular;

  std::string begin() const {
    if constexpr (kIs<api::KivGetDiscoveryDefaults>)
      return "KivGetDiscoveryDefaults(clientId=" + std::to_string(this->template get<0>());
    else if constexpr (kIs<api::KivValidatePortName>)
      return "KivValidataPortNamer() clientId=" + std::to_string(this->template get<0>());
    else
      return Regular::begin();
  }

  /// For a call that was refused here, with this code. An empty text is no result.
  static std::string refusal(LONG code) {
    return kIs<api::KivGetLongPrinter, api::KivSetByteArrayPrinter> ? "" : std::to_string(code);
  }

  std::string end(LONG code) const {
    std::string outcome = Regular::outcome(code);
    if constexpr (kIs<api::KivRegisterForAsyncDataScanner>)
      outcome = " mask=" + std::to_string(this->template get<2>());
    if constexpr (kIs<api::KivGetCurrentStateHid>)
      outcome = " state=0x" + StringBuilder(static_cast<DWORD>(*this->template get<2>()), 16).str();
    if (kIs<api::KivGetCurrentStateScanner>) return "";
    return outcome.empty() ? std::to_string(code) : std::to_string(static_cast<DWORD>(code)) + outcome;
  }
};

}  // namespace kiv
