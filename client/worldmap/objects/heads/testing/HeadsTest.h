#pragma once
#include <gmock/gmock.h>

#include "worldmap/objects/heads/testing/HeadsRig.h"

namespace SlgGame {

// A test fails where it leaves a line in the log that it hasn't taken.
class HeadsTest : public testing::Test, public HeadsRig, public host::Tracked {
 protected:
  using HeadsRig::HeadsRig;
  void TearDown() override { EXPECT_EQ(log.Take(), ""); }

  template <class T>
  T* ShowAs(const Held<Message::MapObject>& record) {
    return dynamic_cast<T*>(Show(record));
  }
  bool Logged(std::string_view part) { return log.Take().find(part) != std::string::npos; }
};

}  // namespace SlgGame
