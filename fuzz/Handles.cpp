// Does a handle's instance look as its owner wants it now? Two handles go through a random history of wishes, loads and ends,
// while their instances come late, change hands and are used again; what is seen then is compared with a fresh handle that is
// told only what holds at the end, and nothing may be left on what they have used. fuzz/play starts it.
#include <map>
#include <optional>

#include "fuzz/Seeds.h"
#include "host/base/Clock.h"
#include "host/base/Text.h"
#include "host/draw/Material.h"
#include "host/draw/MeshRenderer.h"
#include "host/draw/Picture.h"
#include "host/objects/Loop.h"
#include "host/objects/Scene.h"
#include "resources/handles/AnimObjectRes.h"
#include "resources/manager/StandardResourceManager.h"
#include "resources/pools/DynamicResMod.h"
#include "resources/testing/ResourcesTest.h"

using namespace SlgGame;
using host::Color, host::Format, host::GameObject, host::Quat, host::Transform, host::Vec3;
using Velkin::Resources::ResourcesTest;

namespace {

// Steps in one history. Below 1000, the seeds of two histories never meet, as Play seeds each step
// with seed_ * 1000 + step.
constexpr int kLength = 30;
constexpr const char* kNames[] = {"House", "Tower"};

// A house with a lamp, a yard that is closed at first, and a flag that moves.
ResourcesTest::Files Files() {
  const auto png = host::Picture(1, 1).Png();
  ResourcesTest::Files files{
      {"town/Wall.mat", R"({"shader": "Castle/Lit", "values": {"_BaseColor": [1, 0, 0, 1], "_MainTex": "wall.png"}})"},
      {"town/wall.png", {png.begin(), png.end()}},
      {"town/Lamp.mat", R"({"shader": "unlit"})"}};
  for (std::string name : kNames) {
    std::string clips;
    // Clip x holds the flag at x from its first key to its last, so the flag's place tells which
    // clip plays, whatever the moment: House@2 puts it at 2.
    for (int x = 1; x <= 3; ++x) {
      const std::string clip = Format("{0}@{1}", name, x);
      files.push_back(
          {"town/" + clip + ".asset", Format(R"({{"AnimationClip": {{"wrap": "Loop", "tracks": [{{"path": "Flag", "keys": [
                         {{"time": 0, "value": [{0}, 0, 0]}}, {{"time": 1, "value": [{0}, 0, 0]}}]}}]}}}})",
                                             x)});
      clips += Format(R"({0}{{"name": "{1}", "clip": "{1}.asset"}})", x > 1 ? ", " : "", clip);
    }
    files.push_back({"town/" + name + ".prefab", R"({"components": {"MeshRenderer": {"materials": ["Wall.mat", "Lamp.mat"]},
      "Animation": {"clips": [)" + clips + R"(]}}, "children": [{"name": "Flag"},
      {"name": "Lamp", "components": {"MeshRenderer": {"materials": ["Lamp.mat"], "sortingOrder": 2}}},
      {"name": "Yard", "components": {"MeshRenderer": {"materials": ["Wall.mat"]}}}]})"});
  }
  return files;
}

// What the owner of a handle wants.
struct Wanted {
  bool loaded = false;
  int name = 0;
  // For all instances.
  int layer = 0, order = 0;
  // Empty, or 0 for layer, order and clip, means never asked, and Tell skips it. The moves draw
  // layers from 6, orders from 5 and clips from 1 upwards, so 0 is never a wish.
  std::optional<int> parent;
  std::optional<Vec3> place, size;
  std::optional<Quat> turn;
  std::optional<bool> active;
  int clip = 0;
  // For this one.
  bool clear = false, drag = false;
  std::optional<bool> drawn;
  std::optional<Color> color;

  // What was asked of one instance goes with it; parent, place, size, turn, active, layer, order
  // and clip stay for the next.
  void End() {
    clear = drag = false;
    drawn = {};
    color = {};
    loaded = false;
  }
};

// Plays one history on two handles that share parents, loader and materials. A move that asks
// something of handles_[i] notes it in wanted_[i], and Play later tells fresh handles from those
// notes alone. Wishes and parents are not put back, so each history needs a Town of its own.
struct Town : RandomHistory {
  explicit Town(int seed) : seed_(seed) {}
  // The handles are let go by hand, since as members they would outlive this body, and so the
  // pools and the scene that it empties.
  ~Town() {
    for (auto& handle : handles_) handle.reset();
    DynamicResMod::Inst().Dispose();
    host::Scene::UnloadAll();
  }

  std::string Play(const std::vector<bool>& taken) {
    for (const char* parent : {"west", "east"}) parents_.push_back(GameObject::Create(parent)->transform());
    std::map<std::string, std::string> before;
    for (const char* name : kNames) before[name] = AsItComes(name);
    for (int i = 0; i < 2; ++i) handles_[i] = Make(wanted_[i]);
    for (int step = 0; step < int(taken.size()); ++step) {
      // Seeding by step number keeps a step's draws the same whichever others are left out: with
      // seed 7, step 12 starts from 7012 even if step 3 is not taken.
      random_.seed(unsigned(seed_ * 1000 + step));
      if (taken[size_t(step)]) Step(Below(2));
    }
    // Loads under way must end first, or the looks would hang on how far they had got.
    Load();
    std::string shown[2], wrong;
    for (int i = 0; i < 2; ++i) shown[i] = Look(*handles_[i]);
    for (auto& handle : handles_) handle.reset();
    // Comes before Dispose and BeginAnew, while what the history used may still be used again, so
    // that anything left on it shows against the looks taken at the start.
    for (const char* name : kNames)
      if (std::string now = AsItComes(name); now != before[name])
        wrong += Format("left on {0}:\n{1}", name, Compared(now, before[name]));

    DynamicResMod::Inst().Dispose();
    resources_.BeginAnew();
    for (int i = 0; i < 2; ++i) {
      // Wishes told before the load and after it must end in the same look. Where nothing should
      // be loaded, the fresh handle is only told, and both must show nothing.
      for (bool late : {false, true}) {
        auto fresh = Make(wanted_[i]);
        if (late && wanted_[i].loaded) {
          fresh->Load();
          Load();
        }
        Tell(*fresh, wanted_[i]);
        if (!late && wanted_[i].loaded) fresh->Load();
        Load();
        if (std::string look = Look(*fresh); look != shown[i])
          wrong +=
              Format("handle {0}, and a fresh one that is told {1}:\n{2}", i, late ? "late" : "first", Compared(shown[i], look));
      }
    }
    return wrong;
  }

 private:
  using RandomHistory::Tell;
  static std::unique_ptr<AnimObjectRes> Make(const Wanted& wanted) {
    auto handle = std::make_unique<AnimObjectRes>(Format("{0}.prefab", kNames[wanted.name]));
    handle->setLayerRecursion = true;
    return handle;
  }

  // The index comes from the address, so wanted has to be an element of wanted_ itself, not a
  // copy.
  int NumberOf(const Wanted& wanted) const { return int(&wanted - std::begin(wanted_)); }
  template <class... Args>
  void TellOf(const Wanted& wanted, std::string_view what, const Args&... args) {
    Tell("{0}: {1}", NumberOf(wanted), Format(what, args...));
  }
  void Step(int i) {
    // A new move has to note in Wanted what it asks of the handle, and a new kind of wish has to
    // be passed on in Tell too; otherwise the fresh handles miss it and the looks differ.
    static constexpr Chance<Town, AnimObjectRes&, Wanted&> kMoves[] = {
        {3, &Town::BeginLoading},  {1, &Town::LoadAnew},    {1, &Town::End},
        {1, &Town::Rename},        {1, &Town::FinishLoads}, {1, &Town::ChangeParent},
        {1, &Town::ChangePlace},   {1, &Town::ChangeSize},  {1, &Town::Turn},
        {1, &Town::ShowOrHide},    {1, &Town::ChangeLayer}, {1, &Town::ChangeOrder},
        {1, &Town::ChangeOpacity}, {1, &Town::DrawOrNot},   {1, &Town::Paint},
        {1, &Town::DragOrDrop},    {1, &Town::PlayClip},    {1, &Town::EndColours},
        {1, &Town::PassFrames},    {1, &Town::FreeAssets},  {1, &Town::ShowOrHideParent}};
    Draw(kMoves).Take(*this, *handles_[i], wanted_[i]);
  }
  // Only starts the load, so later moves may meet a handle whose instance has not come. Loading
  // twice forgets no wish, unlike LoadAnew.
  void BeginLoading(AnimObjectRes& handle, Wanted& wanted) {
    TellOf(wanted, "loads");
    wanted.loaded = true;
    handle.Load();
  }
  void LoadAnew(AnimObjectRes& handle, Wanted& wanted) {
    TellOf(wanted, "loads anew");
    // End clears loaded as well, so it has to come before the next line.
    wanted.End();
    wanted.loaded = true;
    handle.Reload();
  }
  void End(AnimObjectRes& handle, Wanted& wanted) {
    TellOf(wanted, "ends");
    wanted.End();
    handle.Destroy();
  }
  void Rename(AnimObjectRes& handle, Wanted& wanted) {
    // The same name is no move, and costs no wishes. A new one ends the instance, and
    // wanted.loaded stays false until the next load.
    if (const int name = Below(2); name != wanted.name) {
      TellOf(wanted, "is a {0}", kNames[name]);
      wanted.End();
      wanted.name = name;
      handle.Name(Format("{0}.prefab", kNames[name]));
    }
  }
  void FinishLoads(AnimObjectRes& handle, Wanted& wanted) {
    TellOf(wanted, "all comes");
    Load();
  }
  void ChangeParent(AnimObjectRes& handle, Wanted& wanted) {
    wanted.parent = Below(2);
    TellOf(wanted, "stands in {0}", *wanted.parent);
    handle.parent(parents_[size_t(*wanted.parent)]);
  }
  void ChangePlace(AnimObjectRes& handle, Wanted& wanted) {
    wanted.place = Vec3(Below(9), 0, 1);
    TellOf(wanted, "at {0}", wanted.place->x);
    handle.localPosition(*wanted.place);
  }
  void ChangeSize(AnimObjectRes& handle, Wanted& wanted) {
    wanted.size = Vec3(1 + Below(3));
    TellOf(wanted, "size {0}", wanted.size->x);
    handle.localScale(*wanted.size);
  }
  void Turn(AnimObjectRes& handle, Wanted& wanted) {
    // The parents are never turned, so world and local rotation have to come to the same, and Tell
    // can use the local one for both.
    wanted.turn = Quat(Vec3(0, Below(3), 0));
    TellOf(wanted, "turns");
    Maybe() ? handle.rotation(*wanted.turn) : handle.localRotation(*wanted.turn);
  }
  void ShowOrHide(AnimObjectRes& handle, Wanted& wanted) {
    wanted.active = Maybe();
    TellOf(wanted, "active {0}", *wanted.active);
    handle.Active(*wanted.active);
  }
  void ChangeLayer(AnimObjectRes& handle, Wanted& wanted) {
    wanted.layer = 6 + Below(3);
    TellOf(wanted, "layer {0}", wanted.layer);
    handle.layer(wanted.layer);
  }
  void ChangeOrder(AnimObjectRes& handle, Wanted& wanted) {
    wanted.order = 5 + Below(3);
    TellOf(wanted, "order {0}", wanted.order);
    handle.SortingOrder = wanted.order;
    handle.SetAllRenderOrder(wanted.order, true);
  }
  // Going back to opaque is noted as no wish at all, so SetOpaque must leave the look as if
  // SetTransparent had never been called. DragOrDrop works the same way.
  void ChangeOpacity(AnimObjectRes& handle, Wanted& wanted) {
    wanted.clear = Maybe();
    TellOf(wanted, wanted.clear ? "transparent" : "opaque");
    wanted.clear ? handle.SetTransparent(0.5f) : handle.SetOpaque();
  }
  void DrawOrNot(AnimObjectRes& handle, Wanted& wanted) {
    wanted.drawn = Maybe();
    TellOf(wanted, "drawn {0}", *wanted.drawn);
    handle.SetAllRenderEnable(*wanted.drawn, true);
  }
  void Paint(AnimObjectRes& handle, Wanted& wanted) {
    wanted.color = Color(0, 0, float(Below(3)), 1);
    TellOf(wanted, "colour {0}", wanted.color->b);
    handle.ChangeColor(*wanted.color);
  }
  void DragOrDrop(AnimObjectRes& handle, Wanted& wanted) {
    wanted.drag = Maybe();
    TellOf(wanted, "dragged {0}", wanted.drag);
    handle.DragableState(wanted.drag);
  }
  void PlayClip(AnimObjectRes& handle, Wanted& wanted) {
    wanted.clip = 1 + Below(3);
    TellOf(wanted, "plays {0}", wanted.clip);
    handle.PlayAutoAnimation(Format("{0}", wanted.clip));
  }
  // Transparency and drawn stay as wished; only drag and colour are taken back.
  void EndColours(AnimObjectRes& handle, Wanted& wanted) {
    TellOf(wanted, "colours end");
    wanted.drag = false;
    wanted.color = {};
    handle.DragableState(false);
    handle.ClearMaterialEffect();
  }
  void PassFrames() {
    Tell("some frames pass");
    host::Loop::Run(3, 0.2f);
  }
  // Changes no wish, so what the handles still show must outlive it.
  void FreeAssets() {
    Tell("all that is free goes");
    resources_->ForceGC();
  }
  // Handle 0 flips west and handle 1 east, wherever the handle itself stands. Wanted need not note
  // it, because the fresh handles stand in the same two parents and find them as they were left.
  void ShowOrHideParent(AnimObjectRes& handle, Wanted& wanted) {
    GameObject& parent = *parents_[size_t(NumberOf(wanted))]->gameObject();
    Tell("{0} is {1}", parent.Name(), parent.ActiveSelf() ? "hidden" : "seen");
    parent.SetActive(!parent.ActiveSelf());
  }
  // Tells the wishes in one fixed order, whatever order the history had, so a look that hangs on
  // the order of the calls counts as a difference.
  void Tell(AnimObjectRes& handle, const Wanted& wanted) {
    if (wanted.parent) handle.parent(parents_[size_t(*wanted.parent)]);
    if (wanted.place) handle.localPosition(*wanted.place);
    if (wanted.size) handle.localScale(*wanted.size);
    if (wanted.turn) handle.localRotation(*wanted.turn);
    if (wanted.layer) handle.layer(wanted.layer);
    if (wanted.clear) handle.SetTransparent(0.5f);
    if (wanted.drawn) handle.SetAllRenderEnable(*wanted.drawn, true);
    if (wanted.order) {
      handle.SortingOrder = wanted.order;
      handle.SetAllRenderOrder(wanted.order, true);
    }
    if (wanted.color) handle.ChangeColor(*wanted.color);
    if (wanted.drag) handle.DragableState(true);
    if (wanted.clip) handle.PlayAutoAnimation(Format("{0}", wanted.clip));
    if (wanted.active) handle.Active(*wanted.active);
  }

  // Waits until all three numbers of the loader are 0, then passes two frames, so that what came
  // can settle before anyone looks.
  void Load() {
    resources_.Run([&] { return resources_->LoaderBusyInfo() == std::array<int, 3>{}; });
    host::Loop::Run(2, 0.1f);
  }

  // One that nobody has asked anything of.
  std::string AsItComes(const char* name) {
    GameObjectRes plain(Format("{0}.prefab", name));
    plain.Load();
    Load();
    // Look blanks the order and the children's places of what is hidden, so the instance is shown
    // first.
    plain.GameObject()->SetActive(true);
    host::Loop::Run(1, 0.1f);
    return Look(plain);
  }

  // Pairs lines by position, the one seen before the one expected, with a missing line as empty:
  // a, b against a, c gives b, c. One extra line therefore shifts all that follow.
  static std::string Compared(const std::string& one, const std::string& other) {
    std::string all;
    auto ones = host::Split(one, "\n"), others = host::Split(other, "\n");
    for (size_t i = 0; i < std::max(ones.size(), others.size()); ++i) {
      const std::string a(i < ones.size() ? ones[i] : ""), b(i < others.size() ? others[i] : "");
      if (a != b) all += a + "\n" + b + "\n";
    }
    return all;
  }
  static std::string Look(GameObjectRes& handle) { return handle.IsLoaded() ? Look(*handle.Transform(), 0) : "nothing\n"; }
  static std::string Look(Transform& at, size_t depth) {
    const GameObject& object = *at.gameObject();
    // What is hidden keeps its pose.
    const Vec3 place = depth && !object.ActiveInHierarchy() ? Vec3(0) : at.LocalPosition(), size = at.LocalScale();
    std::string look =
        std::string(2 * depth + 2, ' ') + Format("{0} in {1} at {2:F2} {3:F2}, size {4:F2}, turned {5:F2}, layer {6}, active {7}",
                                                 at.Name(), at.Parent() ? at.Parent()->Name() : "", place.x, place.z, size.x,
                                                 at.LocalRotation().y, object.Layer(), object.ActiveSelf());
    if (auto* renderer = object.GetComponent<host::Renderer>()) {
      look += Format(", drawn {0}, order {1}", renderer->Enabled(), object.ActiveSelf() ? renderer->SortingOrder() : 0);
      // Names and values are written, no addresses, and of the picture only whether there is one,
      // so looks of different instances can be compared as text.
      for (const auto& one : renderer->SharedMaterials())
        look += Format("; {0} queue {1} alpha {2:F1} front {3} {4} {5:F1}, picture {6}", one->Shader()->Name(), one->RenderQueue(),
                       one->GetColor("_BaseColor").a, one->GetFloat("_OffsetUnits"),
                       one->IsKeywordEnabled("_CHANGECOLOR") ? "coloured" : "plain", one->GetColor("_ChangeColor").b,
                       one->GetTexture("_MainTex") != nullptr);
    }
    look += "\n";
    for (int i = 0; i < at.ChildCount(); ++i) look += Look(*at.Child(i), depth + 1);
    return look;
  }

  int seed_;
  // Members are made in this order, so the shader is there before resources_ takes in the files,
  // whose Wall.mat names it.
  host::Shader* lit_ = host::Shader::Add("Castle/Lit", "_BaseColor 1 1 1 1\n#vertex\nvoid main() {}\n#fragment\nvoid main() {}\n");
  ResourcesTest resources_{Files()};
  std::vector<Transform*> parents_;
  std::unique_ptr<AnimObjectRes> handles_[2];
  Wanted wanted_[2];
};

}  // namespace

int main(int count, char** words) {
  // Set before any Town is made, as the histories pass their frames themselves through Loop::Run.
  host::Clock::DriveByHand();
  return PlayHistories<Town>(count, words, kLength);
}
