#pragma once
#include <gmock/gmock.h>

#include "worldmap/objects/testing/KindsRig.h"

namespace SlgGame {

// A test fails where it leaves a line in the log that it hasn't taken.
class KindsTest : public testing::Test, public KindsRig, public host::Tracked {
 protected:
  using KindsRig::KindsRig;
  void TearDown() override { EXPECT_EQ(log.Take(), ""); }

  template <class T>
  T* ShowAs(const Held<Message::MapObject>& record) {
    T* obj = dynamic_cast<T*>(Show(record));
    FinishLoads();
    return obj;
  }
  bool Logged(std::string_view part) { return log.Take().find(part) != std::string::npos; }
};

}  // namespace SlgGame
