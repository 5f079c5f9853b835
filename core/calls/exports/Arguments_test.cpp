// What the exports answer to nonsense. The sanitizers see whether one touches what is not the caller's.

#include <array>
#include <deque>
#include <set>

#include "core/standin/SystemFixture.h"

namespace kiv {
namespace {

/// What a client may get wrong.
enum Nonsense {
  kNothing,         // all is 0 or null
  kUnknownHandle,   // but nothing besides
  kUnknownAndFull,  // everything is there, but no device of that handle; texts with a length lack their NUL
  kNegativeSizes,   // the same, but the sizes are -1
};

template <class Function>
struct Ignore;
template <class... Arguments>
struct Ignore<int(Arguments...)> {
  static int call(Arguments...) { return 0; }
};

/// Makes arguments of any type, and keeps what they point to.
class Maker {
public:
  explicit Maker(Nonsense nonsense) : nonsense_(nonsense) {}

  template <class Token, class Type = typename Token::Type>
  Type make() {
    constexpr LONG kSize = 8;
    using api::Travel;
    if constexpr (std::is_base_of_v<api::Handle, Token>) {
      return nonsense_ == kNothing ? 0 : 4711;
    } else if (nonsense_ <= kUnknownHandle) {
      return Type{};
    } else if constexpr (Token::kIsSize) {
      return nonsense_ == kNegativeSizes ? -1 : kSize;
    } else if constexpr (Token::kTravel == Travel::kNumber) {
      return kSize;
    } else if constexpr (Token::kTravel == Travel::kText || Token::kTravel == Travel::kNowhere) {
      return "x";
    } else if constexpr (std::is_function_v<std::remove_pointer_t<Type>>) {
      return Ignore<std::remove_pointer_t<Type>>::call;
    } else {
      return reinterpret_cast<Type>(blocks_.emplace_back(kSize, 'x').data());
    }
  }

private:
  const Nonsense nonsense_;
  std::deque<std::vector<char>> blocks_;
};

template <class Call, class... Tokens>
LONG callWith(const SystemLibrary& library, Nonsense nonsense, api::Call<Tokens...>*) {
  Maker maker(nonsense);
  return std::apply([&](auto... values) { return library.call<Call>(values...); },
                    std::tuple<typename Tokens::Type...>{maker.make<Tokens>()...});
}

using Codes = std::array<LONG, 4>;

const struct {
  Codes codes;  // in the order of Nonsense
  std::set<std::string> calls;
} kExpected[] = {
    {{0, 0, 0, 0}, {"KivInitialize", "KivUninitialize", "KivUninstall", "KivResume", "KivSuspend"}},
    {{1359, 1359, 1359, 1359}, {"KivInstall"}},
    {{2, 2, 2, 2}, {"KivAddMonitor"}},
    {{87, 87, 126, 126}, {"KivAddTransport", "KivRemoveTransport"}},
    {{87, 87, 0, 0},
     {"KivEnumPrinters", "KivEnumScanners", "KivEnumHids", "KivEnumWindowsScanners", "KivEnumWindowsHids",
      "KivGetClientId", "KivDiscovery", "KivSetClientInfo", "KivValidatePortName"}},
    {{87, 87, 1796, 1796}, {"KivEnumSpecificPrinter", "KivEnumSpecificScanner", "KivEnumSpecificHid"}},
    {{87, 87, 1, 87}, {"KivGetDiscoveryDefaults"}},
    {{87, 87, 1, 1}, {"KivSetDiscoveryDefaults"}},
    {{87, 87, 1168, 87}, {"KivGetHostInfo"}},
    {{87, 87, 87, 87}, {"KivSetHostInfo"}},
    {{6, 6, 6, 6},
     {"KivOpenPrinter", "KivClosePrinter", "KivEndJobPrinter", "KivUnregisterForAlertsPrinter",
      "KivUnregisterForNotificationsPrinter", "KivOpenScanner", "KivCloseScanner", "KivStartJobScanner",
      "KivEndJobScanner", "KivCancelJobScanner", "KivOpenHid", "KivCloseHid"}},
    {{6, 2, 2, 2}, {"KivDeletePrinter", "KivDeleteScanner", "KivDeleteHid"}},
    {{6, 0, 0, 0},
     {"KivCancelJobPrinter", "KivRegisterForAsyncDataScanner", "KivUnregisterForAsyncDataScanner",
      "KivUnregisterForReportsHid"}},
    {{6, 1, 6, 6}, {"KivRegisterForReportsHid"}},
    {{6, 87, 0, 0}, {"KivRegisterForNotificationsHid", "KivUnregisterForNotificationsHid"}},
    {{6, 87, 5, 87}, {"KivExchangeNpaPrinter"}},
    {{6, 87, 6, 87},
     {"KivWritePrinter", "KivGetCachePrinter", "KivSetByteArrayPrinter", "KivExchangeDataScanner"}},
    {{6, 87, 6, 6},
     {"KivStartJobPrinter", "KivSetStringPrinter", "KivSetLongPrinter", "KivRegisterForAlertsPrinter",
      "KivRegisterForNotificationsPrinter", "KivSetJobStringScanner", "KivSetJobLongScanner"}},
    {{87, 87, 6, 6}, {"KivGetCurrentStatePrinter", "KivGetCurrentStateScanner", "KivGetCurrentStateHid"}},
    {{6, 87, 1168, 87},
     {"KivGetStringPrinter", "KivGetWideStringPrinter", "KivGetByteArrayPrinter", "KivGetStringScanner",
      "KivGetStringHid"}},
    {{6, 87, 1168, 1168}, {"KivGetLongPrinter", "KivGetLongScanner"}},
    {{87, 87, 1168, 1168}, {"KivGetLongHid"}},
};

class ArgumentsTest : public SystemFixture {
protected:
  ArgumentsTest() { EXPECT_EQ(library_.call<api::KivInitialize>(), 0); }
  ~ArgumentsTest() override { EXPECT_EQ(library_.call<api::KivUninitialize>(), 0); }

  template <class Call>
  void expectCodes() {
    auto* description = static_cast<typename Call::Description*>(nullptr);
    Codes codes;
    for (Nonsense nonsense : {kNothing, kUnknownHandle, kUnknownAndFull, kNegativeSizes})
      codes[nonsense] = callWith<Call>(library_, nonsense, description);
    auto row = std::ranges::find_if(kExpected, [](auto& row) { return row.calls.contains(Call::kName); });
    ASSERT_NE(row, std::end(kExpected)) << Call::kName;
    EXPECT_EQ(codes, row->codes) << Call::kName;
  }

  const SystemLibrary library_;
};

TEST_F(ArgumentsTest, AllExportsAnswerToNonsense) {
#define KIV_EXPECT(function, ...) expectCodes<api::function>();
  KIV_ALL_CALLS(KIV_EXPECT)
#undef KIV_EXPECT
}

}  // namespace
}  // namespace kiv
