/*
 * Takes a small screen through opening, hiding and tapping and checks what its controls do
 * meanwhile: binding, show and hide calls, clicks, tweens and updates. Controls::SetUp builds the
 * template of the screen, and tests that need tweens add them to node before Open() shows it. The
 * test controls write what reaches them into one string, and Heard() hands it over and empties it,
 * so the text is a transcript in order. Further tests cover node lookup by id, colours, least
 * sizes and controls whose node is gone.
 */
#include "ui/framework/GameUIComponent.h"

#include "host/canvas/LayoutElement.h"
#include "ui/framework/UIControllerBinding.h"
#include "ui/framework/UIControllerList.h"
#include "ui/framework/UITest.h"
#include "ui/framework/UIUtils.h"
#include "ui/framework/VlkGuiExtensions.h"
#include "ui/framework/controls/GameTextComponent.h"
#include "ui/widgets/tween/TweenPlace.h"
#include "util/SysUtil.h"

using namespace VlkGame;
using host::GameObject;
using Style = VkGUI::UITweener::Style;

namespace {

std::string heard;

// Writes its mark before it calls the base method, so a control is on record before anything the
// base call sets off.
class Ear : public GameUIComponent {
 public:
  void OnShow(const std::any& param) override {
    heard += "+" + gameObject->Name() + " ";
    GameUIComponent::OnShow(param);
  }
  void OnHide() override {
    heard += "-" + gameObject->Name() + " ";
    GameUIComponent::OnHide();
  }
  void OnUpdate() override {
    ++updates;
    GameUIComponent::OnUpdate();
  }
  Ear() { ++made; }
  // Runs on through all tests and is never reset, so a test has to compare it with an earlier
  // reading.
  static inline int made = 0;
  int updates = 0;
};

class Board : public Ear {
 public:
  std::shared_ptr<Ear> title;

 protected:
  void Controllers(UIControllerList& ui) override { ui("Title", title); }
};

class RoomUI : public UILogicBase {
 public:
  std::shared_ptr<Board> panel, missing;
  std::shared_ptr<GameUIComponent> button;
  void OnClick(GameObject* node) { heard += "click:" + node->Name() + " "; }

 protected:
  // The ids are paths from the screen. The button's node lies below the panel, yet it is bound
  // here and so belongs to the screen, not to the panel. "Nowhere:Panel" has no node on purpose:
  // its pointer stays null and the failure is logged.
  void Controllers(UIControllerList& ui) override {
    ui("Panel", panel);
    ui("Nowhere:Panel", missing);
    ui("Panel:Button", button, {this, &RoomUI::OnClick});
  }
};
REGISTER_UI("Room.prefab", RoomUI);

class Controls : public UITest {
 protected:
  void SetUp() override {
    UITest::SetUp();
    heard.clear();
    GameObject* room = Template("Room.prefab", 10);
    node = Node(room, "Panel", {400, 400});
    Node(node, "Title");
    Panel(node, "Button");
  }
  // Has to take the log line about the control that isn't found, or it would turn up in the next
  // log.Take() of the test.
  void Open() {
    logic = static_cast<RoomUI*>(UI::ShowUI("Room.prefab"));
    Run(0);
    EXPECT_EQ(log.Take(), "[GameUIComponent.Init] not found: logic=" + logic->ClassName() + ", root=Room, id=Nowhere:Panel\n");
  }
  std::string Heard() { return std::exchange(heard, ""); }
  GameObject* node = nullptr;
  RoomUI* logic = nullptr;
};

TEST_F(Controls, FieldsAreBoundToTheirNodesAndHearOfClicks) {
  Open();
  EXPECT_EQ(Heard(), "+Panel +Title ");
  EXPECT_FALSE(logic->missing);
  // The panel and the button are the screen's own, which makes 2, and the panel's title makes 3.
  // The one without a node isn't counted.
  EXPECT_TRUE(logic->ComonentCount() == 2 && logic->AllComonentCount() == 3);
  Tap(logic->button->gameObject);
  EXPECT_EQ(Heard(), "click:Button ");
  EXPECT_EQ(VlkGuiExtensions::ToGameUIComponent(logic->button->gameObject), logic->button);

  // The callback is built anew here, so it must be recognised by its object and method. Were it
  // still there, the next tap would write a "click:Button " that the last check of this test would
  // find.
  logic->button->RemoveClickCallBack({logic, &RoomUI::OnClick});
  // An exception from a handler must not get out of the tap. It ends in the log with the path of
  // the node.
  logic->button->AddClickCallBack([](GameObject*) { throw std::runtime_error("oops"); });
  Tap(logic->button->gameObject);
  EXPECT_THAT(log.Take(), testing::AllOf(testing::HasSubstr("Room_Panel_Button_"), testing::HasSubstr("oops")));

  auto made = logic->panel->Make<Ear>("Title");
  EXPECT_EQ(made->ParentUI, logic->panel.get());
  EXPECT_FALSE(logic->panel->Make<Ear>("Door"));
  // The bound title and the one just made from the same node are the two. The attempt at "Door"
  // has left nothing behind.
  EXPECT_EQ(logic->panel->Children().size(), 2u);
  EXPECT_THAT(log.Take(), testing::HasSubstr("id=Door"));
  EXPECT_FALSE(logic->panel->TryMake<Ear>("Door"));
  UI::HideUI("Room.prefab");
  EXPECT_EQ(Heard(), "-Panel -Title ");
}

// A child that removes itself while its parent is telling the children must not make the parent
// skip the next one. The bound title goes first, so that the two guests are the only children.
// Should the list move up under the loop, "+Button " would be lost.
TEST_F(Controls, OneThatLeavesTakesNobodyElsesTurn) {
  struct Guest : Ear {
    void OnShow(const std::any& param) override {
      Ear::OnShow(param);
      // Comes last because the caller of Make kept no pointer: the panel may hold the last one,
      // and the guest could be gone after this call.
      ParentUI->RemoveChild(this);
    }
  };
  Open();
  UI::HideUI("Room.prefab");
  Heard();
  logic->panel->RemoveChild(logic->panel->title.get());
  for (const char* name : {"Title", "Button"}) logic->panel->Make<Guest>(name);
  UI::ShowUI("Room.prefab");
  EXPECT_EQ(Heard(), "+Panel +Title +Button ");
}

// The screen opens while frames are hidden. Once they are back, its controls must have heard of it
// exactly once, neither missed nor doubled.
TEST_F(Controls, ThoseOfAScreenThatOpensDuringAStoryHearOfItToo) {
  frames.ShowUI(false);
  Open();
  frames.ShowUI(true);
  EXPECT_EQ(Heard(), "+Panel +Title ");
}

TEST_F(Controls, ASecondTapIsNotForAScreenThatMakesWay) {
  auto* hide = node->AddComponent<VkGUI::TweenScale>();
  hide->style = Style::OnHide;
  hide->duration = 0.5f;
  Open();
  // Empties the transcript first, so it returns only what this one tap has caused.
  auto tapped = [&] {
    Heard();
    Tap(logic->button->gameObject);
    return Heard();
  };
  // A loader that never answers, so the screens asked for below stay on their way for as long as
  // the test likes.
  UI::Externals::GetInstanceAssetAction = [](auto&&...) {};
  // Right after the request the room is about to make way and takes no tap. A second later the
  // next screen still isn't there, and the room takes taps again.
  logic->ShowFrameByPanel("Slow.prefab");
  EXPECT_EQ(tapped(), "");
  Run(1);
  EXPECT_EQ(tapped(), "click:Button ") << "that takes its time";
  UI::ShowUI("Late.prefab", {}, {"Room.prefab"});
  UI::HideUI("Late.prefab");
  EXPECT_EQ(tapped(), "click:Button ") << "that isn't wanted any more";
  // Its farewell tween lasts 0.5 seconds, so the screen is still there to be tapped but must not
  // react.
  UI::HideUI("Room.prefab");
  EXPECT_EQ(tapped(), "");
  UI::ShowUI("Room.prefab");
  // The request for the next screen belongs to the earlier showing. Hiding and showing the room
  // again must drop it, or the room would stay deaf.
  logic->ShowFrameByPanel("Next.prefab");
  UI::HideUI("Room.prefab");
  UI::ShowUI("Room.prefab");
  EXPECT_EQ(tapped(), "click:Button ") << "it has come back";
  // The hook is static and would otherwise reach into the tests that follow.
  UI::Externals::GetInstanceAssetAction = nullptr;
}

TEST_F(Controls, HandlersLeaveNoListenerBehindAndMayOutliveTheNode) {
  Open();
  GameUIComponent& title = *logic->panel->title;
  GameObject* own = title.gameObject;
  auto removeAll = [&] {
    title.RemoveEnterCallBack({});
    title.RemovePressDownCallBack({});
    title.RemoveDragCallBack({});
    title.RemoveLongPressCallBack({});
    title.CancelLongPress();
    title.RemoveDragToDropClickCallBack({}, {});
    title.RemoveDropEnterExitClickCallBack({}, {}, {});
  };
  // Removing handlers that were never added must not create the listener components just to look
  // into them.
  removeAll();
  EXPECT_FALSE(own->GetComponent<VkGUI::EventTriggerListener>() || own->GetComponent<VkGUI::DragEventTriggerListener>());

  int starts = 0;
  GameUIComponent::DropStart start = [&](const std::any&, GameObject*) { ++starts; };
  // Adding the same handler twice counts once: a single drag start raises starts to 1, and a
  // single removal is enough to switch dragging to a drop off again.
  for (int twice = 0; twice < 2; ++twice) title.AddDragToDropClickCallBack(start, {}, nullptr);
  title.DragListener()->onDragToDropStart({}, nullptr);
  EXPECT_EQ(starts, 1);
  title.RemoveDragToDropClickCallBack(start, {});
  EXPECT_FALSE(title.DragListener()->isDragToDrop);

  // The panel still holds the title control after its node is destroyed, so every removal has to
  // cope with a missing node.
  host::DestroyNow(own);
  removeAll();
  Heard();
}

TEST_F(Controls, ThoseMadeAheadAreTheOnesThatAreBound) {
  UILogicFact::PreloadUIComponents(host::FullName(typeid(RoomUI)));
  // Read after the preload. If opening the screen made controls of its own instead of taking
  // those, the count would have grown.
  int ahead = Ear::made;
  Open();
  EXPECT_EQ(Ear::made, ahead);
  EXPECT_EQ(Heard(), "+Panel +Title ");
  UILogicFact::PreloadUIComponents("Nobody");
  EXPECT_EQ(log.Take(), "PreloadUIComponents not found cache: Nobody\n");
  UI::HideAllFrames(true);
  Heard();
}

TEST_F(Controls, ComeAndGoWithTheTweensOfTheirNodes) {
  auto* show = node->AddComponent<VkGUI::TweenPosition>();
  show->style = Style::OnShow;
  show->duration = 0.5f;
  show->to = {50, 0, 0};
  auto* hide = node->AddComponent<VkGUI::TweenScale>();
  hide->style = Style::OnHide;
  hide->duration = 0.25f;
  hide->delay = 0.25f;
  Open();
  Heard();
  Board& panel = *logic->panel;
  // The farewell takes 0.25 of delay and 0.25 of duration, 0.5 seconds in all. After 0.4 the panel
  // is still visible although it is already meant to be hidden, and nobody has been told. After
  // 0.6 it is gone and OnHide has run.
  panel.Visible(false);
  Run(0.4f);
  EXPECT_TRUE(panel.Visible() && !panel.CachedVisible());
  EXPECT_EQ(Heard(), "");
  Run(0.2f);
  EXPECT_FALSE(panel.Visible());
  EXPECT_EQ(Heard(), "-Panel -Title ");
  panel.Visible(true);
  EXPECT_EQ(Heard(), "+Panel +Title ");
  // Shown for 0.3 of 0.5 seconds, then hidden for 0.1, then shown again. Running on for a second
  // passes the moment the farewell would have ended, which must no longer hide the panel.
  Run(0.3f);
  panel.Visible(false);
  Run(0.1f);
  panel.Visible(true);  // before it was gone
  Run(1);
  EXPECT_TRUE(panel.Visible());
  EXPECT_EQ(panel.AnchoredPosition(), Vec2(50, 0));

  // One that shows at once, or goes to its next user, is not hidden by the last farewell's timer.
  for (bool disposed : {false, true}) {
    panel.Visible(false);
    if (disposed) panel.Dispose(true);
    panel.SetVisible(true);
    Run(1);
    EXPECT_TRUE(panel.Visible()) << disposed;
  }
}

TEST_F(Controls, ComeBackAsTheyWereBeforeTheyWent) {
  auto* hide = node->AddComponent<VkGUI::TweenScale>();
  hide->style = Style::OnHide;
  hide->duration = 0.25f;
  hide->to = host::Vec3(0);
  auto* show = node->AddComponent<VkGUI::TweenScale>();
  show->style = Style::OnShow;
  show->duration = 0.25f;
  show->from = host::Vec3(0);
  Open();
  Run(0.5f);
  Board& panel = *logic->panel;
  // The farewell lasts 0.25 seconds, so 0.1 stops in the middle of it and 0.5 is past its end. The
  // copy is taken in that state and has no control of its own, yet it too must stand at full size
  // in the end.
  for (float seconds : {0.1f, 0.5f}) {  // still going, and gone
    panel.Visible(false);
    Run(seconds);
    GameObject* copy = GameObject::Instantiate(panel.gameObject, panel.gameObject->transform()->Parent());
    panel.Visible(true);
    Run(0.5f);
    EXPECT_TRUE(panel.Visible()) << seconds;
    for (GameObject* one : {panel.gameObject.get(), copy}) EXPECT_EQ(one->transform()->LocalScale(), host::Vec3(1)) << seconds;
  }
  panel.Visible(false);
  Run(0.5f);
  panel.Visible(true);
  // Only 0.1 of 0.25 seconds, so the panel is partly grown. Each turn from here on must start at
  // the present size: hiding may not jump to full size first, nor showing to zero.
  Run(0.1f);
  auto size = [&] { return panel.gameObject->transform()->LocalScale().x; };
  const float half = size();
  panel.Visible(false);
  EXPECT_LE(size(), half) << "it turns round where it is";
  const float less = size();
  panel.Visible(true);
  EXPECT_TRUE(size() >= less && size() < 1) << "and once more";
  UI::HideUI("Room.prefab");
  Run(0.5f);
  UI::ShowUI("Room.prefab");
  // No frame has run since the screen was shown, so there is nothing to play a farewell for and
  // the panel goes at once.
  panel.Visible(false);
  EXPECT_FALSE(panel.Visible()) << "nobody has seen it in the screen that opens";
  UI::HideUI("Room.prefab");
  Run(0.5f);
  panel.SetVisible(true);
  UI::ShowUI("Room.prefab");
  // One frame without any time: the panel now counts as seen but still has size 0. A farewell that
  // began at full size would show up in the check below.
  Run(0);
  panel.Visible(false);
  Run(0.1f);
  EXPECT_EQ(size(), 0) << "it has hardly begun to come";
}

TEST_F(Controls, TweensOfAStylePlayTogether) {
  auto add = [&](Style style, float duration) {
    auto* tween = node->AddComponent<VkGUI::TweenScale>();
    tween->style = style;
    tween->duration = duration;
    tween->to = host::Vec3(2);
  };
  add(Style::ControlShow, 0.25f);
  add(Style::ControlHide, 1);
  add(Style::ListShow, 1);
  Open();
  Heard();
  auto done = [] { heard += "done "; };
  // The indexes below rely on the order in which the tweens were added: show, hide, list.
  auto tweens = logic->panel->GetComponents<VkGUI::UITweener>();
  tweens[1]->PlayForward();
  tweens[2]->PlayForward();
  // The NotOther variant stops the opposite style, here ControlHide, and lets ListShow run on.
  // PlayTweenDirect stops the other styles as well, even when its own has no tween and the time
  // returned is 0.
  EXPECT_EQ(logic->panel->PlayTweenDirectNotOther(Style::ControlShow, done), 0.25f);
  EXPECT_TRUE(!tweens[1]->Enabled() && tweens[2]->Enabled());
  EXPECT_EQ(logic->panel->PlayTweenDirect(Style::OnPress, done), 0);
  EXPECT_FALSE(tweens[0]->Enabled() || tweens[2]->Enabled());
  logic->panel->PlayTweenDirect(Style::ControlShow, done);
  Run(0.5f);
  // Three calls were given the callback, but only one is heard: the first run was cut off and the
  // second had no tween to play.
  EXPECT_EQ(Heard(), "done ");
  logic->panel->PlayTweenDirect(Style::ControlShow, done);
  // Playing the same style again, without a callback, must not bring back the one of the run that
  // was cut off.
  for (Style next : {Style::ControlHide, Style::ControlShow}) logic->panel->PlayTweenDirect(next);
  Run(0.5f);
  EXPECT_EQ(Heard(), "") << "the run that was to be heard of was cut off";
  // With a duration of 0 the callback is heard within the call, as no frame runs before the check.
  logic->panel->PlayTweenDirectWithDurationNotOther(Style::ControlShow, 0, done);
  EXPECT_EQ(Heard(), "done ");
}

TEST_F(Controls, OnlyShownOnesAreUpdated) {
  Open();
  logic->Update();
  logic->panel->title->Visible(false);
  logic->Update();
  // The title is hidden between the two updates, so it gets one and the panel two.
  EXPECT_TRUE(logic->panel->updates == 2 && logic->panel->title->updates == 1);
}

TEST_F(Controls, ColoursComeAsTexts) {
  auto* text = GameObject::CreateWith<host::RectTransform>("text")->AddComponent<host::Text>();
  auto label = GameUIComponent::Make<GameTextComponent>(text->gameObject(), nullptr, nullptr);
  // The order matters: a text that is no colour leaves the label as it was, so the second row
  // expects the red of the first. An empty text gives white.
  const std::pair<const char*, host::Color> cases[] = {
      {"#ff0000", {1, 0, 0, 1}}, {"no colour", {1, 0, 0, 1}}, {"", {1, 1, 1, 1}}, {"blue", {0, 0, 1, 1}}};
  for (auto& [name, expected] : cases) {
    SlgGame::UIUtils::SetLabelColorByStr(*label, name);
    EXPECT_EQ(text->Color(), expected) << name;
  }
}

TEST_F(Controls, NodesAreFoundByTheirIds) {
  GameObject* root = Node(GameObject::CreateWith<host::RectTransform>("top"), "Root");
  GameObject* a = Node(root, "A");
  GameObject* deep = Node(Node(a, "B"), "C");
  GameObject* near = Node(Node(root, "B"), "C");
  // "B:C" is tried from the root first and finds the near one, though A holds such a pair too. A
  // lone "C" is searched for downwards and meets the one below A first. "Root:C" fails because a
  // path may not leave out a level.
  const std::pair<const char*, GameObject*> cases[] = {{"Root", root},      {"Root:B:C", near}, {"B:C", near}, {"A:B:C", deep},
                                                       {"Root:C", nullptr}, {"C", deep},        {"D", nullptr}};
  for (auto [id, expected] : cases) EXPECT_EQ(VlkGuiExtensions::GetGameObjectByID(root, id), expected) << id;
  EXPECT_TRUE(VlkGuiExtensions::checkPathMatch(deep->transform(), "A:B:C"));
  EXPECT_FALSE(VlkGuiExtensions::checkPathMatch(near->transform(), "A:B:C"));

  auto* binding = root->AddComponent<UIControllerBinding>();
  binding->SetBinding("B:C", deep);
  // The first binding of a key stays and the second is only logged. A search for "B:C" would give
  // the near node, so getting the deep one shows that bindings come before the search. "A" has no
  // binding and is searched for.
  binding->SetBinding("B:C", near);
  EXPECT_THAT(log.Take(), testing::HasSubstr("key exists: B:C"));
  EXPECT_EQ(binding->GetGameObject("B:C"), deep);
  EXPECT_EQ(binding->GetGameObject("A"), a);
  binding->SetBinding("late", near);
  EXPECT_EQ(binding->GetGameObject("late"), near);
}

using GoneNodes = UITest;

// Code that answers late may still hold a control whose node is destroyed. Calls on it do nothing,
// and its position reads as zero, not as the values just set.
TEST_F(GoneNodes, LeaveTheirControlsToThoseWhoAreLate) {
  const auto control = GameUIComponent::Make<GameUIComponent>(GameObject::Create("node"), nullptr, nullptr);
  host::DestroyNow(control->gameObject);
  control->SetActive(true);
  control->Position({1, 2, 3});
  control->X(4);
  control->AddClickCallBack([](GameObject*) {});
  control->AddPressDownCallBack([](GameObject*) {});
  control->AddDragCallBack([](GameObject*, host::PointerEventData&) {}, 5);
  EXPECT_EQ(control->Position(), host::Vec3(0));
}

using ControlSizes = UITest;

// A size of -1 leaves that side alone: the width stays 30 from the first call, while the height
// goes from 40 to 50.
TEST_F(ControlSizes, MinusOneKeepsALeastSize) {
  GameObject* node = GameObject::CreateWith<host::RectTransform>("node");
  auto* layout = node->AddComponent<host::LayoutElement>();
  const auto control = GameUIComponent::Make<GameUIComponent>(node, nullptr, nullptr);
  Utils::SysUtil::SetUIWidthHeight(control.get(), 30, 40);
  Utils::SysUtil::SetUIWidthHeight(control.get(), -1, 50);
  EXPECT_EQ(std::pair(layout->MinWidth(), layout->MinHeight()), std::pair(30.f, 50.f));
}

}  // namespace
