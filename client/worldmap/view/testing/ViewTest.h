#pragma once
#include <gtest/gtest.h>

#include "host/base/Format.h"
#include "worldmap/view/testing/ViewRig.h"

namespace Velkin::BigSceneFx {

// A test fails where it leaves a line in the log that it hasn't taken.
class ViewTest : public testing::Test, public ViewRig, public host::Tracked {
 protected:
  using ViewRig::ViewRig;
  void TearDown() override { EXPECT_EQ(log.Take(), ""); }

  // Adds the word to `heard` whenever it is called, with any arguments, while the test runs.
  template <class... Args>
  Func<void, Args...> Note(const std::string& word) {
    return {this, [this, word](Args...) { heard += word + " "; }};
  }
  std::string Heard() { return std::exchange(heard, ""); }
  bool Logged(std::string_view part) { return log.Take().find(part) != std::string::npos; }

  std::string heard;
};

inline testing::AssertionResult Near(const Vec3& actual, const Vec3& expected, float within = 0.01f) {
  if (glm::distance(actual, expected) <= within) return testing::AssertionSuccess();
  return testing::AssertionFailure() << Format("({0}, {1}, {2}) is not ({3}, {4}, {5})", actual.x, actual.y, actual.z, expected.x,
                                               expected.y, expected.z);
}

}  // namespace Velkin::BigSceneFx
