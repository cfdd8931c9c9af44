#pragma once
// For tests of several screens: A, B and C, each over the one before, which note what happens to them.
#include "ui/framework/UITest.h"
#include "ui/widgets/tween/TweenLook.h"
#include "ui/widgets/tween/TweenPlace.h"

namespace VlkGame {

// +A it shows, =A it was asked for again, -A it hides, !A it hears of a new language, ~A it is gone.
class NotedUI : public UILogicBase {
 public:
  static inline std::string heard, closesItself;  // the second is a screen's name
  static inline bool fails = false;
  static UILogicBase* New() { return new NotedUI; }

  void OnInit() override {
    if (fails) throw std::runtime_error("oops");
    NeedUpdateByFrame = true;
  }
  void OnShow(const std::any& param) override {
    auto* text = std::any_cast<const char*>(&param);
    heard += "+" + Frame->Name() + (text ? "(" + std::string(*text) + ")" : "") + " ";
    UILogicBase::OnShow(param);
    if (closesItself == Frame->Name()) CloseFrame();
  }
  void OnShowAgain(const std::any&) override { heard += "=" + Frame->Name() + " "; }
  void OnHide() override {
    heard += "-" + Frame->Name() + " ";
    UILogicBase::OnHide();
  }
  void OnLanguageChanged() override { heard += "!" + Frame->Name() + " "; }
  void Update() override { ++updates; }
  void Dispose() override { heard += "~" + Frame->Name() + " "; }

  int updates = 0;
};

class FramesTest : public UITest, public host::Tracked {
 protected:
  using Style = VkGUI::UITweener::Style;
  using Names = std::vector<std::string>;

  void SetUp() override {
    UITest::SetUp();
    a = Template("A.prefab", 100);
    b = Template("B.prefab", 200);
    c = Template("C.prefab", 300);
  }
  void TearDown() override {
    UITest::TearDown();
    Heard();
    NotedUI::closesItself = "";
  }

  static std::string Heard() { return std::exchange(NotedUI::heard, ""); }
  static host::Canvas* CanvasOf(const char* name) { return UI::GetFrame(name)->Canvas(); }
  static UILogicBase* Logic(const char* name) { return UI::GetFrame(name)->LogicHandler(); }
  static void Preload(const char* name) { UI::ShowUI(name, {}, {}, true, true, true); }
  // Hooks end with the test.
  void Note(UI::NameAction& hook, const char* word) {
    hook += {this, [word](const std::string&) { NotedUI::heard += std::string(word) + " "; }};
  }
  void Once(UI::NameAction& hook, std::function<void(const std::string&)> act) {
    hook += {this, [act, done = false](const std::string& name) mutable {
               if (!std::exchange(done, true)) act(name);
             }};
  }
  template <class Tween>
  static Tween* AddTween(GameObject* node, Style style, float duration) {
    auto* tween = node->AddComponent<Tween>();
    tween->style = style;
    tween->duration = duration;
    return tween;
  }
  // Fades the node in when its screen shows, and out when it hides.
  static void AddFades(GameObject* node, float in, float out) {
    node->AddComponent<host::CanvasGroup>();
    for (Style style : {Style::OnShow, Style::OnHide}) {
      auto* fade = AddTween<VkGUI::TweenAlpha>(node, style, style == Style::OnShow ? in : out);
      fade->from = style == Style::OnHide;
      fade->to = style == Style::OnShow;
    }
  }
  static float AlphaOf(const Frame* frame) { return frame->gameObject()->GetComponent<host::CanvasGroup>()->Alpha(); }

  GameObject *a = nullptr, *b = nullptr, *c = nullptr;

 private:
  const UILogicFact::Registration logics_[4] = {
      {"A.prefab", &NotedUI::New}, {"B.prefab", &NotedUI::New}, {"C.prefab", &NotedUI::New}, {"Loaded.prefab", &NotedUI::New}};
};

}  // namespace VlkGame
