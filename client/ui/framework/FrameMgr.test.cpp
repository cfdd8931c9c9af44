#include "ui/framework/FrameMgr.h"

#include "host/draw/SpriteRenderer.h"
#include "resources/ResourcesTest.h"
#include "ui/framework/UITest.h"
#include "ui/widgets/effects/UIEffectScale.h"
#include "ui/widgets/tween/TweenLook.h"
#include "ui/widgets/tween/TweenPlace.h"

using namespace VlkGame;
using host::GameObject;
using Style = VkGUI::UITweener::Style;
using Names = std::vector<std::string>;

namespace {

// Notes what happens to it.
class TestUI : public UILogicBase {
 public:
  static std::string heard;
  static std::string closesItself;
  static bool fails;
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
std::string TestUI::heard, TestUI::closesItself;
bool TestUI::fails = false;
REGISTER_UI("A.prefab", TestUI);
REGISTER_UI("B.prefab", TestUI);
REGISTER_UI("C.prefab", TestUI);
REGISTER_UI("Loaded.prefab", TestUI);

class Frames : public UITest {
 protected:
  void SetUp() override {
    UITest::SetUp();
    a = Template("A.prefab", 100), b = Template("B.prefab", 200), c = Template("C.prefab", 300);
  }
  void TearDown() override {
    UITest::TearDown();
    Heard();
    TestUI::closesItself = "";
  }
  std::string Heard() { return std::exchange(TestUI::heard, ""); }
  static host::Canvas* CanvasOf(const char* name) { return UI::GetFrame(name)->Canvas(); }
  GameObject *a = nullptr, *b = nullptr, *c = nullptr;
};

TEST_F(Frames, OpenersComeBackOneByOne) {
  UI::ShowUI("A.prefab")->ShowFrameByPanel("B.prefab", {}, "back");
  EXPECT_EQ(Heard(), "+A +B -A ");
  UI::GetFrame("B.prefab")->LogicHandler()->ShowFrameByPanel("C.prefab");
  EXPECT_EQ(Heard(), "+C -B ");
  EXPECT_EQ(frames.VisibleFrames(), Names{"C.prefab"});
  Run(40);  // those that wait for their return stay
  UI::HideUI("C.prefab");
  UI::HideUI("B.prefab");
  EXPECT_EQ(Heard(), "-C +B -B +A(back) ");

  UI::ShowUI("B.prefab", {}, {"A.prefab"});
  UI::HideUI("B.prefab", {}, false, true);
  EXPECT_EQ(Heard(), "+B -A -B ");
  UI::ShowUI("B.prefab", {}, {"A.prefab"});  // which is closed already
  Run(40);
  UI::HideUI("B.prefab");
  EXPECT_EQ(Heard(), "+B ~C -B +A ");
  TestUI::closesItself = "C";
  UI::HideAllFrames(true);
  for (int times : {1, 2}) {
    UI::ShowUI("A.prefab")->ShowFrameByPanel("C.prefab");
    EXPECT_EQ(frames.VisibleFrames(), Names{"A.prefab"}) << times;
  }
  UI::OnOpenFrameBeforeOnShow = Func<void, const std::string&>([](const std::string&) { UI::HideAllFrames(true); });
  EXPECT_EQ(UI::ShowUI("B.prefab"), nullptr);
  UI::OnOpenFrameBeforeOnShow = nullptr;
}

TEST_F(Frames, AnOpenerOfTheSameHeightKeepsItsOwnOpener) {
  c->GetComponent<host::Canvas>()->SortingOrder(200);
  UI::ShowUI("A.prefab")->ShowFrameByPanel("B.prefab");
  UI::GetFrame("B.prefab")->LogicHandler()->ShowFrameByPanel("C.prefab");
  UI::HideUI("C.prefab"), UI::HideUI("B.prefab");
  EXPECT_EQ(frames.VisibleFrames(), Names{"A.prefab"});
}

TEST_F(Frames, AnOpenerWaitsForEachScreenThatItHasOpened) {
  UI::ShowUI("A.prefab")->ShowFrameByPanel("B.prefab");
  UI::ShowUI("A.prefab")->ShowFrameByPanel("C.prefab");
  UI::HideUI("B.prefab", {}, false, true);
  UI::DestroyAllHiddenFrames();
  UI::HideUI("C.prefab");
  EXPECT_EQ(frames.VisibleFrames(), Names{"A.prefab"});
  UI::GetFrame("A.prefab")->LogicHandler()->ShowFrameByPanel("A.prefab");
  EXPECT_EQ(frames.VisibleFrames(), Names{"A.prefab"}) << "it needn't make way for itself";

  UI::OnPreCloseFrame = Func<void, const std::string&>([](const std::string& name) {
    UI::OnPreCloseFrame = nullptr;
    UI::ShowUI(name);
  });
  UI::HideAllFrames(true);
  EXPECT_EQ(frames.VisibleFrames(), Names{"A.prefab"}) << "somebody has opened it again";
}

TEST_F(Frames, OneThatIsClosedAsItOpensNeverShows) {
  Template("Same.prefab", 100);
  UI::ShowUI("Same.prefab");
  UI::InitFrame = Func<void, UILogicBase*>([](UILogicBase* logic) { logic->CloseFrame(); });
  UI::ShowUI("A.prefab");
  UI::InitFrame = nullptr;
  EXPECT_EQ(frames.VisibleFrames(), Names{"Same.prefab"}) << "nobody makes way for it";
  UI::OnOpenFrameBeforeOnShow = Func<void, const std::string&>([](const std::string& name) { UI::HideUI(name); });
  UI::ShowUI("B.prefab");
  UI::OnOpenFrameBeforeOnShow = nullptr;
  EXPECT_EQ(Heard(), "-B ");
}

TEST_F(Frames, ClosedScreensStayForAWhile) {
  UILogicBase* logic = UI::ShowUI("A.prefab");
  UI::ShowUI("A.prefab");
  EXPECT_EQ(Heard(), "+A =A ");
  float seen = CanvasOf("A.prefab")->PlaneDistance();
  UI::HideUI("A.prefab");
  UI::HideUI("A.prefab");
  EXPECT_GT(CanvasOf("A.prefab")->PlaneDistance(), camera->FarClip());
  Run(14);
  EXPECT_TRUE(logic->Root()->ActiveSelf());
  Run(3);
  EXPECT_FALSE(logic->Root()->ActiveSelf());
  EXPECT_EQ(UI::ShowUI("A.prefab"), logic);
  EXPECT_EQ(CanvasOf("A.prefab")->PlaneDistance(), seen);
  UI::HideUI("A.prefab");
  CanvasOf("A.prefab")->PlaneDistance(seen / 2);
  UI::ShowUI("A.prefab");
  EXPECT_EQ(CanvasOf("A.prefab")->PlaneDistance(), seen / 2);
  Heard();
  Run(40);
  UI::HideUI("A.prefab");
  EXPECT_EQ(Heard(), "-A ");
  auto hear = [](VlkGame::Frame*) { TestUI::heard += "closed "; };
  logic->Frame->OnClosed = {[&](VlkGame::Frame* frame) { UI::ShowUI("A.prefab"), frame->OnClosed += hear; }};
  UI::ShowUI("A.prefab"), UI::HideUI("A.prefab"), UI::HideUI("A.prefab");
  EXPECT_EQ(Heard(), "+A -A +A -A closed ");
  Run(29);
  EXPECT_EQ(Heard(), "");
  Run(2);
  EXPECT_EQ(Heard(), "~A ");
  EXPECT_TRUE(frames.GetFrameList().empty());

  UI::ShowUI("A.prefab"), UI::ShowUI("B.prefab"), UI::ShowUI("C.prefab", {}, {"B.prefab"});
  UI::GetFrame("A.prefab")->LogicHandler()->AddSubUILogic("B.prefab", ESubLogicType::Hide);
  Heard();
  UI::HideAllFrames(true, {"A.prefab"});
  EXPECT_EQ(Heard(), "-C ~C ");
  EXPECT_EQ(frames.VisibleFrames(), Names{"A.prefab"});
}

TEST_F(Frames, OnlyThoseThatAreNamedLeaveOrStay) {
  UILogicBase* logic = UI::ShowUI("A.prefab");
  logic->AddSubUILogic("B.prefab"), logic->AddSubUILogic("C.prefab");
  Heard();
  while (!logic->SubUILogicList().empty()) logic->RemoveSubUILogic(logic->SubUILogicList()[0].SubLogicName);
  EXPECT_EQ(Heard(), "-B -C ");
  UI::ShowUI("B.prefab"), UI::ShowUI("C.prefab");
  frames.HideFramesExcept({"B.prefab"});
  EXPECT_EQ(frames.VisibleFrames(), Names{"B.prefab"});
}

TEST_F(Frames, ASubScreenPassesFromOneScreenToTheNext) {
  auto* leave = c->AddComponent<VkGUI::TweenScale>();
  leave->style = Style::OnHide, leave->duration = 0.25f;
  UI::ShowUI("A.prefab")->AddSubUILogic("C.prefab");
  UI::HideUI("A.prefab");
  UILogicBase* next = UI::ShowUI("B.prefab");
  next->AddSubUILogic("C.prefab");
  Run(1);
  EXPECT_TRUE(UI::GetFrame("C.prefab")->Visible());
  next->ShowFrameByPanel("A.prefab");
  Run(1);
  EXPECT_TRUE(UI::GetFrame("C.prefab")->Visible());
  UI::HideUI("A.prefab"), UI::HideUI("B.prefab");
  Run(1);
  EXPECT_FALSE(UI::GetFrame("C.prefab")->Visible());
}

TEST_F(Frames, ScreensComeAndGoWithTheirTweens) {
  auto add = [&](Style style, float delay, float duration) {
    auto* tween = a->AddComponent<VkGUI::TweenAlpha>();
    tween->style = style, tween->delay = delay, tween->duration = duration;
    tween->from = style == Style::OnHide, tween->to = style == Style::OnShow;
  };
  a->AddComponent<host::CanvasGroup>();
  add(Style::OnShow, 0.25f, 0.25f);
  add(Style::OnHide, 0, 0.5f);
  UI::OnShowTweenFinished = Func<void, const std::string&>([](const std::string&) { TestUI::heard += "shown "; });
  UI::OnCloseFrame = Func<void, const std::string&>([](const std::string&) { TestUI::heard += "closed "; });
  UILogicBase* logic = UI::ShowUI("A.prefab");
  auto alpha = [&] { return logic->Root()->GetComponent<host::CanvasGroup>()->Alpha(); };
  EXPECT_EQ(alpha(), 0);
  Run(0.4f);
  EXPECT_EQ(Heard(), "+A ");
  Run(0.3f);
  EXPECT_EQ(Heard(), "shown ");
  EXPECT_EQ(alpha(), 1);
  UI::HideUI("A.prefab");
  Run(0.25f);
  EXPECT_TRUE(UI::GetFrame("A.prefab")->Visible() && alpha() < 1);
  UI::ShowUI("A.prefab");
  Run(1);
  EXPECT_EQ(Heard(), "-A +A shown ");
  logic->Frame->OnClosed += [](VlkGame::Frame*) { TestUI::closesItself = "A", UI::ShowUI("A.prefab"); };
  UI::HideUI("A.prefab");
  Run(0.6f);
  EXPECT_EQ(Heard(), "-A closed +A -A closed ") << "nobody has seen it again";
  EXPECT_FALSE(UI::GetFrame("A.prefab")->Visible());
  UI::HideAllFrames(true), Heard();
  UI::ShowUI("A.prefab");
  EXPECT_EQ(frames.VisibleFrames(), Names{}) << "it only fades out";
  UI::HideAllFrames(false), Run(0.6f);
  EXPECT_EQ(Heard(), "+A -A closed ");
  TestUI::closesItself = "";

  // One that goes more slowly than its opener.
  auto* slow = b->AddComponent<VkGUI::TweenScale>();
  slow->style = Style::OnHide, slow->duration = 0.75f;
  auto* sudden = c->AddComponent<VkGUI::TweenScale>();
  sudden->style = Style::OnShow, sudden->duration = 0, sudden->to = host::Vec3(2);
  UILogicBase* opener = UI::ShowUI("C.prefab");
  EXPECT_EQ(opener->Root()->transform()->LocalScale().x, 2);
  opener->ShowFrameByPanel("A.prefab");
  UI::GetFrame("A.prefab")->LogicHandler()->ShowFrameByPanel("B.prefab");
  UI::HideUI("B.prefab");
  Run(1);
  EXPECT_EQ(frames.VisibleFrames(), Names{"A.prefab"});
  Heard();
  UI::OnShowTweenFinished = UI::OnCloseFrame = nullptr;
}

TEST_F(Frames, LieOverEachOtherByTheirOrder) {
  Template("Same.prefab", 100);
  UI::ShowUI("A.prefab");
  UI::ShowUI("Same.prefab");
  EXPECT_EQ(frames.VisibleFrames(), Names{"Same.prefab"});
  UI::OnPreCloseFrame = Func<void, const std::string&>([](const std::string& name) {
    UI::OnPreCloseFrame = nullptr;
    UI::ShowUI(name);
  });
  UI::ShowUI("A.prefab");
  UI::ShowUI("Same.prefab");
  EXPECT_EQ(frames.VisibleFrames(), Names{"A.prefab"}) << "it doesn't make way";
  EXPECT_FALSE(UI::GetFrame("Same.prefab")->Visible());

  UI::ShowUI("C.prefab");
  UI::ShowUI("A.prefab", {}, {"C.prefab"});
  EXPECT_EQ(CanvasOf("A.prefab")->SortingOrder(), 400);
  UI::HideUI("A.prefab");
  UI::ShowUI("A.prefab");  // by itself
  EXPECT_EQ(CanvasOf("A.prefab")->SortingOrder(), 100);
  UI::HideUI("A.prefab");
  UI::ShowUI("B.prefab");
  CanvasOf("B.prefab")->SortingOrder(-200);
  UI::GetFrame("B.prefab")->GetBottomPanel(true);
  UI::ShowUI("A.prefab", {}, {"B.prefab"});
  EXPECT_EQ(CanvasOf("A.prefab")->SortingOrder(), 100);

  Template("Low.prefab", 0);
  for (int times : {1, 2}) {
    UI::ShowUI("Low.prefab", {}, {"A.prefab"});
    EXPECT_EQ(CanvasOf("Low.prefab")->SortingOrder(), 200) << times;
    UI::HideUI("Low.prefab");
  }
}

TEST_F(Frames, OneBlackBackgroundLiesUnderTheTopmost) {
  Panel(Template(FrameMgr::BLACK_BACKGROUND, 1), "black");
  UI::Externals::FunGetUICommonCfg = [](const std::string& name) {
    return name == "C.prefab" ? std::nullopt : std::optional(Facade::UICommonConfig{true, name == "A.prefab" ? 51 : 102});
  };
  auto black = [&] { return UI::GetFrame(FrameMgr::BLACK_BACKGROUND); };
  auto alpha = [&] { return black()->gameObject()->GetComponentInChildren<host::Image>()->Color().a; };
  UI::ShowUI("A.prefab");
  UI::ShowUI("B.prefab");
  UI::ShowUI("C.prefab");
  EXPECT_TRUE(black()->Visible() && black()->Canvas()->SortingOrder() == 195 && alpha() == 0.4f);
  EXPECT_EQ(frames.GetLastVisibleFrame(), "C.prefab");
  UI::HideUI("B.prefab");
  EXPECT_TRUE(black()->Canvas()->SortingOrder() == 95 && alpha() == 0.2f);
  EXPECT_EQ(black()->Canvas()->PlaneDistance(), CanvasOf("A.prefab")->PlaneDistance() + 1);
  UI::ShowUI("B.prefab");
  frames.HideFramesExcept({"A.prefab"});
  EXPECT_TRUE(black()->Visible() && alpha() == 0.2f);
  UI::CloseAllFrameCanvas({});
  EXPECT_FALSE(black()->Visible()) << "it would darken the full-screen one that has switched the others off";
  UI::OpenAllFrameCanvas();
  EXPECT_TRUE(black()->Visible() && black()->Canvas()->Enabled());
  UI::HideUI("A.prefab");
  EXPECT_FALSE(black()->Visible());

  // One that takes its time is for whoever is open by then.
  host::DestroyNow(black());
  GameObject* late = Template(FrameMgr::BLACK_BACKGROUND, 1);
  UI::RegisterInternalAsset(FrameMgr::BLACK_BACKGROUND, nullptr);
  std::function<void()> load;
  UI::Externals::GetInstanceAssetAction = [&](const std::string& name, UI::Externals::Got<GameObject> got, auto) {
    load = [=] { got(name, GameObject::Instantiate(late)); };
  };
  UI::ShowUI("A.prefab"), UI::HideUI("A.prefab"), UI::ShowUI("B.prefab");
  load();
  EXPECT_TRUE(black()->Visible());
  UI::Externals::GetInstanceAssetAction = nullptr;
  UI::Externals::FunGetUICommonCfg = nullptr;
}

TEST_F(Frames, TheBlackBackgroundIsAsDarkAsTheTopmostAsksAlsoAfterItsFade) {
  auto* fade = Panel(Template(FrameMgr::BLACK_BACKGROUND, 1), "black")->AddComponent<VkGUI::TweenAlpha>();
  fade->style = Style::OnShow, fade->duration = 0.25f;
  UI::Externals::FunGetUICommonCfg = [](const std::string& name) {
    return std::optional(Facade::UICommonConfig{true, name == "A.prefab" ? 51 : 102});
  };
  auto alpha = [] {
    return UI::GetFrame(FrameMgr::BLACK_BACKGROUND)->gameObject()->GetComponentInChildren<host::Image>()->Color().a;
  };
  UI::ShowUI("A.prefab");
  EXPECT_EQ(alpha(), 0);
  Run(0.5f);
  EXPECT_EQ(alpha(), 0.2f);
  UI::ShowUI("B.prefab");
  EXPECT_EQ(alpha(), 0.4f);
  UI::HideUI("A.prefab"), UI::HideUI("B.prefab"), UI::ShowUI("B.prefab");
  EXPECT_EQ(alpha(), 0.4f) << "one dialog follows the other";
  UI::Externals::FunGetUICommonCfg = nullptr;
}

TEST_F(Frames, FadesTurnRoundWhereTheyAre) {
  a->AddComponent<host::CanvasGroup>();
  for (Style style : {Style::OnShow, Style::OnHide}) {
    auto* fade = a->AddComponent<VkGUI::TweenAlpha>();
    fade->style = style, fade->duration = 0.5f, fade->from = style == Style::OnHide, fade->to = style == Style::OnShow;
  }
  Frame* frame = UI::ShowUI("A.prefab")->Frame;
  auto alpha = [&] { return frame->gameObject()->GetComponent<host::CanvasGroup>()->Alpha(); };
  Run(0.2f);
  const float before = alpha();
  UI::HideUI("A.prefab"), Run(0);
  EXPECT_TRUE(alpha() > 0 && alpha() < before);
  const float back = alpha();
  UI::ShowUI("A.prefab"), Run(0.1f);
  EXPECT_TRUE(alpha() > back && alpha() < 1);
  UI::HideUI("A.prefab"), Run(1);
  UI::ShowUI("A.prefab"), UI::HideUI("A.prefab");
  EXPECT_FALSE(frame->Visible()) << "nobody has seen it";

  // Once it is gone, it comes in all the way, whatever its logic has stopped.
  GameObject* panel = Node(b, "Panel");
  panel->AddComponent<host::CanvasGroup>();
  auto* grow = panel->AddComponent<VkGUI::TweenScale>();
  grow->style = Style::OnShow, grow->duration = 0.5f, grow->from = host::Vec3(0);
  auto* fade = panel->AddComponent<VkGUI::TweenAlpha>();
  fade->style = Style::OnHide, fade->duration = 0.5f, fade->to = 0;
  frame = UI::ShowUI("B.prefab")->Frame, panel = frame->GetCtrl("Panel");
  auto size = [&] { return panel->transform()->LocalScale().x; };
  Run(1);
  frame->OnClosed = {[&](VlkGame::Frame*) {
    UI::OnOpenFrameBeforeOnShow =
        Func<void, const std::string&>([&](const std::string&) { panel->GetComponent<VkGUI::TweenScale>()->ResetToEnd(); });
    UI::ShowUI("B.prefab");
    UI::OnOpenFrameBeforeOnShow = nullptr;
    EXPECT_EQ(size(), 0);
  }};
  UI::HideUI("B.prefab"), Run(2);
  EXPECT_TRUE(frame->IsOpen());
  EXPECT_EQ(size(), 1);
}

TEST_F(Frames, AScreenThatWasGivenUpWhileItLoadedMayBeAskedForAgain) {
  Velkin::Resources::ResourcesTest resources(
      {{"ui/Loaded.prefab", R"({"components": {"RectTransform": {}, "Canvas": {"sortingOrder": 9}}})"}});
  UI::Externals::LayerDefUI = UI::Externals::LayerDefEffect = 5;
  frames.Start();
  std::string topmost;
  UI::OnVisibleFrameChanged = Func<void, const std::string&>([&](const std::string& name) { topmost = name; });
  UI::ShowUI("Loaded.prefab");
  UI::HideUI("Loaded.prefab");
  EXPECT_EQ(topmost, "");
  UI::ShowUI("A.prefab");
  UI::ShowUI("Loaded.prefab", {}, {"A.prefab"});
  EXPECT_TRUE(resources.Run([&] { return frames.IsUILoaded("Loaded.prefab"); }));
  UI::HideUI("Loaded.prefab");
  EXPECT_EQ(Heard(), "+A +Loaded -A -Loaded +A ") << "something shows at any time";

  UI::DestroyAllHiddenFrames();
  UI::GetFrame("A.prefab")->LogicHandler()->AddSubUILogic("Loaded.prefab", ESubLogicType::Show);
  UI::HideUI("A.prefab");
  EXPECT_TRUE(resources.Run([&] { return frames.IsUILoaded("Loaded.prefab"); }));
  EXPECT_TRUE(topmost.empty() && !UI::GetFrame("Loaded.prefab")->Visible()) << "it came too late for its screen";
  UI::DestroyAllHiddenFrames();
  UI::ShowUI("A.prefab")->AddSubUILogic("Loaded.prefab", ESubLogicType::Show);
  UI::HideUI("A.prefab");
  UI::ShowUI("Loaded.prefab");
  EXPECT_TRUE(resources.Run([&] { return frames.IsUILoaded("Loaded.prefab"); }));
  EXPECT_EQ(topmost, "Loaded.prefab") << "it was wanted for itself meanwhile";
  UI::OnVisibleFrameChanged = nullptr;
  frames.Dispose();
}

TEST_F(Frames, AMissingTemplateLeavesTheScreenAsItWas) {
  Velkin::Resources::ResourcesTest resources(
      {{"ui/Loaded.prefab", R"({"components": {"RectTransform": {}, "Canvas": {"sortingOrder": 9}}})"},
       {"ui/NoScreen.txt", "text"}});
  UI::Externals::LayerDefUI = UI::Externals::LayerDefEffect = 5;
  frames.Start();
  UI::ShowUI("A.prefab");
  UI::ShowUI("None.prefab", {}, {"A.prefab"});
  EXPECT_EQ(log.Take(), "[VlkGUIFrame.OnLoad] obj is null : None.prefab\n");
  TestUI::fails = true;
  UI::ShowUI("B.prefab", {}, {"A.prefab"});
  TestUI::fails = false;
  EXPECT_THAT(log.Take(), testing::HasSubstr("B.prefab: std::runtime_error: oops"));
  EXPECT_EQ(Heard(), "+A ~B ");
  UI::ShowUI("NoScreen.txt", {}, {"A.prefab"});
  EXPECT_TRUE(resources.Run([&] { return !UI::GetFrame("NoScreen.txt"); }));
  EXPECT_EQ(Heard(), "");
  EXPECT_THAT(log.Take(), testing::HasSubstr("NoScreen.txt"));
  EXPECT_EQ(frames.VisibleFrames(), Names{"A.prefab"});

  UI::ShowUI("Loaded.prefab", "p");
  EXPECT_EQ(Heard(), "");
  EXPECT_TRUE(resources.Run([&] { return frames.IsUILoaded("Loaded.prefab"); }));
  EXPECT_EQ(Heard(), "+Loaded(p) ");
  EXPECT_EQ(UI::GetFrame("Loaded.prefab")->gameObject()->Layer(), 5);
  UI::HideUI("Loaded.prefab");
  UI::DestroyAllHiddenFrames();
  // Closed before it has come.
  UI::ShowUI("C.prefab")->ShowFrameByPanel("A.prefab");
  EXPECT_EQ(Heard(), "-Loaded ~Loaded +C =A -C ");
  UI::ShowUI("Loaded.prefab", {}, {"A.prefab"});
  UI::HideUI("Loaded.prefab");
  EXPECT_TRUE(resources.Run([&] { return frames.IsUILoaded("Loaded.prefab"); }));
  UI::HideUI("A.prefab");
  EXPECT_EQ(Heard(), "-A +C ");
  UI::ShowUI("Loaded.prefab", {}, {}, true, true, true);  // wanted ahead, and then no more
  UI::HideUI("Loaded.prefab");
  Run(32);
  EXPECT_FALSE(UI::GetFrame("Loaded.prefab"));
  frames.ShowUI(false), frames.Dispose();
  EXPECT_TRUE(frames.GetRoot()->ActiveSelf()) << "a restart shows its screens again";
}

TEST_F(Frames, AllCanvasesOfAScreenFollowIt) {
  Frame* frame = UI::ShowUI("A.prefab")->Frame;
  frame->GetBottomPanel();
  auto* late = Node(frame->gameObject(), "Tip")->AddComponent<host::Canvas>();
  late->SortingOrder(110);
  auto* spark = Node(frame->gameObject(), "Spark")->AddComponent<host::SpriteRenderer>();
  auto* effect = spark->gameObject()->AddComponent<UIEffectScale>();
  effect->SetSortingOrder(105);
  frame->SetAddLayer(5);
  effect->ForceUpdate();
  EXPECT_TRUE(late->SortingOrder() == 115 && spark->SortingOrder() == 110);
  UI::CloseAllFrameCanvas({});
  EXPECT_FALSE(frame->Canvas()->Enabled() || late->Enabled());
  UI::OpenAllFrameCanvas();
  EXPECT_TRUE(frame->Canvas()->Enabled() && late->Enabled());
  UI::HideUI("A.prefab"), UI::CloseAllFrameCanvas({}), UI::ShowUI("A.prefab");
  EXPECT_TRUE(frame->Canvas()->Enabled()) << "it opens over the one that had all others switched off";
  UI::CloseAllFrameCanvas({}), UI::ShowUI("A.prefab");
  EXPECT_TRUE(frame->Canvas()->Enabled()) << "also where it is open already";
}

TEST_F(Frames, AnOpenerThatWasGivenUpIsDestroyed) {
  UI::ShowUI("A.prefab")->ShowFrameByPanel("B.prefab");
  UI::DestroyAllHiddenFrames();
  ASSERT_TRUE(UI::GetFrame("A.prefab"));
  frames.RemoveModalNoDestroy("A.prefab");
  UI::DestroyAllHiddenFrames();
  UI::HideUI("B.prefab");
  EXPECT_THAT(log.Take(), testing::HasSubstr("得不到链上的Frame"));
  EXPECT_EQ(Heard(), "+A +B -A ~A -B ");
}

TEST_F(Frames, WindowsLeaveTheirParent) {
  auto* parent = new Window;
  for (const char* name : {"a", "b", "c"}) parent->AddChild(std::make_unique<Window>(name));
  Ref<Window> last = parent->GetChildWindow(2);
  host::DestroyNow(parent->GetChildWindow("a"));
  Run(0);
  EXPECT_EQ(parent->GetChildWindow("b"), parent->GetChildWindow(0));
  Window::Destroy(parent);
  EXPECT_FALSE(last);

  Frame::Destroy(UI::ShowUI("A.prefab")->Frame);
  Run(0);
  EXPECT_TRUE(!UI::GetFrame("A.prefab") && frames.VisibleFrames().empty());
}

TEST_F(Frames, APreloadedScreenStaysHidden) {
  struct Control : GameUIComponent {
    void OnShow(const std::any& param) override { TestUI::heard += std::any_cast<const char*>(param); }
  };
  UI::InitFrame = Func<void, UILogicBase*>([](UILogicBase* logic) {
    if (logic->Frame->ResName != "A.prefab") return;
    logic->AddSubUILogic("C.prefab");
    logic->Make<Control>(logic->Root());
  });
  UI::ShowUI("B.prefab");
  b->GetComponent<host::Canvas>()->SortingOrder(100);
  UI::ShowUI("A.prefab", {}, {}, true, true, true);
  EXPECT_TRUE(frames.IsUILoaded("A.prefab") && !UI::GetFrame("A.prefab")->Visible());
  EXPECT_EQ(frames.VisibleFrames(), Names{"B.prefab"});
  Heard();
  UI::ShowUI("A.prefab", "now");
  EXPECT_EQ(Heard(), "+A(now) now+C ") << "what belongs to it has waited for the player";
  UI::InitFrame = nullptr;
}

TEST_F(Frames, AHiddenScreenHearsOfANewLanguageBeforeItShows) {
  UI::ShowUI("C.prefab", {}, {}, true, true, true);
  UI::ShowUI("A.prefab")->ShowFrameByPanel("B.prefab");
  Heard();
  frames.OnLanguageChanged();
  EXPECT_EQ(Heard(), "!B ");
  UI::HideUI("B.prefab");
  EXPECT_EQ(Heard(), "-B !A +A ");
  UI::ShowUI("C.prefab");
  EXPECT_EQ(Heard(), "!C +C ");
  UI::HideUI("A.prefab"), UI::ShowUI("A.prefab");
  EXPECT_EQ(Heard(), "-A +A ");
}

TEST_F(Frames, LoadingAheadServesTheNextOpening) {
  auto* fade = a->AddComponent<VkGUI::TweenScale>();
  fade->style = Style::OnShow, fade->duration = 0.5f;
  UI::OnShowTweenFinished = Func<void, const std::string&>([](const std::string&) { TestUI::heard += "shown "; });
  auto load = [] { UI::ShowUI("A.prefab", {}, {}, true, true, true); };
  load();
  Run(0.3f);
  Heard();
  UI::ShowUI("A.prefab");
  Run(0.3f);
  EXPECT_EQ(Heard(), "+A ") << "it has only begun to come";
  Run(0.3f);
  EXPECT_EQ(Heard(), "shown ");
  UI::HideUI("A.prefab");
  Run(20);
  load();
  Run(20);
  EXPECT_TRUE(UI::GetFrame("A.prefab")) << "asked for again before its time was over";
  UI::OnShowTweenFinished = nullptr;
}

TEST_F(Frames, CodeThatIsLoadedLaterGoesFirst) {
  {
    UILogicFact::Registration later("A.prefab", []() -> UILogicBase* { return new UILogicBase; });
    EXPECT_FALSE(dynamic_cast<TestUI*>(UI::ShowUI("A.prefab")));
    UI::HideAllFrames(true);
  }
  EXPECT_TRUE(dynamic_cast<TestUI*>(UI::ShowUI("A.prefab")));
}

TEST_F(Frames, LogicsAreUpdatedAtTheirPace) {
  auto* logic = static_cast<TestUI*>(UI::ShowUI("A.prefab"));
  logic->UpdateInterval = 0.5f;
  Run(2.1f);
  EXPECT_NEAR(std::exchange(logic->updates, 0), 4, 1);
  UI::HideUI("A.prefab");
  Run(1);
  EXPECT_EQ(logic->updates, 0);

  for (const char* name : {"A.prefab", "B.prefab", "A.prefab", "B.prefab", "A.prefab", "C.prefab"}) UI::ShowUI(name);
  std::string traced = frames.GetTraceUIShowInfo();
  EXPECT_EQ(std::ranges::count(traced, ','), 4);
  EXPECT_THAT(traced, testing::StartsWith("C.prefab@"));
}

}  // namespace
