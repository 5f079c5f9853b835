// Each window and each button reads its options with a reader of its own, anew whenever it paints.

#include "measure/Bench.h"
#include "ui/util/options/PlayedOptions.h"
#include "ui/util/options/QnlProduct.h"

namespace {

constexpr int kLookUps = 10'000;

kiv::OutsideLibrary library;
DWORD found;

Bench lookUp(
    "options/read", "look 10,000 options up, each with a reader of its own",
    [] {
      for (int i = 0; i < kLookUps; ++i) found += kiv::QnlProduct().getNumber("IDO_SUPPORT_E2E");
    },
    "find them in the library",
    [] {
      HMODULE module = GetModuleHandleA("vrkawvtr.dll");
      for (int i = 0; i < kLookUps; ++i)
        found += FindResourceA(module, "IDO_SUPPORT_E2E", RT_RCDATA) != nullptr;
    },
    [] { library = kiv::PlayedOptions().load(); }, [] { library = {}; });

}  // namespace
