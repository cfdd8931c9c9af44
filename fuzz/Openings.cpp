// Screens open, close and replace each other in random order, while some of them still load or fade. Then those that count as open
// must be those that show, each and its controls must have heard of its opening and closing in turn, and none may stay in memory.
// Every frame is watched on the way.
// fuzz/play starts it.
#include <gmock/gmock.h>

#include "fuzz/ScreenHistory.h"
#include "host/animation/Animator.h"
#include "host/assets/JsonFields.h"
#include "host/draw/SpriteRenderer.h"
#include "host/timeline/BuiltInTracks.h"
#include "host/timeline/PlayableDirector.h"
#include "ui/framework/UITest.h"
#include "ui/framework/media/GameTimeline.h"
#include "ui/widgets/tween/TweenLook.h"

namespace {

using namespace VlkGame;
using host::Format, host::GameObject;
using UI = Facade::UI;
using std::string;

constexpr int kLength = 14;
// Also the measure for Watch, which divides the length of a frame by it to know how far an alpha
// may move in that frame.
constexpr float kFade = 0.3f;
constexpr const char* kToast = "UI-WarningDetail.prefab";  // over all others, for a second
// The toast has to stay last, because Any leaves out the last entry. C and D share an order, so
// that two screens can lie level.
const std::pair<string, int> kScreens[] = {{"A.prefab", 100}, {"B.prefab", 200}, {"C.prefab", 300},
                                           {"D.prefab", 300}, {"E.prefab", 50},  {kToast, 30'000}};
// Counts up with each change. A screen copies it when it is made and when it is told of a change,
// and Watch compares the copy with it.
int language;

// Besides the events it holds the findings: main takes a run as failed if the word WRONG stands
// anywhere in it.
string history;
// What the named screen does of its own accord at its next opening or closing: {"A", "B.prefab"}; without a second name it closes.
using Whim = std::pair<string, string>;
// Each is emptied before it is acted on, so it works once and a screen that opens itself doesn't
// go round for ever. One that finds no opening or closing waits for a later one.
Whim asItOpens, asItCloses;
string asItIsTapped;  // what opens in its place; it closes without

class NotingUI : public UILogicBase {
 public:
  bool isShown = false, panelShows = true;
  bool panelTold = false;  // once, and the screen has stayed as it was since then
  Ptr<GameUIComponent> control, panel;
  Ptr<GameTimeline> timeline;
  int speaks = language, panelToldIn = -1;
  // The number of the request that it was opened with, or 0 if it came without one, which Watch
  // then doesn't compare.
  int told = 0;   // at its last opening
  int turns = 0;  // since the last frame
  static inline int allTurns = 0;

  // A second call within the same frame leaves panelTold false, since the panel may then have
  // stepped both ways and its fade proves nothing. A single call sets it, until the next call or
  // until the screen opens or closes.
  void ShowPanel(bool show) {
    const int frame = host::Clock::FrameCount();
    panelTold = std::exchange(panelToldIn, frame) != frame;
    panel->Visible(panelShows = show);
  }
  float PanelAlpha() const { return panel->Visible() ? panel->gameObject->GetComponent<host::CanvasGroup>()->Alpha() : 0; }

 protected:
  void OnInit() override {
    UILogicBase::OnInit();
    control = Make<GameUIComponent>(Root());
    panel = Make<GameUIComponent>("panel");
    control->AddClickCallBack({this, &NotingUI::Tapped});
    // Only templates that went through Animate have a stage, so for the others timeline stays
    // empty.
    if (Root()->transform()->Find("stage")) timeline = Make<GameTimeline>("stage");
    if (Frame->Name() == "C") AddSubUILogic("E.prefab");
  }
  void OnShow(const std::any& param) override {
    // Loading ahead is no opening: it isn't noted, starts no timeline and uses up no whim.
    if (Frame->IsPreLoad) return UILogicBase::OnShow(param);
    Note(true);
    UILogicBase::OnShow(param);
    if (timeline) timeline->Play();
    told = param.has_value() ? std::any_cast<int>(param) : 0;  // one that comes back has none
    if (asItOpens.first != Frame->Name()) return;
    const string other = std::exchange(asItOpens, {}).second;
    other.empty() ? CloseFrame() : ShowFrameByPanel(other);
  }
  void OnShowAgain(const std::any& param) override {
    UILogicBase::OnShowAgain(param);
    if (param.has_value()) told = std::any_cast<int>(param);
  }
  void OnLanguageChanged() override {
    UILogicBase::OnLanguageChanged();
    speaks = language;
  }
  void Tapped(GameObject*) {
    history += Format("    {0} is tapped\n", Frame->Name());
    // TapSomewhere taps twice at one place, so the second tap may meet a screen that the first has
    // sent away. Such a screen must not hear it.
    if (!Frame->IsOpen()) history += "WRONG: as it goes\n";
    // The wish is emptied as it is used, so if the second tap reaches another open screen, that
    // one closes.
    if (!asItIsTapped.empty()) ShowFrameByPanel(std::exchange(asItIsTapped, ""));
    else CloseFrame();
  }
  void OnHide() override {
    Note(false);
    UILogicBase::OnHide();
    if (asItCloses.first == Frame->Name()) UI::ShowUI(std::exchange(asItCloses, {}).second);
  }
  void Note(bool shows) {
    history += Format("    {0} {1}\n", Frame->Name(), shows ? "opens" : "closes");
    ++turns;
    ++allTurns;
    panelTold = false;
    // The exchange gives the state before. If it equals the new one, two openings or two closings
    // came without the other between them.
    if (std::exchange(isShown, shows) == shows) history += "WRONG: for the second time\n";
  }
};
const UILogicFact::Factory kMake = []() -> UILogicBase* { return new NotingUI; };

class Toast : public NotingUI {
  void OnShow(const std::any& param) override {
    NotingUI::OnShow(param);
    Stay();
  }
  void OnShowAgain(const std::any& param) override {
    NotingUI::OnShowAgain(param);
    Stay();
  }
  void Stay() {
    if (Frame->IsPreLoad) return;
    // The old call is cancelled first, so a toast that is shown again after 0.6 s stays a full
    // second from then, and isn't closed 0.4 s later.
    UI::Externals::Cancel({this, &Toast::Go});
    UI::Externals::After(1, {this, &Toast::Go});
  }
  void Go() { CloseFrame(); }
};
const UILogicFact::Factory kMakeToast = []() -> UILogicBase* { return new Toast; };

class Openings : public UITest, RandomHistory {
 public:
  explicit Openings(int seed) : RandomHistory(seed) {}
  void Play() {
    SetUp();
    MakeTemplates();
    game_ = GameObject::Create("game")->AddComponent<GameStep>();
    // Kept in a variable because the same function has to be taken off again before the screens
    // are cleared away.
    const Func<void> watch([this] { Watch(); });
    host::Loop::Draw() += watch;
    for (int step = 0; step < kLength; ++step) {
      const Event& event = AnyEvent();
      // Marked events run frames themselves, so they can't be taken from within a frame. The
      // others happen between frames or, half of the time, inside the frame that Run(0) makes.
      if (event.marked || Below(2)) {
        Take(event);
      } else {
        game_->next = [this, &event] { Take(event); };
        Run(0);
      }
    }
    // Undoes what SwitchCanvases and TellStory may have left, as Check expects the open screens to
    // be seen.
    UI::OpenAllFrameCanvas();
    frames.ShowUI(true);
    // A load that ends may open a screen that asks for another load, which only the next round
    // finishes. The second in each round is longer than any fade here.
    for (int i = 0; i < 5; ++i) {
      FinishLoads();
      Run(1);
    }
    Check();
    host::Loop::Draw() -= watch;
    // A whim left over would open a screen again while all are being closed.
    asItOpens = asItCloses = {};
    // Closing one may bring back the one that it leads back to, hence one at a time and always the
    // last. The bound of 12 ends the loop if two keep bringing each other back.
    for (int i = 0; i < 12 && !frames.GetLastVisibleFrame().empty(); ++i) {
      UI::HideUI(frames.GetLastVisibleFrame());
      FinishLoads();
      Run(1);
    }
    if (!frames.GetLastVisibleFrame().empty()) Wrong("{0} can't be left", frames.GetLastVisibleFrame());
    for (int i = 0; i < 3; ++i) {
      // Reaches also those that aren't visible, such as screens loaded ahead, and lets none come
      // back in their place.
      for (const auto& [name, order] : kScreens) UI::HideUI(name, {}, false, true);
      FinishLoads();
      Run(1);
    }
    auto left = [&] {
      auto all = frames.GetFrameList();
      // The black background belongs to the frames' manager and may stay.
      std::erase_if(all, [](Frame* frame) { return frame->ResName == FrameMgr::BLACK_BACKGROUND; });
      return all;
    };
    for (int i = 0; i < 3 && !left().empty(); ++i) Run(32);  // an opener goes after those that it opened
    for (Frame* frame : left()) Wrong("{0} stays in memory", frame->ResName);
    UI::Externals::FunGetUICommonCfg = nullptr;
    // This hook and OnVisibleFrameChanged hold a pointer to this object, which is gone when the
    // next seed plays.
    UI::Externals::GetInstanceAssetAction = nullptr;
    UI::OnVisibleFrameChanged = nullptr;
    std::istringstream logged(log.Take());
    for (string line; std::getline(logged, line);)
      if (!errors_.contains(line)) Wrong("logged {0}", line);
    TearDown();
    // Both were made with new and are shared by all animated screens, so they go only after the
    // screens are torn down.
    host::DestroyNow(timeline_);
    host::DestroyNow(slide_);
  }

 private:
  void TestBody() override {}
  // The last one counts, also for a screen that still loads.
  void Open(const string& name, const UIModalContextElement& openBy = {}) {
    // The number travels with the request as its parameter and ends up in the screen's told. If A
    // is asked for as 4 and again as 5 while it loads, it must show 5.
    asked_[name] = ++requests_;
    UI::ShowUI(name, requests_, openBy);
  }
  const string& Any() { return kScreens[Below(std::size(kScreens) - 1)].first; }  // but the toast
  template <class... Args>
  void Note(std::string_view format, const Args&... args) {
    history += "  " + Format(format, args...) + "\n";
  }
  template <class... Args>
  void Wrong(std::string_view format, const Args&... args) {
    history += "WRONG: " + Format(format, args...) + "\n";
  }

  // A star comes twice while the title moves in, and stays.
  static constexpr float kMoves = 0.3f, kEnds = 1.5f, kWay = 80;
  // Follows from the two clips in Animate: 0.2 + 0.4 gives the end at 0.6, and the second begins
  // at 1. Time stops at kEnds, so the star is still there at the end.
  static bool StarShows(double time) { return (time >= 0.2 && time < 0.6) || time >= 1; }
  void Animate(GameObject* screen) {
    // The first animated screen makes the timeline and the others use it too. Each has its own
    // director, so their times are independent.
    if (!timeline_) {
      using host::AnimationTrack;
      timeline_ = new host::TimelineAsset;
      slide_ = new host::AnimationClip;
      slide_->AddTrack({"", AnimationTrack::Kind::AnchoredPosition, {{0, host::Vec3(0)}, {1, host::Vec3(kWay, 0, 0)}}});
      auto& star = timeline_->AddTrack<host::ActivationTrack>("star");
      star.AddClip<host::ActivationPlayableAsset>(0.2, 0.4);
      star.AddClip<host::ActivationPlayableAsset>(1, kEnds - 1);
      // The title's clip begins at 0.3 s and lasts 1 s, so it is at 0 until then, at 40 after 0.8
      // s and at 80 from 1.3 s on. WatchTimeline reckons the same way.
      timeline_->AddTrack<host::AnimatorTrack>("title").AddClip<host::AnimationPlayableAsset>(kMoves, 1).clip = slide_;
    }
    auto* director = Node(screen, "stage")->AddComponent<host::PlayableDirector>();
    Node(screen, "star");
    Node(screen, "title")->AddComponent<host::Animator>();
    host::Json bound = host::Json::array();
    for (const char* name : {"star", "title"}) bound.push_back({{"name", name}, {"object", name}});
    const host::Json file{{"bindings", bound}};
    // Bindings name their objects by text. This looks them up below the screen itself, so each
    // director moves its own star and title.
    auto find = [&](auto& name, auto&) { return screen->transform()->Find(name)->gameObject(); };
    host::JsonFields(file, "timeline", find).Read(*director);
    director->Asset(timeline_);
    // NotingUI starts it in OnShow. Otherwise it could run before the screen counts as open.
    director->playOnAwake = false;
  }
  // It begins as the screen opens. Gives its time, after the one that was seen in the last frame.
  double WatchTimeline(const Frame& frame, int turns, double before) {
    auto* director = frame.gameObject()->GetComponentInChildren<host::PlayableDirector>(true);
    // A screen without a timeline counts as being at 0, which nobody compares.
    if (!director) return 0;
    const host::Transform& screen = *frame.Transform();
    const double time = director->Time(), step = host::Clock::DeltaTime();
    const float x = screen.Find("title")->rectTransform()->AnchoredPosition().x,
                should = kWay * std::clamp(float(time) - kMoves, 0.0f, 1.0f);
    // A fresh start has gone on by one frame at most. Otherwise the time is the last one plus this
    // frame, held at kEnds: from 1.4 with a step of 0.25 it must come to 1.5, not 1.65.
    const bool begins = turns > 0 && time < step + 0.001, goesOn = std::abs(time - std::min(before + step, double(kEnds))) < 0.001;
    // A negative before means that the screen wasn't seen in the last frame. Then only one that
    // has just opened must be at its beginning, as any other may have run on unseen.
    if (!begins && !goesOn && (before >= 0 || (turns > 0 && frame.IsOpen())))
      Wrong("{0}'s timeline goes from {1} to {2} in {3} s", frame.ResName, before, time, step);
    if (screen.Find("star")->gameObject()->ActiveSelf() != StarShows(time))
      Wrong("{0}'s star is wrong at {1}", frame.ResName, time);
    if (std::abs(x - should) > 0.01f) Wrong("{0}'s title is at {1}, not {2}, at {3}", frame.ResName, x, should, time);
    return time;
  }

  void MakeTemplates() {
    UI::OnVisibleFrameChanged = Func<void, const string&>([this](const string& name) { topmost_ = name; });
    using Style = VkGUI::UITweener::Style;
    for (const auto& [name, order] : kScreens) {
      GameObject* made = Template(name, order);
      // Taps go through the toast, which lies over everything and would otherwise catch those
      // meant for the screens below.
      Panel(made, "box", {300, 200})->GetComponent<host::Image>()->RaycastTarget(name != kToast);
      // Three above the screen's own order. Watch demands the same distance from the canvas, also
      // after the order of the screen has changed.
      Node(made, "spark")->AddComponent<host::SpriteRenderer>()->SortingOrder(order + 3);
      if (Below(2)) Animate(made);
      // The screen and its panel fade apart from each other, each by its own group, and Watch
      // reads both alphas.
      GameObject* const fading[] = {made, Node(made, "panel")};
      for (GameObject* node : fading) node->AddComponent<host::CanvasGroup>();
      for (Style style : {Style::OnShow, Style::OnHide}) {
        if (Below(2)) continue;
        for (GameObject* node : fading) {
          auto* fade = node->AddComponent<VkGUI::TweenAlpha>();
          fade->style = style;
          fade->duration = kFade;
          // The comparisons give 0 or 1: opening goes from 0 to 1 and closing from 1 to 0. Each is
          // left out half of the time, so a screen may fade in but vanish at once.
          fade->from = style == Style::OnHide;
          fade->to = style == Style::OnShow;
        }
      }
      if (Below(2)) continue;
      Note("{0} loads in its own time", name);
      // With its asset taken away, the screen has to be asked for through GetInstanceAssetAction,
      // which finds the template in late_.
      UI::RegisterInternalAsset(name, nullptr);
      late_[name] = made;
    }
    GameObject* black = Panel(Template(FrameMgr::BLACK_BACKGROUND, 1), "black", {800, 600});
    if (Below(2)) {
      auto* fade = black->AddComponent<VkGUI::TweenAlpha>();
      fade->style = Style::OnShow;
      fade->duration = 0.2f;
      Note("the black background fades in");
    }
    if (Below(2)) {
      Note("the black background loads in its own time");
      late_[FrameMgr::BLACK_BACKGROUND] = black->transform()->Parent()->gameObject();
      UI::RegisterInternalAsset(FrameMgr::BLACK_BACKGROUND, nullptr);
    }
    UI::Externals::FunGetUICommonCfg = [](const string& name) {
      // B and E want the black background, B with an alpha of 100 and E with 200, so the mask has
      // to change when one gives way to the other.
      return std::optional(Facade::UICommonConfig{name == "B.prefab" || name == "E.prefab", name == "B.prefab" ? 100 : 200});
    };
    UI::Externals::GetInstanceAssetAction = [this](const string& name, UI::Externals::Got<GameObject> got,
                                                   Velkin::Resources::LoadPriority) {
      // The request is only put aside, with its name and callback copied, until FinishLoads.
      // Meanwhile the screen may be closed, opened again or replaced.
      loads_.push_back([=, this] {
        // The background always arrives, while a screen fails now and then. It then gets a null
        // object, and the two lines that may be logged for it are added to those that Play
        // accepts.
        if (Below(6) || name == FrameMgr::BLACK_BACKGROUND) return got(name, GameObject::Instantiate(late_.at(name)));
        Note("{0} can't be loaded", name);
        got(name, nullptr);
        errors_.insert({"[VlkGUIFrame.OnLoad] obj is null : " + name, "上下文回退的时候得不到链上的Frame, 请检查逻辑是否正确"});
      });
    };
  }
  void FinishLoads() {
    // The list is emptied before the callbacks run. What they ask for lands in the new list and
    // waits for the next call, and the loop isn't disturbed.
    for (const auto& load : std::exchange(loads_, {})) load();
  }

  // One of the screens that it happens to, and another.
  struct Chosen {
    const string &one, &other;
    // The file's name cut to one letter, as in A for A.prefab, which is what Frame->Name() is
    // compared with in the whims.
    string name;
    const Frame* frame;
    // Null unless the screen is visible and not already closing, so events that need an open
    // screen check this first.
    UILogicBase* open;
  };
  using Event = Chance<Openings, const Chosen&>;
  void Take(const Event& event) {
    // Drawn when the event happens and not when it is chosen, so one put off into a frame sees the
    // screens as they are there. Both may be the same screen.
    const string &one = Any(), &other = Any();
    const Frame* frame = UI::GetFrame(one);
    const bool isOpen = frame && frame->Visible() && !frame->IsClosing;
    event.Take(*this, {one, other, one.substr(0, 1), frame, isOpen ? frame->LogicHandler() : nullptr});
  }
  const Event& AnyEvent() {
    constexpr bool kRunsFrames = true;
    // Static, because Play keeps a reference to an event in the function that the next frame
    // calls.
    static constexpr Event kEvents[] = {
        {2, &Openings::OpenOne},
        {2, &Openings::CloseOne},
        {1, &Openings::Replace},
        {1, &Openings::OpenAndClose},
        {1, &Openings::OpenWithAnother},
        {1, &Openings::CloseAndOpen},
        {1, &Openings::FinishLoading},
        {1, &Openings::CloseOthers},
        {1, &Openings::CloseAll},
        {6, &Openings::Wait, kRunsFrames},
        {1, &Openings::LoadAhead},
        {1, &Openings::OpenWithWayBack},
        {1, &Openings::SwitchCanvases, kRunsFrames},
        {2, &Openings::ShowToast},
        {1, &Openings::ChangeLanguage},
        {1, &Openings::SwitchPanel},
        {1, &Openings::TapSomewhere, kRunsFrames},
        {1, &Openings::CloseForGood},
        {1, &Openings::BeginAnew, kRunsFrames},
        {1, &Openings::CloseWithoutReturn},
        {1, &Openings::DestroyClosed},
        {1, &Openings::TellStory},
    };
    return Draw(kEvents);
  }
  void ShowToast() {
    Note("toast {0}", requests_ + 1);
    Open(kToast);
    // Until then Watch demands that a loaded toast is seen. Events that may rightly hide or close
    // it set this back to 0.
    toastEnds_ = host::Clock::RealTime() + 1;
  }
  void ChangeLanguage() {
    // Raised before the frames are told, since the screens copy the number when they hear of the
    // change.
    Note("language {0}", ++language);
    frames.OnLanguageChanged();
  }
  void SwitchPanel(const Chosen& chosen) {
    if (!chosen.open) return;
    auto* logic = static_cast<NotingUI*>(chosen.open);
    Note("{0}'s panel {1}", chosen.name, logic->panelShows ? "goes" : "comes");
    logic->ShowPanel(!logic->panelShows);
  }
  void TapSomewhere(const Chosen& chosen) {
    asItIsTapped = Below(2) ? chosen.other : "";
    // Stays 5 units inside the 800 by 600 of the black background.
    const Vec2 at(Below(790) + 5, Below(590) + 5);
    Note("tap {0}, {1}", at.x, at.y);
    Tap(at);
    Tap(at);
    // If the taps hit no screen, the wish must not wait for a later tap.
    asItIsTapped.clear();
  }
  void CloseWithoutReturn(const Chosen& chosen) {
    Note("close {0}, and nobody comes back", chosen.one);
    UI::HideUI(chosen.one, {}, false, true);
  }
  void DestroyClosed(const Chosen& chosen) {
    // A screen that is still loading is left alone.
    if (!chosen.frame || !chosen.frame->IsResOK()) return;
    Destroy(chosen.one);
  }
  void TellStory() {
    if (timeline_) return;  // it would stop for good
    toastEnds_ = 0;
    Note("a story {0} all screens", frames.GetRoot()->ActiveSelf() ? "hides" : "shows");
    frames.ShowUI(!frames.GetRoot()->ActiveSelf());
  }
  void CloseForGood(const Chosen& chosen) {
    Note("close {0} for good", chosen.one);
    UI::HideUIAndDestroy(chosen.one);
  }
  void BeginAnew() {
    if (Below(3)) return;
    Restart();
  }
  void SwitchCanvases(const Chosen& chosen) {
    if (Below(2)) {
      Note("all canvases on");
      return UI::OpenAllFrameCanvas();
    }
    toastEnds_ = 0;
    Note("all canvases off but for {0}", chosen.one);
    // One frame passes before the canvases go off.
    Run(0);
    UI::CloseAllFrameCanvas({chosen.one});
  }
  void OpenWithWayBack(const Chosen& chosen) {
    Note("open {0}, which leads back to {1}", chosen.one, chosen.other);
    Open(chosen.one, {chosen.other});
  }
  void LoadAhead(const Chosen& chosen) {
    Note("load {0} ahead", chosen.one);
    // Doesn't go through Open, so it takes no request number and the one last asked for stays
    // valid.
    UI::ShowUI(chosen.one, {}, {}, true, true, true);
  }
  void OpenOne(const Chosen& chosen) {
    Note("open {0}", chosen.one);
    Open(chosen.one);
  }
  void CloseOne(const Chosen& chosen) {
    Note("close {0}", chosen.one);
    UI::HideUI(chosen.one);
  }
  void Replace(const Chosen& chosen) {
    if (!chosen.open || chosen.one == chosen.other) return;
    Note("{0} in place of {1}", chosen.other, chosen.one);
    chosen.open->ShowFrameByPanel(chosen.other);
  }
  void OpenAndClose(const Chosen& chosen) {
    Note("open {0}, which closes itself", chosen.one);
    // Set before the request, because a screen whose template is at hand may open within the call.
    asItOpens = {chosen.name, ""};
    Open(chosen.one);
  }
  void OpenWithAnother(const Chosen& chosen) {
    Note("open {0}, which opens {1}", chosen.one, chosen.other);
    asItOpens = {chosen.name, chosen.other};
    Open(chosen.one);
  }
  void CloseAndOpen(const Chosen& chosen) {
    Note("close {0}, which opens {1}", chosen.one, chosen.other);
    asItCloses = {chosen.name, chosen.other};
    UI::HideUI(chosen.one);
  }
  void FinishLoading() {
    Note("finish loading");
    FinishLoads();
  }
  void CloseOthers(const Chosen& chosen) {
    toastEnds_ = 0;
    Note("close all but {0}", chosen.one);
    frames.HideFramesExcept({chosen.one}, Below(2));
  }
  void CloseAll() {
    toastEnds_ = 0;
    Below(2) ? (Note("close all"), UI::HideAllFrames(Below(2)))
             : (Note("leave the scene"), frames.ClearOnLeaveScene(), frames.DestroyAllHiddenFrames());
  }
  void Wait() {
    // 0.1 s ends in the middle of a 0.3 s fade, so the next event meets screens half gone, while 1
    // s lets them finish. A step of 0.25 s takes a fade in two frames.
    const float seconds = Below(2) ? 0.1f : 1, step = Below(4) ? 1 / 32.0f : 0.25f;
    Note("wait {0} s by {1}", seconds, step);
    Run(seconds, step);
  }
  void Destroy(const string& name) {
    Note("destroy {0} if it is closed", name);
    frames.DestroyFrameByName(name);
    // A way back may lead over the frame that is now gone, so this line may be logged from here
    // on.
    errors_.insert("上下文回退的时候得不到链上的Frame, 请检查逻辑是否正确");
  }
  // The modules end, and those of the new game begin.
  void Restart() {
    Note("restart");
    frames.Dispose();
    CountDownMod::Inst().Dispose();
    TimerMod::Inst().Dispose();
    Facade::Common::External::NextFrameExecute = nullptr;
    // Callbacks of the old game must not bring their objects into the new one. requests_ and
    // asked_ go on counting, so no number comes twice.
    loads_.clear();
    asItOpens = asItCloses = {};
    toastEnds_ = 0;
    topmost_.clear();
    // A frame passes so that what was disposed of can go before the rest is looked at. Only the
    // camera may still be under the root.
    Run(0);
    for (host::Transform* left : frames.GetRoot()->transform()->Children())
      if (left->gameObject() != camera->gameObject()) Wrong("{0} survives a restart", left->Name());
    if (!TimerMod::Functions().empty()) Wrong("a timeout survives a restart");
    CountDownMod::Inst().Start();
    TimerMod::Inst().Start();
  }

  bool Seen(const Frame* frame) const {
    // Being active isn't enough: a canvas that lies behind the camera's far plane isn't drawn, so
    // it counts as unseen.
    return frame && frame->Visible() && frame->Canvas()->ActiveAndEnabled() && frame->Canvas()->PlaneDistance() < camera->FarClip();
  }
  struct Look {
    // A screen that was destroyed and made again has the same name but another frame, and must not
    // be compared with the old one.
    Ref<Frame> frame;
    bool open = false;
    float alpha = 0, panel = 0;
    bool panelShows = true;
    double time = 0;
  };
  std::map<string, Look> before_;
  void Watch() {
    // While a story hides everything nothing is judged. The turns are set to 0 and the last looks
    // dropped, so the first frame afterwards starts without a comparison.
    if (!frames.GetRoot()->ActiveSelf()) {
      for (Frame* frame : frames.GetFrameList())
        if (auto* logic = dynamic_cast<NotingUI*>(frame->LogicHandler())) logic->turns = 0;
      return before_.clear();
    }
    std::map<string, Look> now;
    // In the frame in which something turns round, it may first have gone on.
    const float moved = 0.01f + (std::exchange(lastFrame_, host::Clock::DeltaTime()) + host::Clock::DeltaTime()) / kFade;
    const Frame* top = nullptr;
    bool level = false;  // with another one
    const int allTurns = std::exchange(NotingUI::allTurns, 0);
    auto orderOf = [](const Frame& frame) { return frame.Canvas()->SortingOrder(); };
    for (Frame* frame : frames.GetFrameList()) {
      // The cast below needs a screen that is loaded and has a NotingUI, which the background
      // hasn't.
      if (frame->ResName == FrameMgr::BLACK_BACKGROUND || !frame->IsResOK()) continue;
      auto& logic = *static_cast<NotingUI*>(frame->LogicHandler());
      const int turns = std::exchange(logic.turns, 0);
      // Among the open screens that want a black background the highest one decides where it lies
      // and how dark it is.
      const bool wants = frame->IsOpen() && frame->HasBlackBg && frame->Canvas()->Enabled();
      if (wants && top && orderOf(*frame) == orderOf(*top)) level = true;  // either may say how dark it is
      if (wants && (!top || orderOf(*frame) > orderOf(*top))) {
        top = frame;
        level = false;
      }
      if (frame->IsOpen() && turns > 0 && !Seen(frame)) Wrong("{0} opens unseen", frame->ResName);
      if (frames.IsVisible(frame->ResName) != frame->IsOpen())
        Wrong("{0} {1}", frame->ResName, frame->IsOpen() ? "shows, but counts as closed" : "counts as open");
      // An unseen screen isn't put into now, so when it comes into sight it has no look before it.
      if (!Seen(frame)) continue;
      if (frame->gameObject()->GetComponentInChildren<host::SpriteRenderer>()->SortingOrder() != orderOf(*frame) + 3)
        Wrong("an effect of {0} lies elsewhere than over it", frame->ResName);
      if (logic.speaks != language) Wrong("{0} speaks an old language", frame->ResName);
      Look& look = now[frame->ResName] = {frame, frame->IsOpen(), frame->gameObject()->GetComponent<host::CanvasGroup>()->Alpha(),
                                          logic.PanelAlpha(), logic.panelShows};
      // Without a look of the same frame the alphas before count as 0.
      const Look was = before_[frame->ResName].frame == frame ? before_[frame->ResName] : Look();
      look.time = WatchTimeline(*frame, turns, was.frame ? was.time : -1);
      if (look.open && logic.told != 0 && logic.told != asked_[frame->ResName])
        Wrong("{0} shows request {1}, not {2}", frame->ResName, logic.told, asked_[frame->ResName]);
      // In the frame of the call and the one after it, the panel may still have taken a step the
      // old way, so more is allowed.
      const float toldNow = host::Clock::FrameCount() - logic.panelToldIn < 2 ? moved : 0.01f;
      if (was.frame && logic.panelTold && (look.panelShows ? look.panel < was.panel - toldNow : look.panel > was.panel + toldNow))
        Wrong("the panel of {0} fades from {1} to {2} as it {3}", frame->ResName, was.panel, look.panel,
              look.panelShows ? "comes" : "goes");
      // One that is told to come and go within a frame may do a step of each.
      const float slack = turns ? moved : 0.01f;
      // An open screen may only get clearer and a closing one only fainter. Going from 0.6 to 0.8
      // while it closes is wrong, unless it turned twice in this frame or is seen for the first
      // time.
      if (turns > 1 || (!look.open && !was.frame) ||
          (look.open ? look.alpha >= was.alpha - slack : look.alpha <= was.alpha + slack))
        continue;
      Wrong("{0} fades from {1} to {2} as it {3}", frame->ResName, was.alpha, look.alpha, look.open ? "opens" : "closes");
    }
    if (Frame* toast = UI::GetFrame(kToast); host::Clock::RealTime() < toastEnds_ && toast && toast->IsResOK()) {
      if (!Seen(toast)) Wrong("the toast isn't seen");
    }
    // This makes an entry even if the background isn't seen; it then counts as not open, with an
    // alpha of 0.
    Look& mask = now[FrameMgr::BLACK_BACKGROUND];
    Frame* black = UI::GetFrame(FrameMgr::BLACK_BACKGROUND);
    if (Seen(black)) mask = {black, black->IsOpen(), black->gameObject()->GetComponentInChildren<host::Image>()->Color().a};
    if (!top && mask.open) Wrong("the mask lies under nothing");
    // The mask may be missing only while it is still loading.
    if (top && !mask.open && (!black || black->IsResOK())) Wrong("{0} has no mask", top->ResName);
    // It lies five below the screen that it belongs to, so for one at 200 it must be at 195.
    if (top && mask.open && orderOf(*black) != orderOf(*top) - 5) Wrong("the mask lies elsewhere than under {0}", top->ResName);
    // Another dialog may want less of it while it still comes.
    const Look& wasMask = before_[FrameMgr::BLACK_BACKGROUND];
    // It may sink to what the top screen wants but not further. From E's 200 / 255 = 0.78 to B's
    // 100 / 255 = 0.39 is right, and 0.25 is too little even with the 0.1 allowed. Nothing is said
    // if two lie level or more than one turn came in this frame.
    if (top && mask.open && !level && allTurns < 2 &&
        mask.alpha < std::min(wasMask.alpha, float(top->BlackAlpha) / 255) - (black->IsOnShwTweenPlaying() ? 0.2f : 0.1f))
      Wrong("the mask of {0} fades from {1} to {2} as it opens", top->ResName, wasMask.alpha, mask.alpha);
    before_ = now;

    std::vector<host::RaycastResult> hits;
    host::EventSystem::RaycastAll({Below(790) + 5, Below(590) + 5}, hits);
    // Hitting nothing is fine without a mask, but an open one has to catch every tap beside its
    // screen.
    if (hits.empty()) return top && mask.open ? Wrong("taps beside {0} fall through", top->ResName) : void();
    // What can be hit, such as the box, lies directly under its screen, so the parent's name plus
    // the ending gives the name used in now.
    const string hit = hits[0].gameObject->transform()->Parent()->Name() + ".prefab";
    if (!now.contains(hit)) Wrong("{0} takes taps unseen", hit);
    if (top && mask.open && hit != FrameMgr::BLACK_BACKGROUND && orderOf(*UI::GetFrame(hit)) < orderOf(*top))
      Wrong("{0} takes taps below {1}", hit, top->ResName);
  }

  void Check() {
    int highest = 0;
    // The last name given to OnVisibleFrameChanged has to match what the manager itself says.
    if (topmost_ != frames.GetLastVisibleFrame()) Wrong("{0} was told to be the topmost", topmost_);
    for (Frame* frame : frames.GetFrameList()) {
      const string& name = frame->ResName;
      const bool shows = frame->Visible();
      if (name == FrameMgr::BLACK_BACKGROUND) continue;
      if (frames.IsVisible(name) != shows) Wrong("{0} {1}", name, shows ? "shows, but counts as closed" : "counts as open");
      auto* logic = static_cast<NotingUI*>(frame->LogicHandler());
      // Both the screen and a control in it must have heard the last change.
      if (logic->isShown != shows || logic->control->IsOnShow != shows) Wrong("{0} has heard otherwise", name);
      if (shows && frame->gameObject()->GetComponent<host::CanvasGroup>()->Alpha() < 1) Wrong("{0} is faint", name);
      if (shows && frame->HasBlackBg) highest = std::max(highest, frame->Canvas()->SortingOrder());
    }
    const Frame* black = UI::GetFrame(FrameMgr::BLACK_BACKGROUND);
    // Five is added to get back to the order of the screen above it. Without a background this is
    // 0, which equals highest only if no visible screen wants one.
    const int order = black && black->Visible() ? black->Canvas()->SortingOrder() + 5 : 0;
    if (order != highest) Wrong("the black background lies under {0}, not {1}", order, highest);
  }

  Ref<host::TimelineAsset> timeline_;
  Ref<host::AnimationClip> slide_;
  GameStep* game_ = nullptr;
  string topmost_;
  std::set<string> errors_;  // that may have been logged
  int requests_ = 0;
  std::map<string, int> asked_;
  double toastEnds_ = 0;
  // The length of the frame before. Watch adds it to the present one to allow for a step of each:
  // at 1/32 s that makes 0.01 + 0.0625 / 0.3, about 0.22.
  float lastFrame_ = 0;
  std::map<string, GameObject*> late_;
  std::vector<std::function<void()>> loads_;
};

}  // namespace

int main(int count, char** words) {
  // Held here until all seeds have been played, since each of them opens the screens by these
  // names.
  std::vector<std::unique_ptr<UILogicFact::Registration>> registered;
  for (const auto& [name, order] : kScreens)
    registered.push_back(std::make_unique<UILogicFact::Registration>(name, name == kToast ? kMakeToast : kMake));
  return PlaySeeds(count, words, [](int seed) {
    history.clear();
    asItOpens = asItCloses = {};
    Openings(seed).Play();
    // An empty text stands for a seed without findings. Otherwise the whole history is handed
    // over, with the events that led there.
    return history.find("WRONG") == string::npos ? string() : history;
  });
}
