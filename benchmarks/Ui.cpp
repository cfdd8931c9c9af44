/*
 * Measures a screen of 300 buttons: how long it takes to open again compared with the first time,
 * and what its frames allocate while it is open. The set-up builds the screen as a template and
 * registers it under a name, and the class registered under that name binds a control to each
 * button. Opening is timed by hand in pairs, as the two sides have to alternate and can't be run
 * on their own.
 */
#include <algorithm>
#include <chrono>

#include "benchmarks/Bench.h"
#include "host/base/Clock.h"
#include "host/base/Format.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/Font.h"
#include "host/canvas/Image.h"
#include "host/canvas/Text.h"
#include "host/objects/Loop.h"
#include "host/objects/Scene.h"
#include "host/testing/Media.h"
#include "ui/framework/Frame.h"
#include "ui/framework/FrameMgr.h"

using namespace host;
using VlkGame::FrameMgr;
using VlkGame::Facade::UI;

namespace {

// Ties together the logic class, the template and the calls that show and hide the screen, so all
// of them must use this name.
constexpr const char* kName = "UI-Bench.prefab";

// 300 buttons with captions, each bound to a control that hears of clicks.
class BenchUI : public VlkGame::UILogicBase {
 public:
  void OnInit() override {
    NeedUpdateByFrame = NeedLateUpdateByFrame = true;
    UpdateInterval = 0;
    // The names must match those given to the buttons in Screens.
    for (int i = 0; i < 300; ++i)
      Make<VlkGame::GameUIComponent>(Format("Button{0}", i))->AddClickCallBack({this, &BenchUI::onClickClose});
  }
};
REGISTER_UI(kName, BenchUI);

struct Screens {
  GameObject* screen = GameObject::CreateTemplate(kName, new RectTransform);

  Screens() {
    Clock::DriveByHand();
    GameObject* root = GameObject::Create("UI Root");
    GameObject::Create("UICamera", root->transform())->AddComponent<Camera>();
    FrameMgr::Inst().ResetUIRootForScreen(root);
    Font* font = Font::Load(host::kLatinFont);
    screen->AddComponent<Canvas>();
    for (int i = 0; i < 300; ++i) {
      GameObject* button = GameObject::CreateWith<RectTransform>(Format("Button{0}", i), screen->transform());
      // Fifteen to a row, 82 apart, in 20 rows 30 apart. Button 17 is in column 2 of row 1, at 164
      // - 600 = -436 and 30 - 300 = -270.
      button->transform()->rectTransform()->AnchoredPosition({float(i % 15) * 82 - 600, float(i / 15) * 30 - 300});
      button->AddComponent<Image>();
      auto* caption = GameObject::CreateWith<RectTransform>("Caption", button->transform())->AddComponent<Text>();
      caption->Font(font);
      caption->text(button->Name());
    }
    // Comes last, when the template has all its buttons, and before anything shows the screen.
    UI::RegisterInternalAsset(kName, screen);
  }
  ~Screens() {
    // The frames go first, then the template they were opened from, and last what remains in the
    // scene.
    FrameMgr::Inst().Dispose();
    DestroyNow(screen);
    Scene::UnloadAll();
  }

  // Until everything is ready to be drawn.
  static double SecondsToOpen() {
    auto start = std::chrono::steady_clock::now();
    UI::ShowUI(kName);
    // A turn of the loop belongs to the time, so work put off until the frame is counted too.
    Loop::Run(1);
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
  }
};

void MeasureOpening(bench::Ratio& bench, bool asleep) {
  Screens screens;
  std::vector<std::pair<double, double>> rounds;
  for (int i = 0; i < 21; ++i) {
    double first = Screens::SecondsToOpen();
    UI::HideUI(kName);
    // The variant for a screen whose object was switched off as well as hidden.
    if (asleep) UI::GetFrame(kName)->gameObject()->SetActive(false);
    // Whatever hiding leaves to later frames is done here, outside both timings.
    Loop::Run(2);
    // The second opening is stored first, as it is the side called ours below.
    rounds.push_back({Screens::SecondsToOpen(), first});
    // Ends the round, so that the next one begins with a first opening again.
    UI::HideAllFrames(true);
    Loop::Run(2);
  }
  // Sorted by the ratio within a round, so index 21 / 2 = 10 is the median. Both times are taken
  // from that one round, and a slow moment in another doesn't touch them.
  std::ranges::sort(rounds, {}, [](auto& round) { return round.first / round.second; });
  std::tie(bench.oursSeconds, bench.theirsSeconds) = rounds[rounds.size() / 2];
  // Set directly, because this measurement goes past Ours and Theirs, which the other ratios use.
  bench.result = bench.oursSeconds / bench.theirsSeconds;
}

}  // namespace

RATIO("opening a screen of 300 controls again / for the first time", 0.2) { MeasureOpening(bench, false); }
RATIO("opening it after it was switched off / for the first time", 0.2) { MeasureOpening(bench, true); }

FACT("heap allocations in 1000 frames of an open screen of 300 controls") {
  Screens screens;
  Screens::SecondsToOpen();
  auto frames = [](int count) {
    for (int i = 0; i < count; ++i) {
      // The manager's two updates come before the loop's turn in each frame, and they are called
      // by hand here.
      FrameMgr::Inst().Update();
      FrameMgr::Inst().LateUpdate();
      Loop::Run(1);
    }
  };
  // Ten frames let the newly opened screen settle before counting begins.
  frames(10);
  return std::to_string(bench::AllocationsOf([&] { frames(1000); }));
}
