/*
 * Drives the screen manager with small screens and compares what they went through with an
 * expected text. Noted logics write + when they show, = when shown again while open, - when they
 * close and ~ when destroyed, with the parameter in brackets. Heard() hands out these notes and
 * empties them, so a check covers what happened since the last call. Run() lets seconds pass, for
 * tweens and for the 30 seconds that a closed screen stays in memory. A, B and C have the orders
 * 100, 200 and 300 unless a test changes them.
 */
#include "ui/framework/FrameMgr.h"

#include "resources/testing/ResourcesTest.h"
#include "ui/framework/FramesTest.h"

using namespace VlkGame;
using host::GameObject;

namespace {

using Openers = FramesTest;

// An opener goes only after the next screen has shown, and returns when that one closes. The
// "back" given here waits with A's entry and reaches A as its parameter, although C was opened and
// closed in between.
TEST_F(Openers, ComeBackOneByOne) {
  UI::ShowUI("A.prefab")->ShowFrameByPanel("B.prefab", {}, "back");
  EXPECT_EQ(Heard(), "+A +B -A ");
  Logic("B.prefab")->ShowFrameByPanel("C.prefab");
  EXPECT_EQ(Heard(), "+C -B ");
  EXPECT_EQ(frames.VisibleFrames(), Names{"C.prefab"});
  // Longer than the 30 seconds of DefaultDelayDestroyTime: A and B would be destroyed here if
  // being an opener didn't hold them.
  Run(40);  // those that wait for their return stay
  UI::HideUI("C.prefab");
  UI::HideUI("B.prefab");
  EXPECT_EQ(Heard(), "-C +B -B +A(back) ");
}

TEST_F(Openers, ComeBackEvenIfTheyWereClosedBeforeButNotWhereTheyAreForgotten) {
  UI::ShowUI("A.prefab");
  UI::HideUI("A.prefab");
  Heard();
  UI::ShowUI("B.prefab", {}, {"A.prefab"});
  // A was closed before it became an opener, so its countdown was already running; naming it as
  // opener has to outlast that.
  Run(40);
  UI::HideUI("B.prefab");
  EXPECT_EQ(Heard(), "+B -B +A ");
  UI::ShowUI("B.prefab", {}, {"A.prefab"});
  // The last argument cuts the tie to the opener, so -B isn't followed by +A as it was above.
  UI::HideUI("B.prefab", {}, false, true);
  EXPECT_EQ(Heard(), "+B -A -B ");
}

// C closes from within its own opening, and A has to be visible by the time that call returns. The
// second round starts from what the first left in memory, so a repeated opening is covered as
// well.
TEST_F(Openers, ComeBackFromAScreenThatClosesItselfEachTime) {
  NotedUI::closesItself = "C";
  for (int times : {1, 2}) {
    UI::ShowUI("A.prefab")->ShowFrameByPanel("C.prefab");
    EXPECT_EQ(frames.VisibleFrames(), Names{"A.prefab"}) << times;
  }
}

TEST_F(Openers, KeepTheirOwnOpenerWhereTheNextScreenHasTheirHeight) {
  // C now has the order 200 of B, so B would have to leave for two reasons: as the opener and as
  // the earlier of two equals. It must leave without losing its own tie to A, or the last line
  // would find nothing visible.
  c->GetComponent<host::Canvas>()->SortingOrder(200);
  UI::ShowUI("A.prefab")->ShowFrameByPanel("B.prefab");
  Logic("B.prefab")->ShowFrameByPanel("C.prefab");
  UI::HideUI("C.prefab");
  UI::HideUI("B.prefab");
  EXPECT_EQ(frames.VisibleFrames(), Names{"A.prefab"});
}

TEST_F(Openers, WaitForEachScreenThatTheyHaveOpened) {
  UI::ShowUI("A.prefab")->ShowFrameByPanel("B.prefab");
  UI::ShowUI("A.prefab")->ShowFrameByPanel("C.prefab");
  // A is held twice, for B and for C. Cutting the tie of B gives back one hold only, so the
  // destruction of hidden screens must still pass A over and C can bring it back.
  UI::HideUI("B.prefab", {}, false, true);
  UI::DestroyAllHiddenFrames();
  UI::HideUI("C.prefab");
  EXPECT_EQ(frames.VisibleFrames(), Names{"A.prefab"});
  Logic("A.prefab")->ShowFrameByPanel("A.prefab");
  EXPECT_EQ(frames.VisibleFrames(), Names{"A.prefab"}) << "it needn't make way for itself";
}

TEST_F(Openers, ThatWereGivenUpAreDestroyed) {
  UI::ShowUI("A.prefab")->ShowFrameByPanel("B.prefab");
  // A is hidden but held by B, so this call leaves it alone; only after its hold is removed does
  // the same call destroy it.
  UI::DestroyAllHiddenFrames();
  ASSERT_TRUE(UI::GetFrame("A.prefab"));
  frames.RemoveModalNoDestroy("A.prefab");
  UI::DestroyAllHiddenFrames();
  // B still names A as its opener. Closing must cope with an opener that is gone: it logs the
  // broken chain and shows nothing in its place.
  UI::HideUI("B.prefab");
  EXPECT_THAT(log.Take(), testing::HasSubstr("得不到链上的Frame"));
  EXPECT_EQ(Heard(), "+A +B -A ~A -B ");
}

using Closing = FramesTest;

TEST_F(Closing, AScreenThatIsClosedAsItOpensNeverShows) {
  Template("Same.prefab", 100);
  UI::ShowUI("Same.prefab");
  // The handler closes the screen while its logic is being set up. A shares the order 100 with
  // Same.prefab, which would have been hidden if A had got as far as showing.
  UI::InitFrame = {this, [](UILogicBase* logic) { logic->CloseFrame(); }};
  UI::ShowUI("A.prefab");
  UI::InitFrame = nullptr;
  EXPECT_EQ(frames.VisibleFrames(), Names{"Same.prefab"}) << "nobody makes way for it";
  // One step later than above: B is closed right before its OnShow. It hears of its closing but
  // never of a showing, hence "-B " without "+B ".
  Once(UI::OnOpenFrameBeforeOnShow, [](const std::string& name) { UI::HideUI(name); });
  UI::ShowUI("B.prefab");
  EXPECT_EQ(Heard(), "-B ");
  // Here the frame itself is destroyed during its opening, so the caller gets null instead of a
  // logic that no longer exists.
  Once(UI::OnOpenFrameBeforeOnShow, [](const std::string&) { UI::HideAllFrames(true); });
  EXPECT_EQ(UI::ShowUI("B.prefab"), nullptr);
}

TEST_F(Closing, WhoHearsOfItsBackgroundMayCloseAScreenOrOpenIt) {
  Template(FrameMgr::BLACK_BACKGROUND, 50);
  // The load of the background is announced in the middle of another screen's opening. IsResOK()
  // limits the handler to the moment when A has its object but isn't finished opening.
  UI::OnPreLoadFrame += {this, [](const std::string& name) {
                           const VlkGame::Frame* opens = UI::GetFrame("A.prefab");
                           if (name == FrameMgr::BLACK_BACKGROUND && opens && opens->IsResOK()) UI::HideUI("A.prefab");
                         }};
  frames.ShowFrame("A.prefab", {}, true);
  EXPECT_EQ(frames.VisibleFrames(), Names{});

  // With the background destroyed, the next screen that wants it has to load it again, which
  // raises the event once more.
  frames.DestroyFrameByName(FrameMgr::BLACK_BACKGROUND);
  UI::OnPreLoadFrame += {this, [](const std::string& name) {
                           if (name == FrameMgr::BLACK_BACKGROUND && !UI::GetFrame("B.prefab")) UI::ShowUI("B.prefab");
                         }};
  // The last argument asks for a preload only. The handler opens B for real before this request
  // has created its frame, and the stronger wish must win: the preload may not leave B hidden.
  frames.ShowFrame("B.prefab", {}, true, 128, {}, true, true, true);
  EXPECT_TRUE(UI::GetFrame("B.prefab")->IsOpen()) << "it was only to be loaded, but is wanted meanwhile";
}

TEST_F(Closing, AScreenMayBeOpenedAgainByItsOwnHooks) {
  UI::ShowUI("A.prefab");
  // Opening a screen from its own closing hook revokes the closing, even where it was to be
  // destroyed.
  Once(UI::OnPreCloseFrame, [](const std::string& name) { UI::ShowUI(name); });
  UI::HideAllFrames(true);
  EXPECT_EQ(frames.VisibleFrames(), Names{"A.prefab"});

  auto hear = [](VlkGame::Frame*) { NotedUI::heard += "closed "; };
  // Handlers of OnClosed serve one closing. The first one reopens A and adds another, which must
  // wait for the next closing; if the first ran again then, the notes would end with a further "+A
  // ".
  UI::GetFrame("A.prefab")->OnClosed = {[&](VlkGame::Frame* frame) {
    UI::ShowUI("A.prefab");
    frame->OnClosed += hear;
  }};
  Heard();
  UI::HideUI("A.prefab");
  UI::HideUI("A.prefab");
  EXPECT_EQ(Heard(), "-A +A -A closed ");
}

TEST_F(Closing, ScreensStayForAWhile) {
  UILogicBase* logic = UI::ShowUI("A.prefab");
  // Showing an open screen again is noted as = and not as a second +, and below, closing a closed
  // one is noted not at all.
  UI::ShowUI("A.prefab");
  EXPECT_EQ(Heard(), "+A =A ");
  const float seen = CanvasOf("A.prefab")->PlaneDistance();
  UI::HideUI("A.prefab");
  UI::HideUI("A.prefab");
  EXPECT_EQ(Heard(), "-A ");
  // A closed screen is first hidden by moving its canvas beyond the far plane of the camera. Its
  // object stays active until about half of its time has passed: still so after 14 seconds, no
  // more after 17.
  EXPECT_GT(CanvasOf("A.prefab")->PlaneDistance(), camera->FarClip());
  Run(14);
  EXPECT_TRUE(logic->Root()->ActiveSelf());
  Run(3);
  EXPECT_FALSE(logic->Root()->ActiveSelf());
  EXPECT_EQ(UI::ShowUI("A.prefab"), logic);
  EXPECT_EQ(CanvasOf("A.prefab")->PlaneDistance(), seen);

  UI::HideUI("A.prefab");
  // A distance that was set while the screen was hidden counts as the new one; reopening restores
  // the old distance only if nobody has changed it.
  CanvasOf("A.prefab")->PlaneDistance(seen / 2);
  UI::ShowUI("A.prefab");
  EXPECT_EQ(CanvasOf("A.prefab")->PlaneDistance(), seen / 2) << "as it was set meanwhile";
  // The countdown of the earlier closing must have ended with the reopening, or A would vanish
  // while open. The next closing counts from zero: present after 29 seconds, destroyed by 31.
  Run(40);
  UI::HideUI("A.prefab");
  Heard();
  Run(29);
  EXPECT_EQ(Heard(), "");
  Run(2);
  EXPECT_EQ(Heard(), "~A ");
  EXPECT_TRUE(frames.GetFrameList().empty());
}

TEST_F(Closing, OnlyThoseThatAreNamedLeaveOrStay) {
  UI::ShowUI("A.prefab");
  UI::ShowUI("B.prefab");
  frames.HideFramesExcept({"B.prefab"});
  EXPECT_EQ(frames.VisibleFrames(), Names{"B.prefab"});
  // B belongs to A as a sub screen that is hidden. Sparing A therefore spares B from destruction
  // too, and B doesn't come back as the opener of C, so only C is heard.
  UI::ShowUI("A.prefab")->AddSubUILogic("B.prefab", ESubLogicType::Hide);
  UI::ShowUI("C.prefab", {}, {"B.prefab"});
  Heard();
  UI::HideAllFrames(true, {"A.prefab"});
  EXPECT_EQ(Heard(), "-C ~C ");
  EXPECT_EQ(frames.VisibleFrames(), Names{"A.prefab"});
}

TEST_F(Closing, ASubScreenGoesWithItsScreenUnlessTheNextOneHasItToo) {
  UILogicBase* logic = UI::ShowUI("A.prefab");
  logic->AddSubUILogic("B.prefab");
  logic->AddSubUILogic("C.prefab");
  Heard();
  while (!logic->SubUILogicList().empty()) logic->RemoveSubUILogic(logic->SubUILogicList()[0].SubLogicName);
  EXPECT_EQ(Heard(), "-B -C ");

  UI::HideAllFrames(true);
  // The closing tween keeps C on its way out for a quarter of a second. B claims it within that
  // time, so the end of the tween may no longer hide it.
  AddTween<VkGUI::TweenScale>(c, Style::OnHide, 0.25f);
  UI::ShowUI("A.prefab")->AddSubUILogic("C.prefab");
  UI::HideUI("A.prefab");
  UILogicBase* next = UI::ShowUI("B.prefab");
  next->AddSubUILogic("C.prefab");
  Run(1);
  EXPECT_TRUE(UI::GetFrame("C.prefab")->Visible());
  // A is still in memory and has C as a sub screen, as B does. C has to stay when B makes way, and
  // goes only after both are closed.
  next->ShowFrameByPanel("A.prefab");
  Run(1);
  EXPECT_TRUE(UI::GetFrame("C.prefab")->Visible());
  UI::HideUI("A.prefab");
  UI::HideUI("B.prefab");
  Run(1);
  EXPECT_FALSE(UI::GetFrame("C.prefab")->Visible());
}

using Layers = FramesTest;

TEST_F(Layers, OfTwoScreensWithTheSameOrderTheLaterStays) {
  Template("Same.prefab", 100);
  UI::ShowUI("A.prefab");
  UI::ShowUI("Same.prefab");
  EXPECT_EQ(frames.VisibleFrames(), Names{"Same.prefab"});
  UI::ShowUI("A.prefab");
  // A reopens itself as it is told to make way. Two screens of one order can't both stay, so the
  // newcomer has to yield.
  Once(UI::OnPreCloseFrame, [](const std::string& name) { UI::ShowUI(name); });
  UI::ShowUI("Same.prefab");
  EXPECT_EQ(frames.VisibleFrames(), Names{"A.prefab"}) << "it doesn't make way";
  EXPECT_FALSE(UI::GetFrame("Same.prefab")->Visible());
}

TEST_F(Layers, AScreenLiesOverItsOpener) {
  UI::ShowUI("C.prefab");
  UI::ShowUI("A.prefab", {}, {"C.prefab"});
  // The opener has 300, and the screen is lifted to 100 above it. The lift lasts for this opening:
  // opened by itself, A has its own 100 again.
  EXPECT_EQ(CanvasOf("A.prefab")->SortingOrder(), 400);
  UI::HideUI("A.prefab");
  UI::ShowUI("A.prefab");  // by itself
  EXPECT_EQ(CanvasOf("A.prefab")->SortingOrder(), 100);
  UI::HideUI("A.prefab");
  UI::ShowUI("B.prefab");
  CanvasOf("B.prefab")->SortingOrder(-200);
  UI::GetFrame("B.prefab")->GetBottomPanel(true);
  UI::ShowUI("A.prefab", {}, {"B.prefab"});
  // 100 above the opener would be -100, and A is higher than that already, so it keeps its own
  // order.
  EXPECT_EQ(CanvasOf("A.prefab")->SortingOrder(), 100);

  Template("Low.prefab", 0);
  // 100 of A and 100 more make 200. The second round shows that lifts don't add up over several
  // openings.
  for (int times : {1, 2}) {
    UI::ShowUI("Low.prefab", {}, {"A.prefab"});
    EXPECT_EQ(CanvasOf("Low.prefab")->SortingOrder(), 200) << times;
    UI::HideUI("Low.prefab");
  }
}

// A and B want it, B twice as dark.
class BlackBackground : public FramesTest {
 protected:
  void SetUp() override {
    FramesTest::SetUp();
    panel = Panel(Template(FrameMgr::BLACK_BACKGROUND, 1), "black");
    // The alpha is given in 255ths: 51 makes 0.2 for A, and 102 makes 0.4 for B and also for the
    // screens that later tests add. C has no entry and wants no background.
    UI::Externals::FunGetUICommonCfg = {this, [](const std::string& name) {
                                          using Config = Facade::UICommonConfig;
                                          return name == "C.prefab" ? std::nullopt
                                                                    : std::optional(Config{true, name[0] == 'A' ? 51 : 102});
                                        }};
  }
  static Frame* Black() { return UI::GetFrame(FrameMgr::BLACK_BACKGROUND); }
  static float Alpha() { return Black()->gameObject()->GetComponentInChildren<host::Image>()->Color().a; }
  GameObject* panel = nullptr;
};

TEST_F(BlackBackground, LiesUnderTheTopmostThatWantsIt) {
  UI::ShowUI("A.prefab");
  UI::ShowUI("B.prefab");
  UI::ShowUI("C.prefab");
  // The background lies 5 below its screen, so 195 belongs to B with 200. C is higher but doesn't
  // want it and is passed over.
  EXPECT_TRUE(Black()->Visible() && Black()->Canvas()->SortingOrder() == 195 && Alpha() == 0.4f);
  EXPECT_EQ(frames.GetLastVisibleFrame(), "C.prefab");
  UI::HideUI("B.prefab");
  EXPECT_TRUE(Black()->Canvas()->SortingOrder() == 95 && Alpha() == 0.2f);
  // A larger distance is farther from the camera, so the background is behind A in depth as well
  // as in order.
  EXPECT_EQ(Black()->Canvas()->PlaneDistance(), CanvasOf("A.prefab")->PlaneDistance() + 1);
  UI::ShowUI("B.prefab");
  // The background isn't named among those to keep, yet stays as long as A needs it.
  frames.HideFramesExcept({"A.prefab"});
  EXPECT_TRUE(Black()->Visible() && Alpha() == 0.2f);
  UI::CloseAllFrameCanvas({});
  EXPECT_FALSE(Black()->Visible()) << "it would darken the full-screen one that has switched the others off";
  UI::OpenAllFrameCanvas();
  EXPECT_TRUE(Black()->Visible() && Black()->Canvas()->Enabled());
  UI::HideUI("A.prefab");
  EXPECT_FALSE(Black()->Visible());
}

TEST_F(BlackBackground, IsForWhoeverIsOpenWhenItComes) {
  GameObject* late = Template(FrameMgr::BLACK_BACKGROUND, 1);
  // Without an internal template the request goes to the function below, which keeps the answer
  // until the test calls load(). By then A, which caused the request, is closed and B is open.
  UI::RegisterInternalAsset(FrameMgr::BLACK_BACKGROUND, nullptr);
  std::function<void()> load;
  UI::Externals::GetInstanceAssetAction = {this, [&](const std::string& name, UI::Externals::Got<GameObject> got, auto) {
                                             load = [=] { got(name, GameObject::Instantiate(late)); };
                                           }};
  UI::ShowUI("A.prefab");
  UI::HideUI("A.prefab");
  UI::ShowUI("B.prefab");
  load();
  EXPECT_TRUE(Black()->Visible());
}

TEST_F(BlackBackground, LoadsTogetherWithTheFirstThatWantsIt) {
  UI::RegisterInternalAsset(FrameMgr::BLACK_BACKGROUND, nullptr);
  std::map<std::string, std::function<void()>> loads;
  UI::Externals::GetInstanceAssetAction = {this, [&](const std::string& name, UI::Externals::Got<GameObject> got, auto) {
                                             // The callback and the name are copied because they
                                             // are used after this function has returned.
                                             loads[name] = [=, this] { got(name, Template(name, 1)); };
                                           }};
  UI::ShowUI("Late.prefab");
  ASSERT_EQ(loads.size(), 2u);
  loads[FrameMgr::BLACK_BACKGROUND]();
  // The background came first and has to wait: there is no visible screen yet that it could lie
  // under.
  EXPECT_FALSE(Black()->Visible());
  loads["Late.prefab"]();
  EXPECT_TRUE(Black()->Visible());
}

TEST_F(BlackBackground, ComesAtOnceWithAScreenThatDoes) {
  UI::RegisterInternalAsset(FrameMgr::BLACK_BACKGROUND, nullptr);
  Facade::Common::External::downloadOkCacheDict = {"Prompt.prefab", FrameMgr::BLACK_BACKGROUND};
  UI::Externals::GetInstanceAssetSyncFunc = {this, [this](const std::string& name) { return Template(name, 1); }};
  // The check follows without any time passing, so the background must take the same synchronous
  // way as its screen.
  UI::ShowUI("Prompt.prefab", {}, {}, false);
  EXPECT_TRUE(Black()->Visible());
}

TEST_F(BlackBackground, IsAsDarkAsTheTopmostAsksAlsoAfterItsFade) {
  AddTween<VkGUI::TweenAlpha>(panel, Style::OnShow, 0.25f);
  UI::ShowUI("A.prefab");
  // The fade starts from 0 and has to end at the 0.2 of A, not at full black. When B opens over
  // it, the visible background takes 0.4 at once, without a new fade.
  EXPECT_EQ(Alpha(), 0);
  Run(0.5f);
  EXPECT_EQ(Alpha(), 0.2f);
  UI::ShowUI("B.prefab");
  EXPECT_EQ(Alpha(), 0.4f);
  UI::HideUI("A.prefab");
  UI::HideUI("B.prefab");
  UI::ShowUI("B.prefab");
  EXPECT_EQ(Alpha(), 0.4f) << "one dialog follows the other";
}

// With a screen that a resource manager loads.
class Loading : public FramesTest {
 protected:
  void SetUp() override {
    FramesTest::SetUp();
    UI::Externals::LayerDefUI = UI::Externals::LayerDefEffect = 5;
    frames.Start();
  }
  // The layers are static and would outlive the test, so they are set back to -1 for those that
  // follow.
  void TearDown() override {
    FramesTest::TearDown();
    UI::Externals::LayerDefUI = UI::Externals::LayerDefEffect = -1;
  }
  void Load() {
    EXPECT_TRUE(resources.Run([&] { return frames.IsUILoaded("Loaded.prefab"); }));
  }
  Velkin::Resources::ResourcesTest resources{
      {{"ui/Loaded.prefab", R"({"components": {"RectTransform": {}, "Canvas": {"sortingOrder": 9}}})"},
       {"ui/NoScreen.txt", "text"}}};
};

TEST_F(Loading, TheOpenerStaysUntilTheNextScreenHasCome) {
  UI::ShowUI("A.prefab");
  UI::ShowUI("Loaded.prefab", "p", {"A.prefab"});
  EXPECT_EQ(Heard(), "+A ");
  Load();
  EXPECT_EQ(UI::GetFrame("Loaded.prefab")->gameObject()->Layer(), 5);
  UI::HideUI("Loaded.prefab");
  // Each side of the change overlaps or adjoins: Loaded shows before A goes, and A returns in the
  // same call in which Loaded closes.
  EXPECT_EQ(Heard(), "+Loaded(p) -A -Loaded +A ") << "something shows at any time";
}

TEST_F(Loading, AScreenThatWasGivenUpMeanwhileStaysHiddenUnlessItIsAskedForAgain) {
  std::string topmost;
  UI::OnVisibleFrameChanged += {this, [&](const std::string& name) { topmost = name; }};
  UI::ShowUI("Loaded.prefab");
  UI::HideUI("Loaded.prefab");
  EXPECT_EQ(topmost, "");
  // The second request comes while the first load is still running, and revokes the giving up.
  UI::ShowUI("Loaded.prefab");
  Load();
  EXPECT_EQ(topmost, "Loaded.prefab");
  UI::HideAllFrames(true);
  Heard();

  UI::ShowUI("C.prefab")->ShowFrameByPanel("A.prefab");
  UI::ShowUI("Loaded.prefab", {}, {"A.prefab"});
  UI::HideUI("Loaded.prefab");
  Load();
  // Loaded was given up before it came, so A never had to make way for it, and A's own tie to C is
  // untouched.
  EXPECT_EQ(Heard(), "+C +A -C ");
  UI::HideUI("A.prefab");
  EXPECT_EQ(Heard(), "-A +C ") << "its opener keeps its own";
}

TEST_F(Loading, ASubScreenThatComesTooLateForItsScreenShowsOnlyIfItWasWantedForItself) {
  std::string topmost;
  UI::OnVisibleFrameChanged += {this, [&](const std::string& name) { topmost = name; }};
  for (bool wanted : {false, true}) {
    UI::ShowUI("A.prefab")->AddSubUILogic("Loaded.prefab", ESubLogicType::Show);
    UI::HideUI("A.prefab");
    // Being a sub screen of the closed A isn't enough to show what arrives late; a request of its
    // own is. Destroying everything at the end makes the second round load again.
    if (wanted) UI::ShowUI("Loaded.prefab");
    Load();
    EXPECT_EQ(topmost, wanted ? "Loaded.prefab" : "");
    EXPECT_EQ(UI::GetFrame("Loaded.prefab")->Visible(), wanted);
    UI::HideAllFrames(true);
  }
}

TEST_F(Loading, AMissingTemplateLeavesTheScreenAsItWas) {
  UI::ShowUI("A.prefab");
  UI::ShowUI("None.prefab", {}, {"A.prefab"});
  EXPECT_EQ(log.Take(), "[VlkGUIFrame.OnLoad] obj is null : None.prefab\n");
  // The logic throws while B is being opened. The half-built B is destroyed, "~B " without "+B ",
  // and its opener A isn't hidden.
  NotedUI::fails = true;
  UI::ShowUI("B.prefab", {}, {"A.prefab"});
  NotedUI::fails = false;
  EXPECT_THAT(log.Take(), testing::HasSubstr("B.prefab: std::runtime_error: oops"));
  EXPECT_EQ(Heard(), "+A ~B ");
  // Unlike None.prefab, this name is known to the resource manager, but it holds text and no
  // screen. The failure comes only with the load, and the frame must then disappear.
  UI::ShowUI("NoScreen.txt", {}, {"A.prefab"});
  EXPECT_TRUE(resources.Run([&] { return !UI::GetFrame("NoScreen.txt"); }));
  EXPECT_EQ(Heard(), "");
  EXPECT_THAT(log.Take(), testing::HasSubstr("NoScreen.txt"));
  EXPECT_EQ(frames.VisibleFrames(), Names{"A.prefab"});
}

TEST_F(Loading, WhatWasWantedAheadAndThenNoMoreGoesAfterItsTime) {
  Preload("Loaded.prefab");
  UI::HideUI("Loaded.prefab");
  Load();
  // Nobody will close this screen any more, so its 30 seconds have to run although it was given up
  // before it had loaded.
  Run(32);
  EXPECT_FALSE(UI::GetFrame("Loaded.prefab"));
}

using Preloading = FramesTest;

TEST_F(Preloading, AScreenStaysHiddenWithAllThatBelongsToIt) {
  struct Control : GameUIComponent {
    // The cast asks for exactly const char*, the type that a string literal has inside std::any;
    // another type would throw.
    void OnShow(const std::any& param) override { NotedUI::heard += std::any_cast<const char*>(param); }
  };
  UI::InitFrame += {this, [](UILogicBase* logic) {
                      if (logic->Frame->ResName != "A.prefab") return;
                      logic->AddSubUILogic("C.prefab");
                      logic->Make<Control>(logic->Root());
                    }};
  UI::ShowUI("B.prefab");
  // B gets the order of A. A preload must not drive out a visible screen, as nothing is shown yet.
  b->GetComponent<host::Canvas>()->SortingOrder(100);
  Preload("A.prefab");
  EXPECT_TRUE(frames.IsUILoaded("A.prefab") && !UI::GetFrame("A.prefab")->Visible());
  EXPECT_EQ(frames.VisibleFrames(), Names{"B.prefab"});
  Heard();
  UI::ShowUI("A.prefab", "now");
  // The order is fixed: first the logic of A, then its components, then its sub screens. "now" is
  // noted without a space, so "+C " follows it directly.
  EXPECT_EQ(Heard(), "+A(now) now+C ") << "what belongs to it has waited for the player";
}

TEST_F(Preloading, ServesTheNextOpening) {
  AddTween<VkGUI::TweenScale>(a, Style::OnShow, 0.5f);
  Note(UI::OnShowTweenFinished, "shown");
  Preload("A.prefab");
  Run(0.3f);
  Heard();
  UI::ShowUI("A.prefab");
  // 0.6 seconds have passed since the preload but only 0.3 since the opening. The tween of 0.5
  // must count from the opening, so it ends in the next step.
  Run(0.3f);
  EXPECT_EQ(Heard(), "+A ") << "it has only begun to come";
  Run(0.3f);
  EXPECT_EQ(Heard(), "shown ");
  UI::HideUI("A.prefab");
  Run(20);
  // Preloading a closed screen starts its time anew: 40 seconds after the closing it is still
  // there.
  Preload("A.prefab");
  Run(20);
  EXPECT_TRUE(UI::GetFrame("A.prefab")) << "asked for again before its time was over";
}

using Manager = FramesTest;

TEST_F(Manager, CodeThatIsLoadedLaterGoesFirst) {
  {
    // The registration lasts as long as this object and goes before the earlier one for the same
    // name. The screen is destroyed inside the block, so that the next opening makes a new logic
    // from the earlier registration.
    UILogicFact::Registration later("A.prefab", []() -> UILogicBase* { return new UILogicBase; });
    EXPECT_FALSE(dynamic_cast<NotedUI*>(UI::ShowUI("A.prefab")));
    UI::HideAllFrames(true);
  }
  EXPECT_TRUE(dynamic_cast<NotedUI*>(UI::ShowUI("A.prefab")));
}

TEST_F(Manager, UpdatesLogicsAtTheirPace) {
  auto* logic = static_cast<NotedUI*>(UI::ShowUI("A.prefab"));
  logic->UpdateInterval = 0.5f;
  Run(2.1f);
  // 2.1 seconds at 0.5 each give 4 updates, with one more or less for the frame times. The counter
  // is set to 0 here, so that the last check counts only updates after the closing.
  EXPECT_NEAR(std::exchange(logic->updates, 0), 4, 1);
  UI::HideUI("A.prefab");
  Run(1);
  EXPECT_EQ(logic->updates, 0);
}

TEST_F(Manager, TracesTheLastRequests) {
  for (const char* name : {"A.prefab", "B.prefab", "A.prefab", "B.prefab", "A.prefab", "C.prefab"}) UI::ShowUI(name);
  const std::string traced = frames.GetTraceUIShowInfo();
  // Six requests are made and five are kept, which leaves four commas. The newest, C, comes first.
  EXPECT_EQ(std::ranges::count(traced, ','), 4);
  EXPECT_THAT(traced, testing::StartsWith("C.prefab@"));
}

TEST_F(Manager, ShowsItsScreensAgainAfterARestart) {
  frames.ShowUI(false);
  frames.Dispose();
  // Dispose must undo ShowUI(false), since the root object outlives it.
  EXPECT_TRUE(frames.GetRoot()->ActiveSelf());
}

}  // namespace
