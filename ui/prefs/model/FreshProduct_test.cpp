#include <gtest/gtest.h>

#include <memory>

#include "ui/prefs/Preferences.h"

namespace kiv {
namespace {

/// Each test may be about another product. What is compiled into this program would keep that of the first one.
struct FreshProduct : testing::EmptyTestEventListener {
  void OnTestEnd(const testing::TestInfo&) override {
    std::destroy_at(&preferences());
    std::construct_at(&preferences());
  }
};
const bool isListening = (testing::UnitTest::GetInstance()->listeners().Append(new FreshProduct), true);

}  // namespace
}  // namespace kiv
