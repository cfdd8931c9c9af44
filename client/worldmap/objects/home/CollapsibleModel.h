#pragma once
// One drawn part of a castle or its home. Fill ModelParam and Version, then Show; a higher Version loads it anew.
// Always held by a shared_ptr: CollapsibleRoot::GetOrCreateModel makes those of a castle.
#include "game/LoadProgress.h"
#include "worldmap/objects/home/animation/CollapsibleAnimationPlayer.h"
#include "worldmap/view/visuals/SimpleGameObjParam.h"

namespace ECS {
class ScenePrefabInfo;
}

namespace SlgGame::Collapsiable {

class CollapsibleNode;
class CollapsibleRoot;

class CollapsibleModel : public Animationable, public ILoadProgressable, public std::enable_shared_from_this<CollapsibleModel> {
 public:
  using Vec3 = host::Vec3;
  static constexpr Vec3 HidePosition{0, 10000, 0};
  static constexpr float DefaultSaturation = 0.08f;

  CollapsibleModel() { ModelParam.LoadPriority(Velkin::Resources::LoadPriority::HighPrior); }
  ~CollapsibleModel() override;

  CollapsibleRoot* Root = nullptr;
  CollapsibleNode* Node = nullptr;
  int64_t ObjId = 0;
  int32_t Version = -1;  // below 1 every Show applies the parameters again
  Velkin::BigSceneFx::View::SimpleGameObjParam ModelParam;
  bool UseAutoGenKey = false, AttachToNode = true;
  float HideRadiusExtend = 0;  // if positive, its distance from any hide area's centre

  Action<> OnLoadCallabck;  // once
  Action<> OnUnloadCallback;
  Action<bool> CollapsibleVisibleCallback;

  void Show();
  void Hide(bool renderOnly);
  // Hides without unloading: far above the map.
  void SetVisibleByPosition(bool visible);
  void SetHideArea(const Vec3& center, float hideRadius);
  void RefreshPosition();  // where its parameters place it
  void Destroy();

  // A scale of 0 or less keeps the one it has. The first reloads in place; the second shows the old until the new is there.
  void ChangeModel(const std::string& resName, float scale, Action<> callback);
  void SwitchModel(const std::string& resName, float scale, Action<> callback);

  Vec3 Position() const;
  void Position(const Vec3& position);  // also in its parameters
  Vec3 LocalPosition() const;
  void ResetParam();
  int Layer() const;
  void Layer(int layer);
  void SetScale(float scale);
  void AttachTo(host::GameObject* go);
  void Detach();
  void ChangeColor(const host::Color& color, float saturation);
  void SetZOffset(float offset);
  void DoJump(float height, float duration);
  void SetChildActive(const std::string& childName, bool active);
  void RefreshGrassMaterial();
  void ForceHideLamps(bool hide);  // those of the time of day

  host::GameObject* TryGetGameObject() const;
  host::GameObject* GetGameObject() const override { return TryGetGameObject(); }
  bool IsVisible() const;
  bool IsRenderVisible() const;
  bool IsLoaded() const override;
  bool IsLoading() const;
  bool IsSwitching() const;  // what is seen goes back as soon as the next has loaded
  float Progress() const override;
  std::string Name() const override;
  std::string GetDebugString() const;

 private:
  void Load();
  void Draw(bool draws);
  void Place();
  void OnModelLoad(int handle);
  void OnNextModelLoad(int handle);
  void Loaded();
  void FindParts();
  bool ApplyParam(int handle) const;
  void PutUnderNode(int handle) const;
  void DropNext();
  bool IsChild() const;
  Vec3 Origin() const;

  int _modelHandle = 0, _nextModelHandle = 0;
  Ref<host::GameObject> _CommonEffectGameObject;
  Ref<ECS::ScenePrefabInfo> wall_;
  host::Bounds _bounds;
  // Given to each visual that loads.
  bool draws_ = true, lastPosVisible = true, lampsOut_ = false;
  std::optional<host::Color> color_;
  std::optional<float> zOffset_;
};

}  // namespace SlgGame::Collapsiable
