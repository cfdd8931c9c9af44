#pragma once
#include <gmock/gmock.h>

#include "worldmap/objects/testing/ObjectsRig.h"

namespace SlgGame {

// A test fails where it leaves a line in the log that it hasn't taken.
class ObjectsTest : public testing::Test, public ObjectsRig, public host::Tracked {
 protected:
  using ObjectsRig::ObjectsRig;
  void TearDown() override { EXPECT_EQ(log.Take(), ""); }

  // Adds the word to `heard` whenever the slot is raised while the test runs, with its numbers: "deleted(5,200) ".
  template <class... Args>
  void Hear(Action<Args...>& slot, const std::string& word) {
    slot += {this, [this, word](Args... args) {
               std::string numbers;
               (
                   [&] {
                     if constexpr (std::is_arithmetic_v<Args>) numbers += Format(",{0}", args);
                   }(),
                   ...);
               heard += word + (numbers.empty() ? "" : "(" + numbers.substr(1) + ")") + " ";
             }};
  }
  std::string Heard() { return std::exchange(heard, ""); }
  bool Logged(std::string_view part) { return log.Take().find(part) != std::string::npos; }

  std::string heard;
};

}  // namespace SlgGame
