#include "ui/framework/FrameMgr.h"

#include "ui/framework/UIControllerList.h"
#include "ui/framework/UITest.h"

using namespace VlkGame;
using host::GameObject;

namespace {

// Notes what happens to it.
class TestUI : public UILogicBase {
 public:
  static std::string heard;
  void OnShow(const std::any& param) override {
    auto* text = std::any_cast<const char*>(&param);
    heard += "+" + Frame->Name() + (text ? "(" + std::string(*text) + ")" : "") + " ";
    UILogicBase::OnShow(param);
  }
  void OnHide() override {
    heard += "-" + Frame->Name() + " ";
    UILogicBase::OnHide();
  }
};
std::string TestUI::heard;
REGISTER_UI("A.prefab", TestUI);
REGISTER_UI("B.prefab", TestUI);
REGISTER_UI("C.prefab", TestUI);

class Frames : public UITest {
 protected:
  void SetUp() override {
    UITest::SetUp();
    Template("A.prefab", 100), Template("B.prefab", 200), Template("C.prefab", 300);
  }
  std::string Heard() { return std::exchange(TestUI::heard, ""); }
};

TEST_F(Frames, OpenersComeBackOneByOne) {
  UILogicBase* a = UI::ShowUI("A.prefab");
  a->ShowFrameByPanel("B.prefab", {}, "back");
  EXPECT_EQ(Heard(), "+A +B -A ");
  UI::GetFrame("B.prefab")->LogicHandler()->ShowFrameByPanel("C.prefab");
  EXPECT_EQ(Heard(), "+C -B ");
  EXPECT_EQ(frames.VisibleFrames(), std::vector<std::string>{"C.prefab"});
  UI::HideUI("C.prefab");
  EXPECT_EQ(Heard(), "-C +B ");
  UI::HideUI("B.prefab");
  EXPECT_EQ(Heard(), "-B +A(back) ");
}

}  // namespace
