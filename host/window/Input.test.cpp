#include "host/window/Input.h"

#include <gtest/gtest.h>

#include "host/objects/Loop.h"

using namespace host;

namespace {

// Each finger as ID and first letter of its phase, then the mouse button: "d" pressed, "h" held, "u" released.
std::string Frame() {
  Loop::Run(1);
  std::string text;
  for (int i = 0; i < Input::TouchCount(); ++i)
    text += std::to_string(Input::GetTouch(i).fingerId) + "BMSEC"[int(Input::GetTouch(i).phase)];
  text += Input::MouseButtonDown(0) ? " d" : "";
  text += Input::MouseButton(0) ? " h" : "";
  return text + (Input::MouseButtonUp(0) ? " u" : "");
}

class InputTest : public testing::Test {
 protected:
  InputTest() { LetGo(); }
  ~InputTest() override { LetGo(); }
  static void LetGo() {
    Input::Reset();
    Loop::Run(2);
  }
};

}  // namespace

TEST_F(InputTest, FingersAreFollowedAndTheFirstMovesTheMouse) {
  Input::SendTouch(7, TouchPhase::Began, {10, 20});
  EXPECT_EQ(Frame(), "7B d h");
  EXPECT_EQ(Input::MousePosition(), Vec2(10, 20));
  EXPECT_EQ(Frame(), "7S h");
  Input::SendTouch(7, TouchPhase::Moved, {12, 20});
  Input::SendTouch(7, TouchPhase::Moved, {15, 24});
  Input::SendTouch(8, TouchPhase::Began, {50, 50});
  EXPECT_EQ(Frame(), "7M8B h");
  EXPECT_EQ(Input::GetTouch(0).deltaPosition, Vec2(5, 4));
  EXPECT_EQ(Input::GetTouch(0).rawPosition, Vec2(10, 20));
  EXPECT_EQ(Input::MousePosition(), Vec2(15, 24));
  Input::SendTouch(7, TouchPhase::Ended, {15, 24});
  EXPECT_EQ(Frame(), "7E8S u");
  EXPECT_EQ(Frame(), "8S") << "the second finger doesn't become the mouse";
}

TEST_F(InputTest, FastTapsAndKeysShowInFramesOfTheirOwn) {
  for (int tap = 0; tap < 2; ++tap) {
    Input::SendTouch(1, TouchPhase::Began, {1, 1});
    Input::SendTouch(1, TouchPhase::Ended, {1, 1});
  }
  EXPECT_EQ(Frame(), "1B d h");
  EXPECT_EQ(Frame(), "1E u");
  EXPECT_EQ(Frame(), "1B d h");
  EXPECT_EQ(Frame(), "1E u");
  EXPECT_EQ(Frame(), "");

  Input::SendKey(Key::Back, true);
  Input::SendKey(Key::Back, false);
  Input::SendText("é");
  Input::SendText("\b");
  Frame();
  EXPECT_TRUE(Input::KeyDown(Key::Escape) && Input::GetKey(Key::Escape) && !Input::KeyUp(Key::Escape));
  EXPECT_EQ(Input::Text(), "") << "what came later is told later";
  Frame();
  EXPECT_TRUE(Input::KeyUp(Key::Escape) && !Input::GetKey(Key::Escape) && !Input::KeyDown(Key::Escape));
  EXPECT_EQ(Input::Text(), "é\b");
  Frame();
  EXPECT_FALSE(Input::KeyUp(Key::Escape));
  EXPECT_EQ(Input::Text(), "");
}

TEST_F(InputTest, ASlowFrameTakesAllThatIsWritten) {
  auto press = [](Key key, const char* text = "") {
    Input::SendKey(key, true);
    if (*text) Input::SendText(text);
    Input::SendKey(key, false);
  };
  press(Key::A, "a");
  press(Key::L, "l");
  press(Key::L, "l");
  press(Key::Left);
  press(Key::O, "o");
  Frame();
  EXPECT_EQ(Input::Text(), "all");
  EXPECT_FALSE(Input::KeyDown(Key::Left)) << "it would move before the letters come";
  Frame();
  EXPECT_TRUE(Input::KeyDown(Key::Left) && Input::Text().empty());
  Input::SendTouch(1, TouchPhase::Began, {1, 1});
  EXPECT_EQ(Frame(), "") << "the tap may lead to another field";
  EXPECT_EQ(Input::Text(), "o");
  EXPECT_EQ(Frame(), "1B d h");
  EXPECT_EQ(Input::Text(), "");
  Input::Reset();
  Frame();
  Frame();

  Input::SendText("\n");
  press(Key::Return);
  press(Key::A, "a");  // as the window tells it
  Frame();
  EXPECT_EQ(Input::Text(), "\n") << "it may lead to another field, too";
  for (int i = 0; i < 2; ++i) Frame();
  EXPECT_EQ(Input::Text(), "a");
  Frame();

  Input::SendKey(Key::Control, true);
  Frame();
  press(Key::A);
  press(Key::X);
  Input::SendKey(Key::Control, false);
  Frame();
  EXPECT_TRUE(Input::KeyDown(Key::A) && !Input::KeyDown(Key::X)) << "it would cut before all is selected";
  Frame();
  EXPECT_TRUE(Input::KeyDown(Key::X) && Input::GetKey(Key::Control));
  Frame();
  EXPECT_TRUE(Input::KeyUp(Key::Control) && !Input::KeyDown(Key::X));
}

TEST_F(InputTest, ASlowFrameKeepsThePlacesOfPressAndRelease) {
  Input::SendMouseMove({10, 10});
  Input::SendMouseButton(0, true);
  Input::SendMouseMove({50, 10});
  Input::SendMouseMove({90, 10});
  Input::SendMouseButton(0, false);
  Input::SendMouseMove({200, 10});
  for (auto [buttons, x] : {std::pair{" d h", 10}, {" u", 90}, {"", 200}}) {
    EXPECT_EQ(Frame(), buttons);
    EXPECT_EQ(Input::MousePosition().x, x);
  }
}

TEST_F(InputTest, LosingTheFocusEndsWhatIsHeld) {
  Input::SendTouch(1, TouchPhase::Began, {1, 1});
  Input::SendKey(Key::W, true);
  Frame();
  Input::Reset();
  EXPECT_EQ(Frame(), "1C u");
  EXPECT_TRUE(Input::KeyUp(Key::W));
  EXPECT_EQ(Frame(), "");
}
