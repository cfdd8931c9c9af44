/*
 * Times the scrolling of long lists, the rebuilding of rich text and the changes of badges, mostly
 * as ratios of a large case to a small one, so that a cost that grows with the size shows.
 * OwnCanvas gives lists and texts a canvas and a clock driven by hand, and destroys the canvas at
 * its end. LongList, Paragraph and Badges build their content on construction, and the cases then
 * repeat one small change: some frames of scrolling, a new text, or a badge set and reset.
 */
#include "benchmarks/Bench.h"
#include "host/base/Clock.h"
#include "host/base/Format.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/Font.h"
#include "host/canvas/Image.h"
#include "host/canvas/Mask.h"
#include "host/canvas/ScrollRect.h"
#include "host/objects/Loop.h"
#include "host/objects/Scene.h"
#include "host/testing/Media.h"
#include "ui/widgets/badges/RedDotManager.h"
#include "ui/widgets/lists/GameListLoop.h"
#include "ui/widgets/text/AdvancedText.h"

using namespace host;
using SlgGame::GameListLoop;

namespace {

GameObject* Node(GameObject* parent, const char* name, Vec2 size) {
  GameObject* node = GameObject::CreateWith<RectTransform>(name, parent ? parent->transform() : nullptr);
  node->transform()->rectTransform()->SizeDelta(size);
  return node;
}

struct OwnCanvas {
  OwnCanvas() {
    Clock::DriveByHand();
    root->AddComponent<Canvas>();
  }
  ~OwnCanvas() {
    DestroyNow(root);
    RunDestroys();
  }
  GameObject* root = Node(nullptr, "Canvas", {800, 600});
};

// Scrolls up and down without a stop.
struct LongList : OwnCanvas {
  explicit LongList(int entries) {
    GameObject *view = Node(root, "View", {600, 600}), *node = Node(view, "Content", {600, 0});
    view->AddComponent<RectMask2D>();
    content = node->transform()->rectTransform();
    // Hung from its top edge, so a growing y scrolls towards the later entries.
    content->Anchors({0.5f, 1}, {0.5f, 1});
    content->Pivot({0.5f, 1});
    content->AnchoredPosition({0, 0});
    auto* scroll = view->AddComponent<ScrollRect>();
    scroll->Horizontal(false);
    scroll->Content(content);
    Node(node, "Template0", {600, 50})->AddComponent<Image>();
    list = VlkGame::GameUIComponent::Make<GameListLoop>(node, nullptr, nullptr);
    list->SetUICallBack({GameListLoop::Control<VlkGame::GameUIComponent>}, {});
    list->AddItem(0, entries);
    // More than two full trips up and down, so that what is made on the way exists before anything
    // is timed.
    Frames(1000);
  }
  void Frames(int count) {
    while (count-- > 0) {
      float at = content->AnchoredPosition().y;
      // Between the bounds the speed stays, so the list turns at about 1,000 and 4,000. A round
      // trip takes about 2 * 3,000 / 17 = 353 frames, the number that the cases play.
      if (at < 1000 || at > 4000) speed = at < 1000 ? 17 : -17;
      content->AnchoredPosition({0, at + speed});
      Loop::Run(1);
    }
  }
  RectTransform* content = nullptr;
  std::shared_ptr<GameListLoop> list;
  float speed = 17;
};

// 200 characters that change with each frame. With codes, five of them are pictures, and there are two links.
template <class Kind>
struct Paragraph : OwnCanvas {
  explicit Paragraph(int codes = 0) : text(Node(root, "Text", {600, 400})->template AddComponent<Kind>()) {
    static Font* font = Font::Load(host::kLatinFont);
    static auto* sprite = new Sprite(new Texture(32, 32));
    text->Font(font);
    text->FontSize(20);
    // The text uses the codes [c0] to [c4], whatever the size of the table, so `codes` must be 0
    // or at least 5. With 1,000 codes just the table grows.
    for (int i = 0; i < 5; ++i) {
      bool link = codes && i < 2;
      words += Format("The {0}caravan has{1} come with {2} in its carts. ", link ? "<a href=x>" : "", link ? "</a>" : "",
                      codes ? Format("[c{0}]", i) : "5");
    }
    // The ImageFont is for an AdvancedText; `if constexpr` keeps these calls from being compiled
    // for a plain Text.
    if constexpr (std::is_same_v<Kind, VkGUI::AdvancedText>) {
      std::vector<VkGUI::SymbolData> table;
      for (int i = 0; i < codes; ++i) table.push_back({sprite, Format("[c{0}]", i)});
      auto* symbols = root->AddComponent<VkGUI::ImageFont>();
      symbols->SymbolData(std::move(table));
      text->ImageFont(symbols);
    }
    Loop::Run(1);
  }
  void Rebuild() {
    // Swaps the last character, so each rebuild gets a text that differs from the one before at
    // the same length.
    words.back() = words.back() == ' ' ? '.' : ' ';
    text->text(words);
    Canvas::ForceUpdateCanvases();
  }
  Kind* text;
  std::string words;
};

// Ten children for each node on the way to the badge that changes; the rest of the tree hangs below its siblings.
struct Badges {
  explicit Badges(int others) {
    for (std::string path : {"", "0:", "0:0:"})
      for (int i = 0; i < 10; ++i) tree.Listen(this, [](int64_t count) { bench::Keep(count); }, "Top:" + path + ToText(i), -1);
    tree.Listen(this, [](int64_t count) { bench::Keep(count); }, "Top", -1);
    // The second part runs from 1 to 9, never 0, so none lands on the way to the leaf: i = 100
    // gives Top:2:11:100.
    for (int i = 0; i < others; ++i) tree.Category(Format("Top:{0}:{1}:{2}", 1 + i % 9, i / 9 % 30, i)).Set(1);
  }
  void Change() {
    // Set and taken back, so that each run finds the same tree.
    leaf.Set(1);
    leaf.Reset(1);
  }
  SlgGame::RedDotManager tree;
  // Refers into `tree`, so it must be declared after it.
  SlgGame::RedDotCategory& leaf = tree.Category("Top:0:0:0");
};

}  // namespace

RATIO("a scroll frame of a GameListLoop of 100,000 entries / of 1,000", 1.2) {
  LongList large(100'000), small(1000);
  bench.Ours([&] { large.Frames(353); });
  bench.Theirs([&] { small.Frames(353); });
}

FACT("scrolling a GameListLoop, heap allocations in 353 frames") {
  LongList list(100'000);
  return std::to_string(bench::AllocationsOf([&] { list.Frames(353); }));
}

RATIO("rebuilding an AdvancedText with 5 pictures and 2 links / a plain text", 1.3) {
  Paragraph<VkGUI::AdvancedText> rich(10);
  Paragraph<Text> plain;
  bench.Ours([&] { rich.Rebuild(); });
  bench.Theirs([&] { plain.Rebuild(); });
}

RATIO("rebuilding an AdvancedText with 1,000 codes in its font / with 10", 1.2) {
  Paragraph<VkGUI::AdvancedText> many(1000), few(10);
  bench.Ours([&] { many.Rebuild(); });
  bench.Theirs([&] { few.Rebuild(); });
}

RATIO("a badge changes in a tree of 20,000 / of 2,000", 1.2) {
  Badges large(20'000), small(2000);
  bench.Ours([&] { large.Change(); });
  bench.Theirs([&] { small.Change(); });
}
