/*
 * Times whole frames of the host's retained canvas against Dear ImGui, which rebuilds its widgets
 * in each frame. Screen300 and LongList build a scene under a hand-driven clock, run a few frames
 * and unload the scene when they go; Immediate wraps one ImGui context with no window or renderer
 * behind it. The ratios cover a still screen, a moving one and a long scrolling list, and the last
 * fact counts the allocations of that list.
 */
#include "host/canvas/Canvas.h"

#include <imgui/imgui.h>

#include "benchmarks/Bench.h"
#include "host/base/Clock.h"
#include "host/base/Format.h"
#include "host/canvas/Font.h"
#include "host/canvas/Image.h"
#include "host/canvas/LayoutElement.h"
#include "host/canvas/LayoutGroup.h"
#include "host/canvas/Mask.h"
#include "host/canvas/RectTransform.h"
#include "host/canvas/ScrollRect.h"
#include "host/canvas/Selectable.h"
#include "host/canvas/Text.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"
#include "host/objects/Scene.h"
#include "host/testing/Media.h"

using namespace host;

namespace {

RectTransform* Node(Transform* parent, Vec2 size, Vec2 position = {0, 0}) {
  auto* rect = GameObject::CreateWith<RectTransform>("node", parent)->transform()->rectTransform();
  rect->SizeDelta(size);
  rect->AnchoredPosition(position);
  return rect;
}

// Loaded at the first call and then shared by all captions, so loading happens while a screen is
// built and not in a timed frame.
Font* TheFont() {
  static Font* font = Font::Load(host::kLatinFont);
  return font;
}

// A button with a caption.
RectTransform* Control(Transform* parent, Vec2 size, Vec2 position, const std::string& caption) {
  RectTransform* rect = Node(parent, size, position);
  rect->gameObject()->AddComponent<Image>();
  rect->gameObject()->AddComponent<Button>();
  // The caption is the control's first child; LongList finds it again with Child(0).
  auto* text = Node(rect, size)->gameObject()->AddComponent<Text>();
  text->Font(TheFont());
  text->text(caption);
  return rect;
}

struct Screen300 {
  RectTransform* root;
  std::vector<RectTransform*> controls;
  Screen300() {
    Clock::DriveByHand();
    root = GameObject::CreateWith<RectTransform>("canvas")->AddComponent<Canvas>()->rectTransform();
    // Fifteen to a row, twenty rows. Button 17 is in column 2 of row 1, at x = 2 * 82 - 600 = -436
    // and y = 30 - 300 = -270.
    for (int i = 0; i < 300; ++i)
      controls.push_back(Control(root, {80, 20}, {float(i % 15) * 82 - 600, float(i / 15) * 30 - 300}, Format("Button {0}", i)));
    // These frames take the first layout and drawing of the new objects, so that the timed ones
    // start from a settled screen.
    Loop::Run(3);
  }
  ~Screen300() { Scene::UnloadAll(); }
};

// Twelve rows show a hundred thousand: the one that leaves at the top comes back at the end.
struct LongList {
  ScrollRect* scroll;
  VerticalLayoutGroup* group;
  std::vector<RectTransform*> rows;
  std::vector<Text*> texts;
  // The list index at the top row. The row for index n is rows[n % 12], for n from first to first
  // + 11.
  int first = 0;
  std::string caption;

  LongList() {
    Clock::DriveByHand();
    auto* root = GameObject::CreateWith<RectTransform>("canvas")->AddComponent<Canvas>()->rectTransform();
    RectTransform* view = Node(root, {400, 400});
    view->gameObject()->AddComponent<RectMask2D>();
    scroll = view->gameObject()->AddComponent<ScrollRect>();
    RectTransform* content = Node(view, {0, 0});
    // Stretched along the top edge of the view with the pivot at its own top, so the anchored y is
    // the distance scrolled.
    content->Anchors({0, 1}, {1, 1});
    content->Pivot({0.5f, 1});
    group = content->gameObject()->AddComponent<VerticalLayoutGroup>();
    group->ChildForceExpandHeight(false);
    content->gameObject()->AddComponent<ContentSizeFitter>()->VerticalFit(ContentSizeFitter::FitMode::PreferredSize);
    scroll->Content(content);
    for (int i = 0; i < 12; ++i) {
      rows.push_back(Control(content, {400, 40}, {0, 0}, "Row"));
      texts.push_back(rows.back()->Child(0)->gameObject()->GetComponent<Text>());
    }
    Arrange();
    Loop::Run(3);
  }
  ~LongList() { Scene::UnloadAll(); }

  void Bind(size_t row, int index) {
    char words[32];
    texts[row]->text({words, size_t(std::snprintf(words, sizeof words, "Row number %d", index))});
  }
  // Padding stands in for the rows that aren't there, so the content keeps its height. With first
  // = 5 it is 200 above and 3,999,320 below; with 480 for the twelve rows that makes 4,000,000, or
  // 100,000 rows of 40.
  void Arrange() { group->Padding({0, 0, first * 40, (100000 - 12 - first) * 40}); }
  void Step() {
    scroll->Content()->AnchoredPosition(scroll->Content()->AnchoredPosition() + Vec2(0, 9));
    // The rows that have wholly left at the top. The cap of 99,988 leaves twelve for the end of
    // the list.
    int top = std::min(int(scroll->Content()->AnchoredPosition().y / 40), 100000 - 12);
    // Goes forward only. At y = 45, top is 1: rows[0] moves behind its siblings and takes index
    // 12. A jump over several rows is caught up one row at a time.
    for (; first < top; ++first) {
      rows[size_t(first) % 12]->SetAsLastSibling();
      Bind(size_t(first) % 12, first + 12);
      Arrange();
    }
    Loop::Run(1);
  }
};

// The same shown by a library that builds everything anew in each frame.
struct Immediate {
  Immediate() {
    ImGui::CreateContext();
    // No platform backend is there to set the size, and NewFrame needs one.
    ImGui::GetIO().DisplaySize = {1280, 720};
    // Null keeps ImGui from reading or writing its settings file.
    ImGui::GetIO().IniFilename = nullptr;
    unsigned char* pixels;
    int width, height;
    // Asking for the pixels builds the font atlas, which NewFrame needs and a renderer backend
    // would otherwise see to. The pixels themselves aren't used.
    ImGui::GetIO().Fonts->GetTexDataAsRGBA32(&pixels, &width, &height);
  }
  ~Immediate() { ImGui::DestroyContext(); }
  template <class Fill>
  void Frame(Fill fill) {
    ImGui::GetIO().DeltaTime = 1 / 30.0f;
    ImGui::NewFrame();
    ImGui::SetNextWindowPos({0, 0});
    ImGui::SetNextWindowSize({1280, 720});
    ImGui::Begin("screen", nullptr, ImGuiWindowFlags_NoDecoration);
    fill();
    ImGui::End();
    ImGui::Render();
    // Render only fills the draw lists; nothing is sent to a screen.
    bench::Keep(*ImGui::GetDrawData());
  }
};

void ImmediateButtons() {
  char caption[32];
  for (int i = 0; i < 300; ++i) {
    ImGui::SetCursorPos({float(i % 15) * 82 + 40, float(i / 15) * 30 + 40});
    std::snprintf(caption, sizeof caption, "Button %d", i);
    ImGui::Button(caption, {80, 20});
  }
}

}  // namespace

RATIO("a frame of a still screen of 300 buttons / the same in Dear ImGui", 0.2) {
  Screen300 screen;
  Immediate immediate;
  bench.Ours([&] { Loop::Run(1); });
  bench.Theirs([&] { immediate.Frame(ImmediateButtons); });
}

RATIO("a frame in which all 300 buttons move / the same in Dear ImGui", 1.5) {
  Screen300 screen;
  Immediate immediate;
  float x = 0;
  bench.Ours([&] {
    // Only the sign of x counts: below zero the buttons step one unit left, otherwise one right,
    // so each of them moves in every frame.
    x = x >= 50 ? -50 : x + 1;
    for (RectTransform* control : screen.controls) control->AnchoredPosition(control->AnchoredPosition() + Vec2(x < 0 ? -1 : 1, 0));
    Loop::Run(1);
  });
  bench.Theirs([&] { immediate.Frame(ImmediateButtons); });
}

RATIO("a frame of a scrolling list of 100,000 rows / the same in Dear ImGui", 1) {
  LongList list;
  Immediate immediate;
  float place = 0;
  bench.Ours([&] { list.Step(); });
  bench.Theirs([&] {
    immediate.Frame([&] {
      ImGui::BeginChild("list", {400, 400});
      // The same 9 units a frame as LongList::Step.
      ImGui::SetScrollY(place += 9);
      ImGuiListClipper clipper;
      // 40 is the button's 36 plus ImGui's default vertical spacing of 4; the clipper works out
      // the visible range from it.
      clipper.Begin(100000, 40);
      char caption[32];
      while (clipper.Step())
        for (int i = clipper.DisplayStart; i < clipper.DisplayEnd; ++i) {
          std::snprintf(caption, sizeof caption, "Row number %d", i);
          ImGui::Button(caption, {400, 36});
        }
      ImGui::EndChild();
    });
  });
}

FACT("heap allocations in 1000 frames of that list") {
  LongList list;
  // 4,500 units of scrolling pass about 112 rows, so each of the twelve has been bound anew some
  // nine times before the counting starts.
  for (int i = 0; i < 500; ++i) list.Step();
  return std::to_string(bench::AllocationsOf([&] {
    for (int i = 0; i < 1000; ++i) list.Step();
  }));
}
