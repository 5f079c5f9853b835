#pragma once
#include <gmock/gmock.h>

#include "platform/computer/DeskWindow.h"

namespace kiv {

/// For tests: the dialog has these controls, and each of its texts has words: "text 123" is one that nobody has
/// written.
inline void expectControls(const platform::DeskWindow& dialog, const std::vector<int>& controls) {
  for (int control : controls) {
    ASSERT_TRUE(dialog.has(control)) << dialog.title() << ' ' << control;
    EXPECT_THAT(dialog.text(control), testing::Not(testing::ContainsRegex("text [0-9]"))) << control;
  }
  EXPECT_THAT(dialog.title(), testing::Not(testing::ContainsRegex("text [0-9]")));
}

}  // namespace kiv
