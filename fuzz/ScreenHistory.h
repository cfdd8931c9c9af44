/*
 * Builds JSON prefabs out of nested strings, runs the game with its modules on files held in
 * memory, and turns a canvas or the living objects into lines and counts that can be compared. A
 * derived fuzzer hands its templates to ScreenHistory, whose constructor adds fonts and pictures,
 * starts the frames and makes the object that runs steps within a frame. Load and Settle let
 * loading and movement end before anything is compared. Picture and Shown give sorted lines for
 * Compared; Count gives the numbers for Left, taken once before a history and once after it.
 */
#pragma once
// What the fuzzers of screens share: templates written in a few words, a screen's random history, and what there is to see and
// what is left at its end.
#include <set>

#include "engine/core/AtRestart.h"
#include "facade/UI.h"
#include "fuzz/Seeds.h"
#include "host/canvas/CanvasTree.h"
#include "host/canvas/Text.h"
#include "host/draw/Material.h"
#include "host/draw/Picture.h"
#include "host/draw/Texture.h"
#include "host/objects/LivingObjects.h"
#include "host/testing/Media.h"
#include "resources/DebugReport.h"
#include "resources/manager/StandardResourceManager.h"
#include "resources/testing/ResourcesTest.h"
#include "ui/framework/UITest.h"

namespace VlkGame {

// clang-format off
inline std::string Thing(const std::string& name, const std::string& components, const std::vector<std::string>& children = {}) {
  std::string all;
  for (const std::string& child : children) all += (all.empty() ? "" : ", ") + child;
  // The components land between one pair of braces. Text that holds "}, {" therefore starts a
  // second component object on the same node, which Tween makes use of.
  return R"({"name": ")" + name + R"(", "components": [{)" + components + R"(}], "children": [)" + all + "]}";
}
// From the upper left corner of what it lies in.
inline std::string Node(const std::string& name, int x, int y, int width, int height, const std::string& more = "",
                        const std::vector<std::string>& children = {}) {
  // The anchor is the upper edge and y grows upwards there, so y is negated: 30 becomes -30, which
  // is 30 below the edge. What is passed as more follows a closed RectTransform, so it has to be
  // empty or begin with a comma.
  return Thing(name, host::Format(R"("RectTransform": {{"anchorMin": [0, 1], "anchorMax": [0, 1], "pivot": [0, 1],
                                                        "position": [{0}, {1}, 0], "size": [{2}, {3}]}})", x, -y, width, height) + more, children);
}
inline std::string Text(const std::string& name, int y = 0) {
  return Node(name, 0, y, 140, 30, R"(, "Text": {"font": "Main.ttf", "fontSize": 20})");
}
inline std::string Tween(const char* kind, const char* style, const char* from, const char* to, bool enabled = true) {
  // It first closes the component object it is put into and opens another, so one node can carry
  // two tweens of the same kind without a repeated JSON key. The new object stays open; Thing
  // closes it, or the next Tween does.
  return host::Format(R"(}}, {{"{0}": {{"style": "{1}", "from": {2}, "to": {3}, "duration": 0.3, "enabled": {4}}})", kind, style, from, to, enabled ? "true" : "false");
}
// The same screen, which does that as it opens.
inline std::string Opening(std::string screen, const std::string& how) {
  // The first closing brace after the name "Safe" ends its RectTransform, as that holds no inner
  // braces. The tween goes in right behind it, and the components that followed the RectTransform
  // end up in the tween's object.
  return screen.insert(screen.find('}', screen.find(R"("name": "Safe")")) + 1, how);
}
inline std::string Growing(const std::string& screen) { return Opening(screen, Tween("TweenScale", "OnShow", "[0, 0, 0]", "[1, 1, 1]")); }
inline std::string Turning(const std::string& screen) {
  return Opening(screen, Tween("TweenRotation", "OnShow", "[0, 80, 50]", "[0, 0, 0]") + R"(}, {"CanvasGroup": {})" + Tween("TweenAlpha", "OnShow", "0", "1"));
}
inline const std::string kCanvas = R"("RectTransform": {}, "GraphicRaycaster": {}, "CanvasScaler": {"expand": true},
                                      "Canvas": {"renderMode": 1, "planeDistance": 10, "sortingOrder": 10})";
// clang-format on

// The game runs within the frame: what it makes there is drawn at the end of the same one.
class GameStep : public host::Component {
  DESCRIBE(GameStep, host::Component)

 public:
  std::function<void()> next;

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Update() override {
    // The step is taken out before it is called, so it runs once, and a step that sets next again
    // doesn't lose what it has set. An empty one is skipped.
    if (auto now = std::exchange(next, nullptr)) now();
  }
};

class ScreenHistory : public UITest, public RandomHistory {
 public:
  using Files = Velkin::Resources::ResourcesTest::Files;
  using Lines = std::multiset<std::string>;

  // The files have to be complete before the resources are made, so With adds to them in the
  // initializer. It is static and touches no member, since none exists yet at that point.
  explicit ScreenHistory(const Files& templates) : resources_(With(templates)) {
    SetUp();
    Facade::UI::Externals::LayerDefUI = Facade::UI::Externals::LayerDefEffect = 5;
    frames.Start();
    step_ = GameObject::Create("game")->AddComponent<GameStep>();
    Run(0);
  }
  // No test runner drives this fixture, so SetUp and TearDown are called by the constructor and
  // the destructor. The empty TestBody is there because gtest leaves it pure virtual.
  ~ScreenHistory() override { TearDown(); }
  void TestBody() override {}

 protected:
  Vec2 AnyPoint() { return Vec2(Below(host::Screen::Width()), Below(host::Screen::Height())); }

  void Load() {
    // An idle loader isn't the end: the frame that follows may use what has come and ask for more.
    // So waiting for the three busy counts to reach zero and running a frame is done three times
    // over.
    for (int round = 0; round < 3; ++round) {
      resources_.Run([&] { return resources_->LoaderBusyInfo() == std::array<int, 3>{}; });
      Run(0);
    }
  }
  void Settle() {
    Load();
    // Two seconds outlast the tweens of 0.3 s which Tween writes. What starts or appears during
    // them may need files again, hence the second Load and one more second.
    Run(2);
    Load();
    Run(1);
  }
  // As the application does it: the modules end, then all content goes, and comes anew.
  void Restart() {
    frames.Dispose();
    CountDownMod::Inst().Dispose();
    TimerMod::Inst().Dispose();
    UILogicFact::Dispose();
    // Steps that still wait for the next frame are dropped, so that the frame run below doesn't
    // call them after their modules have ended.
    Facade::Common::External::NextFrameExecute = nullptr;
    Run(0);
    AtRestart::RenewAll();
    // Renewing and the new beginning of the resources come before the modules start, so that these
    // start on the new state.
    resources_.BeginAnew();
    CountDownMod::Inst().Start();
    TimerMod::Inst().Start();
    frames.Start();
  }
  void TurnWindow() {
    const auto [width, height] = Any({std::pair(800, 600), {600, 800}, {1600, 600}});
    Tell("window {0} x {1}", width, height);
    host::Screen::Resize(width, height);
    // The place and size left free of notches: at 800 x 600 with both draws 1 it starts at 40, is
    // 740 wide and 570 high, so 20 remain at the right.
    host::Screen::SafeArea({float(Below(2) * 40), 0, float(width - 60), float(height - Below(2) * 30)});
    SlgGame::Facade::UI::OnScrrenInfoChange(width, height, host::Screen::Orientation());
  }

  void WithinFrame(std::function<void()> step) {
    // An empty step is allowed and gives just one plain frame.
    step_->next = std::move(step);
    Run(0);
  }

  // All that should go with the screens.
  std::map<std::string, int> Count() {
    resources_->ForceGC();
    Load();
    std::map<std::string, int> counts;
    // Things of the same type and name share one entry, so a second copy that stays behind shows
    // as a higher number.
    for (host::Object* thing : host::LivingObjects::All()) ++counts[thing->GetType().Name() + " " + thing->Name()];
    for (const auto& package : resources_->GetDebugReport().PackageDatas)
      for (const auto& asset : package.ProviderInfos) counts["users of " + asset.AssetPath] = asset.RefCount;
    counts["timers"] = int(TimerMod::Functions().size() + CountDownMod::Inst().Functions().size());
    counts["steps of the next frame"] = int(Facade::Common::External::NextFrameExecute.Count());
    counts["listeners"] = int(Facade::UI::Externals::OnLanguageChanged.Count() + SlgGame::Facade::UI::OnScrrenInfoChange.Count());
    return counts;
  }

  // What there is to see and to touch.
  static Lines Picture(host::Canvas& canvas) {
    Lines picture;
    // A grid of 15 columns and 10 rows. At 800 x 600, i = 16 is column 1, row 1, a point near 62,
    // 69. The odd 9.3 keeps the points off whole pixels, where edges tend to lie.
    for (int i = 0; i < 150; ++i) {
      std::vector<host::RaycastResult> hits;
      const Vec2 at(i % 15 * host::Screen::Width() / 15 + 9.3f, i / 15 * host::Screen::Height() / 10 + 9.3f);
      host::EventSystem::RaycastAll(at, hits);
      if (!hits.empty())
        picture.insert(host::Format("{0} to touch at {1}, {2}", PathOf(*hits[0].gameObject->transform()), at.x, at.y));
    }
    picture.merge(Shown(canvas));
    return picture;
  }
  static Lines Shown(host::Canvas& canvas) {
    Lines picture;
    const host::CanvasTree& tree = canvas.Tree();
    // A node's vertices are a slice of the tree's one array, from node.vertex on. Look reads the
    // first of them, so a shown node has to have at least one.
    for (const auto& node : tree.Nodes())
      if (node.shown) picture.insert(Look(node, std::span(tree.Vertices()).subspan(node.vertex, node.vertexCount)));
    return picture;
  }
  static std::string Compared(const Lines& shown, const Lines& fresh) {
    std::string wrong;
    auto list = [&](const char* what, const Lines& lines, const Lines& others) {
      Lines left;
      // The difference needs both sides sorted, which a multiset is. It counts duplicates too: a
      // line found three times here and twice there is left once.
      std::ranges::set_difference(lines, others, std::inserter(left, left.end()));
      for (const std::string& line : left) wrong += host::Format("  {0} {1}\n", what, line);
    };
    // Both directions are listed, so something that merely moved gives two lines, one under each
    // word. Equal pictures give an empty string.
    list("shown", shown, fresh);
    list("fresh", fresh, shown);
    return wrong;
  }
  static std::string Left(const std::map<std::string, int>& before, const std::map<std::string, int>& after) {
    std::string wrong;
    // What has grown is reported, and what has become fewer is not. With 2 before and 5 after the
    // line says 3; a name that is new counts from 0.
    for (const auto& [what, count] : after)
      if (auto was = before.find(what); count > (was == before.end() ? 0 : was->second))
        wrong += host::Format("  left {0} {1}\n", count - (was == before.end() ? 0 : was->second), what);
    return wrong;
  }

  Velkin::Resources::ResourcesTest resources_;

 private:
  // The object "game" holds this component; here it is just pointed to.
  GameStep* step_ = nullptr;
  static Files With(Files files) {
    for (const char* name : {"Main", "Other"}) {
      std::ifstream font(name[0] == 'M' ? host::kLatinFont : "/usr/share/fonts/truetype/dejavu/DejaVuSansMono.ttf",
                         std::ios::binary);
      files.emplace_back(host::Format("fonts/{0}.ttf", name), std::string(std::istreambuf_iterator(font), {}));
    }
    // The three pictures are 16, 32 and 48 wide and differ in their green, so a wrong one is seen
    // by its colour and, where the size follows the picture, by its box. Icons and photos have the
    // same bytes under different names.
    for (int i = 0; i < 3; ++i) {
      const auto png = host::Picture(16 + 16 * i, 16, {255, uint8_t(80 * i), 0, 255}).Png();
      for (const char* name : {"pictures/icon{0}.png", "photos/photo{0}.png"})
        files.emplace_back(host::Format(name, i), std::string(png.begin(), png.end()));
    }
    return files;
  }
  static std::string PathOf(const host::Transform& node) {
    std::string path;
    // The walk ends below "Safe", and each name is cut at its first underscore, so that numbered
    // copies read alike: Icon in Template_2 in Tiles gives "/Tiles/Template/Icon".
    for (const host::Transform* at = &node; at && at->Name() != "Safe"; at = at->Parent())
      path = "/" + at->Name().substr(0, at->Name().find('_')) + path;
    return path;
  }
  static std::string Look(const host::CanvasTree::Node& node, std::span<const host::UIVertex> drawn) {
    // Counts in half pixels, so the places and sizes in a line are about twice the real ones: 10.3
    // gives 20 and 10.4 gives 21.
    auto round = [](float value) { return int(std::floor(value * 2 + 0.37f)); };  // few things lie where that is in doubt
    // A running number over places and colours in the order of drawing, so the same corners in
    // another order differ. Colours are divided by 3 to blur small differences. The uv is not part
    // of it.
    size_t all = 0;
    for (const auto& [place, color, uv] : drawn)
      for (int value : {round(place.x), round(place.y), color.r / 3, color.g / 3, color.b / 3, color.a / 3})
        all = all * 31 + size_t(value);
    const auto* text = dynamic_cast<const host::TextGraphic*>(node.graphic);
    const auto& [color, box] = std::pair(drawn[0].color, node.box);
    return host::Format("{0} at {1}, {2}, {3} x {4}, {5} \"{6}\", colour {7} {8} {9} {10}, all {11:X}", PathOf(*node.rect),
                        round(box.x), round(box.y), round(box.width), round(box.height), node.graphic->MaterialForDrawing()->Name(),
                        text                          ? text->text()
                        : node.graphic->MainTexture() ? node.graphic->MainTexture()->Name()
                                                      : "",
                        color.r, color.g, color.b, color.a, all % 0xffff);
  }
};

}  // namespace VlkGame
