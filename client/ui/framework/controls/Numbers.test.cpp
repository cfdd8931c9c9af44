/*
 * Checks countdowns, running numbers, bars, folding panels, dropdowns and a closable popup by
 * binding controls to nodes made by hand and letting time pass with Run. The fixture makes a new
 * screen for each test and starts the countdown module. Callbacks add to `ended`, which is not set
 * back within a test, so an expected count includes the ends before it.
 */
#include "host/canvas/Text.h"
#include "ui/framework/UITest.h"
#include "ui/framework/controls/GameAdvancedCountDown.h"
#include "ui/framework/controls/GameCountDown.h"
#include "ui/framework/controls/GameDropdown.h"
#include "ui/framework/controls/GameJumpNumber.h"
#include "ui/framework/controls/GamePanelExpander.h"
#include "ui/framework/controls/GameProgressBar.h"
#include "ui/framework/controls/GameUIWithBlackBack.h"
#include "ui/widgets/layout/DropdownEx.h"
#include "ui/widgets/text/AdvancedText.h"
#include "ui/widgets/tween/TweenPlace.h"

using namespace VlkGame;
using host::GameObject;
using Opt = ECountDownOpt;

namespace {

class Numbers : public UITest {
 protected:
  void SetUp() override {
    UITest::SetUp();
    CountDownMod::Inst().Start();
    screen = GameObject::Instantiate(Template("Screen", 1));
  }
  template <class T>
  std::shared_ptr<T> Bind(GameObject* node) {
    return GameUIComponent::Make<T>(node, nullptr, nullptr);
  }
  template <class T>
  std::shared_ptr<T> Label() {
    GameObject* node = Node(screen, "Number");
    node->AddComponent<host::Text>();
    return Bind<T>(node);
  }
  GameObject* screen = nullptr;
  int ended = 0;
};

TEST_F(Numbers, CountDownsAreWrittenAsAskedFor) {
  auto time = Label<GameCountDown>();
  // 3725 is 3600 + 2 * 60 + 5, and 90061 is 86400 + 3600 + 60 + 1, so that one begins with a day.
  // SecondValid_Only splits nothing off and leaves 3725 whole. 86,400,000 seconds are 1000 days,
  // for which a fixed phrase is expected instead of a number.
  const std::tuple<double, int, const char*> cases[] = {
      {3725, Opt::All, "01时02分05秒"},
      {90061, Opt::All, "1天 01时01分01秒"},
      {59, Opt::MinuteValueHaveShow | Opt::SecondValid, "59秒"},
      {65, Opt::MinuteValueHaveShow | Opt::SecondValid_NO, "01分5秒"},
      {3725, Opt::HourValid_NO | Opt::MinuteValid_NO, "1时2分"},
      {3725, Opt::SecondValid_Only, "3725"},
      {5, Opt::SecondValueHaveShow, "05秒"},
      {86'400'000, Opt::All, "遥遥无期"},
  };
  for (auto [seconds, opt, text] : cases) {
    time->ChangeShowTimeOnly(seconds, opt);
    EXPECT_EQ(time->Text(), text);
  }
  time->ShowFormat = "in {0}!";
  time->ChangeShowTimeOnly(5, Opt::SecondValid);
  EXPECT_EQ(time->Text(), "in 05秒!");
}

TEST_F(Numbers, CountDownsEndOnce) {
  auto time = Label<GameCountDown>();
  std::string seen;
  time->RemainderCondition = 2;
  time->RemainderCall = {screen, [&] { seen += time->Text() + " "; }};
  time->SetEndCallBack({screen, [&] { ++ended; }});
  time->StartRun(4, Opt::SecondValid_Only);
  time->SetVisible(false);  // it goes on
  Run(3.9f);
  // The remainder call comes once, when the text already shows 2, and the end is not heard a tenth
  // of a second early.
  EXPECT_TRUE(seen == "2 " && ended == 0);
  Run(0.2f);  // lands on 0
  Run(2);
  EXPECT_EQ(ended, 1);

  // Neither a run of 0 seconds that is replaced at once nor one that is reset may report an end.
  time->StartRun(0, Opt::SecondValid_Only);
  time->StartRun(9, Opt::SecondValid_Only);
  time->Reset();
  Run(1);
  EXPECT_EQ(ended, 1);
  time->StartRun(3000, Opt::SecondValid_Only);
  // 3000 in steps of 300 takes 10 steps, and at 30 a second that is a third of a second.
  EXPECT_FLOAT_EQ(time->SetDecayState(300), 10 / 30.0f);
  for (int i = 0; i < 10; ++i) Run(0);
  EXPECT_TRUE(time->Text() == "0" && ended == 1);
  // The tenth step shows 0, but the end is heard with the one after it.
  Run(0);
  EXPECT_EQ(ended, 2);
  time->StartRun(3000, Opt::SecondValid_Only);
  time->SetDecayState(300);
  time->Stop();
  // The quick decay must not carry over: after a second and a half, a run of 9 shows 8.
  time->StartRun(9, Opt::SecondValid_Only);
  Run(1.5f);
  EXPECT_TRUE(time->Text() == "8" && ended == 2) << time->Text();

  time->EndCall = {screen, [&] {
                     time->StartRun(1, Opt::SecondValid_Only);
                     ++ended;
                   }};
  time->StartRun(1, Opt::ADDMode | Opt::SecondValid_Only);
  Run(2);
  EXPECT_TRUE(time->Text() == "3" || time->Text() == "4") << time->Text();
  // The end callback starts another run of one second, so 3.5 seconds hold three ends: 2 + 3 = 5.
  time->StartRun(1, Opt::SecondValid_Only);
  Run(3.5f);
  EXPECT_EQ(ended, 5);
  time->Dispose(false);
  Run(2);
  EXPECT_EQ(ended, 5);
}

TEST_F(Numbers, DigitsCanBePictures) {
  auto time = Bind<GameAdvancedCountDown>(Node(screen, "Digits"));
  time->AdvancedText = time->gameObject->AddComponent<VkGUI::AdvancedText>();
  time->RepalceStr = "#";
  time->countDownSecond = 12;
  time->SetEndCallBack({screen, [&] { ++ended; }});
  time->StartRun();
  // The mark goes before each digit, so 12 becomes "#1#2"; three seconds later 9 needs one mark.
  EXPECT_EQ(time->AdvancedText->text(), "#1#2");
  Run(3);
  EXPECT_EQ(time->AdvancedText->text(), "#9");
  Run(11);
  EXPECT_TRUE(time->AdvancedText->text().empty() && ended == 1);

  time->IsAddMode = true;
  time->StartRun();
  // Half a second off the ticks, so that a frame more or less can't change the digit in the checks
  // below.
  Run(1.5f);
  for (const char* second : {"#1", "#2", "#3"}) {
    EXPECT_EQ(time->AdvancedText->text(), second);
    Run(1);
  }
}

TEST_F(Numbers, NumbersRunToTheirValue) {
  auto number = Label<GameJumpNumber>();
  number->StartRun(0, 1200);
  EXPECT_EQ(number->Text(), "0");
  Run(0.3f);
  // Both are right, depending on how the frames fall.
  EXPECT_TRUE(number->Text() == "200" || number->Text() == "300") << number->Text();
  Run(1.5f);
  EXPECT_EQ(number->Text(), "1,200");
  number->StartRun(500, 100);
  // A fall from 500 is expected to be over after 0.2 seconds, when the climb above was still on
  // its way.
  Run(0.2f);
  EXPECT_EQ(number->Text(), "100");
  number->PercentageFormat = true;
  // The value counts hundredths of a percent: 1234 is 12.34%, shown with one decimal.
  number->SetFormatText(1234);
  EXPECT_EQ(number->Text(), "12.3%");

  auto money = Label<GameCurrencyJumpNumber>();
  const std::vector<std::string> units{"", "万", "亿"}, thousands{"", "K", "M"};
  // 123456 / 10,000 is 12.3万 and 1.5e12 / 100,000,000 is 15000亿. 1999 gives "1.9K", since the
  // decimals are cut and not rounded. Type 3 writes nothing, so the last case expects the text of
  // the case before it and has to follow it.
  const std::tuple<int, double, const char*> cases[] = {{0, 9999, "9999"}, {0, 123456, "12.3万"}, {1, 1.5e12, "15000亿"},
                                                        {2, 999, "999"},   {2, 1999, "1.9K"},     {2, 5e9, "5000.0M"},
                                                        {3, 1, "5000.0M"}};
  for (auto [type, value, text] : cases) {
    money->SetFormatText(type, type == 2 ? thousands : units, value);
    EXPECT_EQ(money->Text(), text);
  }
}

TEST_F(Numbers, BarsRunToTheirValue) {
  GameObject* node = Panel(screen, "Bar");
  auto* slider = node->AddComponent<host::Slider>();
  slider->HandleRect(Node(node, "Handle")->transform()->rectTransform());
  auto bar = Bind<GameProgressBar>(node);
  auto total = Label<GameLabel>();
  auto end = Func<void>(screen, [&] { ++ended; });
  bar->TweenValueWithTime(1, 0.5f, total, 2000, end);
  Run(0.25f);
  EXPECT_TRUE(bar->Value() > 0.2f && bar->Value() < 0.6f && ended == 0) << bar->Value();
  Run(0.4f);
  EXPECT_TRUE(bar->Value() == 1 && ended == 1);
  EXPECT_EQ(total->Text(), "2,000/2,000");
  bar->TweenValueWithTime(1, 0.5f, nullptr, 0, end);
  bar->TweenValueWithTime(0.5f, 0, nullptr, 0, end);
  // Both ends are heard without a frame in between: the first bar was at 1 already, the second had
  // no time to take.
  EXPECT_TRUE(ended == 3 && bar->Value() == 0.5f);
  bar->TweenValueWithTime(0, 0.5f, nullptr, 0, end);
  // Hidden before a frame has passed, the bar stays at 0.5 and its callback is dropped.
  bar->OnHide();
  Run(1);
  EXPECT_TRUE(ended == 3 && bar->Value() == 0.5f);

  bar->OnValueChanged = {screen, [&](float value) {  // full: the next level begins
                           if (value == 1) {
                             bar->SetValueWithoutNotify(0);
                             bar->TweenValueWithTime(0.25f, 0.5f, nullptr, 0, end);
                           }
                         }};
  // This run has no callback of its own, so the fourth end can only come from the run started
  // inside OnValueChanged, which the end of this one must not stop.
  bar->TweenValueWithTime(1, 0.25f);
  Run(0.5f);
  EXPECT_TRUE(bar->Value() < 0.25f && ended == 3);
  Run(0.5f);
  EXPECT_TRUE(bar->Value() == 0.25f && ended == 4);
  bar->OnValueChanged = nullptr;

  bar->SetFullHideHandle(true);
  EXPECT_TRUE(slider->HandleRect()->gameObject()->ActiveSelf());
  // 0.99 of 1 counts as full and hides the handle; with a maximum of 2 the bar is not even half
  // full, and it returns.
  bar->Value(0.99f);
  EXPECT_FALSE(slider->HandleRect()->gameObject()->ActiveSelf());
  bar->MaxValue(2);
  EXPECT_TRUE(slider->HandleRect()->gameObject()->ActiveSelf()) << "there is more to reach";
  bar->MaxValue(0.5f);
  bar->Value(NAN);
  EXPECT_EQ(bar->Value(), 0);
}

TEST_F(Numbers, PanelsUnfoldAndFoldUp) {
  GameObject* node = Node(screen, "Panel");
  auto add = [&](float from, float to) {
    auto* tween = node->AddComponent<VkGUI::TweenPosition>();
    tween->from = {from, 0, 0};
    tween->to = {to, 0, 0};
    tween->duration = 0.25f;
    // Off until the panel plays them, or both would pull at the node at once.
    tween->Enabled(false);
    return tween;
  };
  auto *collapse = add(0, 300), *expand = add(300, 0);
  node->transform()->rectTransform()->AnchoredPosition({300, 0});
  auto panel = Bind<GamePanelExpander>(node);
  panel->Toggle();  // before it knows its way
  panel->Direction(PanelExpandDirection::Left);
  // The tween that goes left, from 300 to 0, is taken for the unfolding. The node stands at 300,
  // so the panel counts as closed.
  EXPECT_TRUE(panel->expandAnim == expand && panel->collapseAnim == collapse && !panel->Expanded);
  panel->Toggle();
  Run(0.5f);
  EXPECT_TRUE(panel->Expanded && panel->X() == 0);
  panel->Toggle();
  Run(0.5f);
  EXPECT_TRUE(!panel->Visible() && panel->X() == 300);
  panel->SetExpaned(true);
  // No time has passed: SetExpaned jumps to the open place instead of playing the tween.
  EXPECT_TRUE(panel->Visible() && panel->X() == 0 && panel->Expanded);
  panel->Expand();
  EXPECT_EQ(panel->X(), 0) << "it is open already";
  panel->Collapse();
  Run(0.1f);
  const float half = panel->X();
  panel->Expand();
  EXPECT_TRUE(panel->X() > 0 && panel->X() <= half) << "it turns round where it is";
  Bind<GamePanelTweenWidth>(Node(screen, "Bare"))->Direction(PanelExpandWidth::AddWidth);
  EXPECT_EQ(log.Take(), "[GamePanelTweenWidth] Bare lacks its two tweens\n");
}

TEST_F(Numbers, DropdownsKeepTheirOptions) {
  GameObject* node = Panel(screen, "Choice");
  auto* dropdown = node->AddComponent<DropdownEx>();
  auto* caption = Node(node, "Caption")->AddComponent<host::Text>();
  dropdown->CaptionText(caption);
  auto choice = Bind<GameDropdown>(node);
  auto changed = Func<void, int>(screen, [&](int value) { ended += value; });
  choice->AddChangeCallBack(changed);
  choice->AddChangeCallBack(changed);
  choice->AddOption(std::vector<std::string>{"a", "b"});
  choice->Value(1);
  // The callback was added twice but is called once, or the sum would be 2.
  EXPECT_EQ(ended, 1);
  choice->ChangeOption(1, "c");
  // Two options have the indexes 0 and 1, so 2 is out of range and must change nothing. The
  // caption follows option 1 because it is the chosen one.
  choice->ChangeOption(2, "d");
  EXPECT_EQ(caption->text(), "c");
}

TEST_F(Numbers, AClickBehindAPanelClosesIt) {
  GameObject* node = Node(screen, "Popup");
  GameObject* back = Panel(node, "Backblackimage", {800, 600});
  GameObject* close = Panel(node, "Close");
  auto popup = Bind<GameUIWithBlackBack>(node);
  popup->CloseButtonId("Close");
  for (auto* clicked : {back, close}) {
    popup->Visible(true);
    Run(0);
    // The dark image is tapped near a corner, as the close button was added after it and may cover
    // its middle.
    clicked == back ? Tap({10, 10}) : Tap(clicked);
    Run(0.1f);
    EXPECT_FALSE(popup->Visible()) << clicked->Name();
  }
}

}  // namespace
