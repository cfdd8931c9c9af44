/*
 * Measures how the cost of a scrolled frame depends on the number of rows, and how much such
 * frames allocate. Scrolling builds a masked view whose content GameTileLoop fills with rows;
 * Frame then moves that content directly and runs the loop once. Both measurements go through
 * Frame alone and begin after the constructor has already scrolled the list for a while.
 */
#include <charconv>
#include <chrono>

#include "benchmarks/Bench.h"
#include "host/base/Clock.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/Font.h"
#include "host/canvas/Image.h"
#include "host/canvas/LayoutElement.h"
#include "host/canvas/Mask.h"
#include "host/canvas/Text.h"
#include "host/objects/Loop.h"
#include "host/objects/Scene.h"
#include "host/testing/Media.h"
#include "ui/framework/lists/GameTileLoop.h"

using namespace host;

namespace {

// A list of rows with a picture and a caption, which scrolls up and down without a stop.
struct Scrolling {
  explicit Scrolling(int rows) {
    Clock::DriveByHand();
    GameObject* canvas = GameObject::CreateWith<RectTransform>("canvas");
    canvas->AddComponent<Canvas>();
    GameObject* view = GameObject::CreateWith<RectTransform>("View", canvas->transform());
    view->transform()->rectTransform()->SizeDelta({600, 600});
    view->AddComponent<RectMask2D>();
    auto* scroll = view->AddComponent<ScrollRect>();
    scroll->Horizontal(false);
    GameObject* node = GameObject::CreateWith<RectTransform>("Content", view->transform());
    content = node->transform()->rectTransform();
    content->Anchors({0.5f, 1}, {0.5f, 1});
    content->Pivot({0.5f, 1});
    content->AnchoredPosition({0, 0});
    scroll->Content(content);
    node->AddComponent<VerticalLayoutGroup>();
    node->AddComponent<ContentSizeFitter>()->VerticalFit(ContentSizeFitter::FitMode::PreferredSize);
    GameObject* row = GameObject::CreateWith<RectTransform>("Template", content);
    row->transform()->rectTransform()->SizeDelta({600, 50});
    row->AddComponent<Image>();
    GameObject::CreateWith<RectTransform>("Caption", row->transform())->AddComponent<Text>()->Font(Font::Load(host::kLatinFont));

    list = VlkGame::GameUIComponent::Make<VlkGame::GameTileLoop>(node, nullptr, nullptr);
    // to_chars writes no terminator, so the length comes from its end pointer. 12 characters hold
    // any int, as the lowest takes 11.
    list->onUpdateItem = [](GameObject* item, int index) {
      char digits[12];
      auto* end = std::to_chars(digits, std::end(digits), index).ptr;
      item->transform()->Child(0)->GetComponent<Text>()->text({digits, size_t(end - digits)});
    };
    list->EnsureSize<VlkGame::GameTileItem>(rows);
    // At 17 units a frame this is more than two trips up and down, so what is made on first use
    // exists before anything is timed or counted.
    for (int i = 0; i < 1000; ++i) Frame();
  }
  // The scene goes first; the members, among them this hold on the list, are released after this
  // body.
  ~Scrolling() { Scene::UnloadAll(); }

  void Frame() {
    // Between the 20th and the 80th row.
    float at = content->AnchoredPosition().y;
    // The direction changes only past an edge: at 4012 the speed becomes -17 and stays so until
    // the content is below 1000. One way is 3000 / 17, about 176.5 frames, so there and back takes
    // 353.
    if (at < 1000 || at > 4000) speed = at < 1000 ? 17 : -17;
    content->AnchoredPosition({0, at + speed});
    Loop::Run(1);
  }

  RectTransform* content = nullptr;
  std::shared_ptr<VlkGame::GameTileLoop> list;
  float speed = 17;
};

}  // namespace

RATIO("scrolling a list of 100,000 rows / of 100", 1.2) {
  // The list is built before the first reading of the clock and torn down after the second, so
  // neither is timed.
  auto seconds = [](int rows) {
    Scrolling list(rows);
    auto from = std::chrono::steady_clock::now();
    for (int i = 0; i < 3530; ++i) list.Frame();  // ten times up and down
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - from).count();
  };
  // The two sizes take turns and each keeps its best of nine, which dampens disturbances from the
  // rest of the machine. 1e9 merely loses to the first real time.
  bench.oursSeconds = bench.theirsSeconds = 1e9;
  for (int round = 0; round < 9; ++round) {
    bench.theirsSeconds = std::min(bench.theirsSeconds, seconds(100));
    bench.oursSeconds = std::min(bench.oursSeconds, seconds(100'000));
  }
  bench.result = bench.oursSeconds / bench.theirsSeconds;
}

FACT("scrolling a list, heap allocations in 353 frames") {
  Scrolling list(100'000);
  return std::to_string(bench::AllocationsOf([&] {
    for (int i = 0; i < 353; ++i) list.Frame();
  }));
}
