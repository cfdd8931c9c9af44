#pragma once
// What the demos of trees and grass share. Such a component sits on the camera, moves it with W, A, S, D and the wheel, and
// starts its effects where the ground is clicked with the right button.
#include "host/base/Action.h"
#include "host/draw/Material.h"
#include "host/draw/Renderer.h"

namespace GrassDemoScript {

// An effect that takes time.
class IPlayer {
 public:
  virtual ~IPlayer() = default;

  Func<void, IPlayer&> onCallBack;
  float currentTime = 0;

  virtual bool IsDone() const = 0;
  virtual void Work() = 0;
  virtual void OnEnd() = 0;
  void EndAndCallBack();
  template <class Kind, class Act>
  void InitCallBack(Act act) {
    onCallBack = [act](IPlayer& player) { act(static_cast<Kind&>(player)); };
  }
};

// Renderers by their place on the ground.
class RendererGrid {
 public:
  static constexpr int MAP_LENGTH = 1400, PER_BLOCK_SIZE = 10, MAP_BLOCK_COUNT = MAP_LENGTH / PER_BLOCK_SIZE;

  void Add(host::Renderer* renderer);  // nothing for none, or for one outside the grid
  // Takes out those that are nearer than `radius`, and gives each with its distance.
  std::vector<std::pair<float, Ref<host::Renderer>>> Take(const host::Vec3& target, float radius);

 private:
  std::map<std::pair<int, int>, std::vector<Ref<host::Renderer>>> cells_;
};

// Grass that shows copies of its materials, one for each source, with a keyword on. The copies end with this.
class GrassCopies {
 public:
  explicit GrassCopies(const char* keyword) : keyword_(keyword) {}
  GrassCopies(const GrassCopies&) = delete;
  ~GrassCopies();

  std::vector<Ref<host::Renderer>> renderers;

  host::Material* Add(host::Renderer& renderer);  // gives its copy; none where it has no material
  void Restore();
  template <class Act>
  void EachCopy(Act act) {
    for (auto& [source, copy] : pairs_)
      if (copy) act(*copy);
  }

 private:
  const char* keyword_;
  std::vector<std::pair<Ref<host::Material>, Ref<host::Material>>> pairs_;
};

class GrassDemo : public host::Component {
  DESCRIBE(GrassDemo, host::Component)

 public:
  float camera_move_speed = 1, scrollSpeed = 1, Grass_BurnArea = 1;
  void Fields(host::FieldList& f) override;

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Start() override;
  void Update() override;
  void OnDestroy() override { animList.clear(); }
  virtual void Click(const host::Vec3& point) = 0;

  template <class Kind, class... Args>
  Kind& Play(Args... args) {
    return static_cast<Kind&>(*animList.emplace_back(std::make_unique<Kind>(args...)));
  }
  // None, with an error in the log, where the package lacks it.
  static host::GameObject* PlaceEffect(std::string_view name, const host::Vec3& point, float scale);

  RendererGrid meshTree, meshGrass;

 private:
  std::vector<std::unique_ptr<IPlayer>> animList;
};

// Fells the trees and burns the grass; after a while both come back.
class TestClick : public GrassDemo {
  DESCRIBE(TestClick, GrassDemo)

 public:
  struct DropDownPlayer;
  struct TreeUpPlayer;
  struct BurnedPlayer;
  struct ShowPlayer;
  struct ScalePlayer;

  static Ref<TestClick> inst;

  float TreeAnimTime = 2.32f, TreeDropArea = 1, Grass_SpreadSpeed = 1, Grass_Radius = 3, Grass_BurnEdge = 0.1f;
  void Fields(host::FieldList& f) override;

 protected:
  void Awake() override { inst = this; }
  void Click(const host::Vec3& point) override;

 private:
  void RaiseTrees(DropDownPlayer& fallen);
  void ShowGrass(BurnedPlayer& burned);
};

// Blows over the grass, once for each patch.
class TestBlowed : public GrassDemo {
  DESCRIBE(TestBlowed, GrassDemo)

 public:
  struct BlowedPlayer;

  float spreadSpeed = 1;
  void Fields(host::FieldList& f) override;

 protected:
  void Click(const host::Vec3& point) override;

 private:
  std::deque<GrassCopies> blown_;
};

}  // namespace GrassDemoScript
