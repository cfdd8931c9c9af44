/*
 * Tests how screens behave over time: Run lets time pass, and Heard answers what the logics and
 * the noted events have told since it was last asked. In that text "+A" stands for a show, "-A"
 * for a hide and "!A" for a new language. The first group covers tweens that are turned round, cut
 * short or without length; the second covers canvases, language and destruction.
 */
#include "ui/framework/Frame.h"

#include "host/draw/SpriteRenderer.h"
#include "ui/framework/FramesTest.h"
#include "ui/widgets/effects/UIEffectScale.h"

using namespace VlkGame;
using host::GameObject;

namespace {

using Tweens = FramesTest;

TEST_F(Tweens, AScreenComesAndGoesWithThem) {
  AddFades(a, 0.25f, 0.5f);
  // The show takes 0.25 of delay and 0.25 of fading, so it isn't over after 0.4 seconds but is
  // after 0.7.
  a->GetComponent<VkGUI::TweenAlpha>()->delay = 0.25f;
  Note(UI::OnShowTweenFinished, "shown");
  Note(UI::OnCloseFrame, "closed");
  const Frame* frame = UI::ShowUI("A.prefab")->Frame;
  EXPECT_EQ(AlphaOf(frame), 0);
  Run(0.4f);
  EXPECT_EQ(Heard(), "+A ");
  Run(0.3f);
  EXPECT_EQ(Heard(), "shown ");
  EXPECT_EQ(AlphaOf(frame), 1);
  UI::HideUI("A.prefab");
  Run(0.25f);
  EXPECT_TRUE(frame->Visible() && AlphaOf(frame) < 1);
  // Half of the 0.5 seconds for leaving are gone. Show cancels the pending Close, so no "closed"
  // is heard next.
  UI::ShowUI("A.prefab");
  Run(1);
  EXPECT_EQ(Heard(), "-A +A shown ");
  UI::HideUI("A.prefab");
  Run(0.6f);
  EXPECT_EQ(Heard(), "-A closed ");
  EXPECT_FALSE(frame->Visible());
}

TEST_F(Tweens, OneThatClosesItselfAtOnceIsSeenLeavingOnlyByWhoHasSeenIt) {
  AddFades(a, 0.25f, 0.5f);
  Note(UI::OnCloseFrame, "closed");
  Frame* frame = UI::ShowUI("A.prefab")->Frame;
  Run(1);
  frame->OnClosed += [](VlkGame::Frame*) {
    NotedUI::closesItself = "A";
    UI::ShowUI("A.prefab");
  };
  Heard();
  UI::HideUI("A.prefab");
  // The fade takes 0.5 of the 0.6 seconds. The second close fits into the rest only because a
  // frame that closes as soon as it opens goes without tweens.
  Run(0.6f);
  EXPECT_EQ(Heard(), "-A closed +A -A closed ") << "nobody has seen it again";
  EXPECT_FALSE(frame->Visible());
}

TEST_F(Tweens, OneThatGoesMoreSlowlyThanItsOpenerLetsThatComeBack) {
  AddFades(a, 0.25f, 0.5f);
  AddTween<VkGUI::TweenScale>(b, Style::OnHide, 0.75f);
  UI::ShowUI("A.prefab")->ShowFrameByPanel("B.prefab");
  UI::HideUI("B.prefab");
  Run(1);
  EXPECT_EQ(frames.VisibleFrames(), Names{"A.prefab"});
}

TEST_F(Tweens, WithoutADurationTheyEndAtOnce) {
  AddTween<VkGUI::TweenScale>(a, Style::OnShow, 0)->to = host::Vec3(2);
  // No Run comes between: a tween of length 0 has reached its end when ShowUI returns.
  EXPECT_EQ(UI::ShowUI("A.prefab")->Root()->transform()->LocalScale().x, 2);
}

TEST_F(Tweens, FadesTurnRoundWhereTheyAre) {
  AddFades(a, 0.5f, 0.5f);
  const Frame* frame = UI::ShowUI("A.prefab")->Frame;
  Run(0.2f);
  const float before = AlphaOf(frame);
  UI::HideUI("A.prefab");
  Run(0);
  EXPECT_TRUE(AlphaOf(frame) > 0 && AlphaOf(frame) < before);
  const float back = AlphaOf(frame);
  UI::ShowUI("A.prefab");
  Run(0.1f);
  EXPECT_TRUE(AlphaOf(frame) > back && AlphaOf(frame) < 1);
  UI::HideUI("A.prefab");
  Run(1);
  UI::ShowUI("A.prefab");
  // Without a Run since the show, the hide is immediate, although its tween would take 0.5
  // seconds.
  UI::HideUI("A.prefab");
  EXPECT_FALSE(frame->Visible()) << "nobody has seen it";
}

TEST_F(Tweens, AScreenThatWasGoneComesInAllTheWayWhateverItsLogicHasStopped) {
  GameObject* panel = Node(b, "Panel");
  panel->AddComponent<host::CanvasGroup>();
  AddTween<VkGUI::TweenScale>(panel, Style::OnShow, 0.5f)->from = host::Vec3(0);
  AddTween<VkGUI::TweenAlpha>(panel, Style::OnHide, 0.5f)->to = 0;
  Frame* frame = UI::ShowUI("B.prefab")->Frame;
  // Until here the variable meant the template's node; from now on it means that of the frame on
  // the screen.
  panel = frame->GetCtrl("Panel");
  auto size = [&] { return panel->transform()->LocalScale().x; };
  Run(1);
  frame->OnClosed = {[&](VlkGame::Frame*) {
    Once(UI::OnOpenFrameBeforeOnShow, [&](const std::string&) { panel->GetComponent<VkGUI::TweenScale>()->ResetToEnd(); });
    UI::ShowUI("B.prefab");
    EXPECT_EQ(size(), 0);
  }};
  UI::HideUI("B.prefab");
  Run(2);
  EXPECT_TRUE(frame->IsOpen());
  EXPECT_EQ(size(), 1);
}

using Screen = FramesTest;

TEST_F(Screen, AllItsCanvasesFollowIt) {
  Frame* frame = UI::ShowUI("A.prefab")->Frame;
  // The canvas and the sprite are added after this call and still move with the frame, since
  // SetAddLayer collects them anew: 110 becomes 115 and 105 becomes 110.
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
  UI::HideUI("A.prefab");
  UI::CloseAllFrameCanvas({});
  UI::ShowUI("A.prefab");
  EXPECT_TRUE(frame->Canvas()->Enabled()) << "it opens over the one that had all others switched off";
  UI::CloseAllFrameCanvas({});
  UI::ShowUI("A.prefab");
  EXPECT_TRUE(frame->Canvas()->Enabled()) << "also where it is open already";
}

TEST_F(Screen, AHiddenOneHearsOfANewLanguageBeforeItShows) {
  Preload("C.prefab");
  UI::ShowUI("A.prefab")->ShowFrameByPanel("B.prefab");
  Heard();
  // B is open and hears at once. A, which made way for B, and C, which is only preloaded, hear
  // just before their next show, and a further show doesn't repeat it.
  frames.OnLanguageChanged();
  EXPECT_EQ(Heard(), "!B ");
  UI::HideUI("B.prefab");
  EXPECT_EQ(Heard(), "-B !A +A ");
  UI::ShowUI("C.prefab");
  EXPECT_EQ(Heard(), "!C +C ");
  UI::HideUI("A.prefab");
  UI::ShowUI("A.prefab");
  EXPECT_EQ(Heard(), "-A +A ");
}

TEST_F(Screen, AWindowLeavesItsParentAndAFrameTheManager) {
  auto* parent = new VlkGame::Window;
  for (const char* name : {"a", "b", "c"}) parent->AddChild(std::make_unique<VlkGame::Window>(name));
  Ref<VlkGame::Window> last = parent->GetChildWindow(2);
  // Once a is gone, b stands at index 0; c goes with the parent, which empties the Ref to it.
  host::DestroyNow(parent->GetChildWindow("a"));
  Run(0);
  EXPECT_EQ(parent->GetChildWindow("b"), parent->GetChildWindow(0));
  VlkGame::Window::Destroy(parent);
  EXPECT_FALSE(last);

  Frame::Destroy(UI::ShowUI("A.prefab")->Frame);
  Run(0);
  EXPECT_TRUE(!UI::GetFrame("A.prefab") && frames.VisibleFrames().empty());
}

}  // namespace
