#pragma once
// Base of the head widgets: a control that loads its own template and follows an object, a point or an army's entity.
// GameSceneUIMod makes, places and frees them.
//
//   None --loaded, OnInit--> Inited --OnShow--> Showing <--> Hide          any of them --Dispose--> Disposed
//
// Overrides call the base. A widget goes back to a pool, so OnShow must not count on what an earlier owner left.
#include <limits>
#include <span>

#include "host/entities/Entity.h"
#include "ui/framework/GameUIComponent.h"
#include "worldmap/objects/heads/EHeadUIType.h"
#include "worldmap/objects/heads/IGameSceneUIOwnerGroup.h"

struct SceneUICalculationData;
namespace host {
class Canvas;
}

namespace SlgGame {

class GameSceneUIBase : public VlkGame::GameSceneUIComponent {
 public:
  using Vec2 = host::Vec2;
  using Vec3 = host::Vec3;
  // One pair for each map level. The lists belong to the profile, or to whoever assigned them.
  using ByLod = std::span<const Vec2>;

  static constexpr uint64_t kAllDirty = ~uint64_t(0);
  static Vec3 HidePosition;

  E3DUIState State = E3DUIState::None;
  bool isSkipUpdatePos = false;  // for this owner; for each where its class says so
  bool ECSUpdate = false;        // the army's systems place it
  bool SmoothFollowTarget = false;
  bool IsInHomeUI = false, DisenableHomeState = false;  // as its root says
  Vec3 FollowOffset{0};
  host::entities::Entity FollowEntity;
  int64_t EntityId = 0;

  // It scales with the camera's height above BaseY (at home: its depth before BaseZ).
  bool IsCanScale = true;
  float InitDistance = 30, BaseY = 100, BaseZ = 0;
  float MinDistance = 0, MaxDistance = std::numeric_limits<float>::max();
  float MinScale = 0.1f, MaxScale = 100;
  bool AutoClose = true;  // at either limit it vanishes
  // With CanCenterOffset its size and height go from the near to the far value of the map level instead.
  bool CanCenterOffset = false, OnlyCenterOffset = false;
  float radius = 0;
  ByLod Lod_Height_Offsets, Lod_Sizes, Offsets;

  // The module's. An index is -1 while the widget isn't on that list.
  std::string ResName, PoolName;
  bool IsLoading = false, IsFree = false;
  eUI3DType UI3DType = eUI3DType::Static;
  int Layer = 0;
  float FreeTime = 0;
  int FreeArrayIndex = -1, UpdateFollowArrayIndex = -1, UpdateArrayIndex = -1, LateUpdateArrayIndex = -1;
  int LastOnRefreshFrame = 0;
  Ref<host::Transform> Parent;
  IGameSceneUIOwnerGroup *OwnerGroup = nullptr, *CanvasContainer = nullptr;

  host::Transform* FollowTarget() const { return _followTarget; }
  void FollowTarget(host::Transform* target);
  const Vec3& FollowPosition() const { return _followPosition; }
  void FollowPosition(const Vec3& position);
  void ClearFollow();
  host::Canvas* DynamicRootCanvas() const;

  void LoadRes();
  void OnResLoaded(const std::string& name, host::Object* asset);
  void ManualRefresh(std::any param, uint64_t dataDirty);
  // It frees itself after so many seconds; a negative time takes that back.
  void Duration(float seconds);
  void AutoColoseUICallBack();

  // Steps of the module's late pass. FillData answers false, and leaves the record, where nothing has changed.
  bool FillData(SceneUICalculationData& data, bool force, int lod);
  void UpdateFollowPosition(bool force, bool worldPosToUIPos, bool adjustPos);
  void UpdateFollowPosition(bool force, bool worldPosToUIPos, bool adjustPos, const host::Mat4& worldToView, float pixelWidth,
                            float pixelHeight);
  void SetEntityParams(float minDis, float maxDis, int lod);
  Vec3 WorldPointInCanvasRectTransform_RT(const Vec3& worldPoint, const host::Mat4& worldToView, float pixelWidth,
                                          float pixelHeight) const;
  static Vec3 WorldToScreenPoint(const Vec3& worldPoint, const host::Mat4& worldToView, float pixelWidth, float pixelHeight);

  void OnInit() override;
  using GameUIComponent::Dispose;
  void Dispose() override;
  void OnShow(const std::any& param) override;
  void OnHide() override;
  virtual int LoadPriority() const { return 0; }
  // Asked each time it is created or leaves the pool.
  virtual bool NeedUpdate() const { return false; }
  virtual bool NeedLateUpdate() const { return false; }
  virtual void OnRefresh(uint64_t dataDirtyMask);
  virtual void OnViewLodChanged(int viewLod) {}
  virtual void HideMethod();
  virtual void ShowMethod();

 protected:
  // A control for a node of the template. Where that lacks it, the log says so and the control gets an empty node.
  template <class T>
  void Bind(Ptr<T>& control, std::string_view id) {
    control = Make<T>(NodeOrEmpty(id), LogicHandler, this);
  }
  void ScaleBetween(float least, float most) {
    AutoClose = false;
    MinScale = least;
    MaxScale = most;
  }

 private:
  friend class GameSceneUIMod;
  static Vec2 PairAt(ByLod list, int index, float otherwise) {
    return size_t(index) < list.size() ? list[size_t(index)] : Vec2(otherwise);
  }
  GameObject* NodeOrEmpty(std::string_view id);
  void ShowAndRefresh(uint64_t dataDirty);
  template <class Project>
  void Follow(bool force, bool worldPosToUIPos, bool adjustPos, Project project);

  Ref<host::Transform> _followTarget;
  Vec3 _followPosition{0}, _lastFollowOffset{0}, _lastFillPosition{0};
  bool parked_ = true;  // it needs a place even if what it follows hasn't moved
  bool timed_ = false;
  bool placesItself_ = false;  // whoever follows
};

// Follows its target only to the left and right.
class GameSceneUIJustBase : public GameSceneUIBase {
 public:
  virtual bool NeedJustPosition() const { return NeedLateUpdate(); }
  void UpdatePosition();

  void OnInit() override;
  using GameSceneUIBase::Dispose;
  void Dispose() override;
  void OnLateUpdate() override;

 protected:
  Ref<host::RectTransform> OrginRectTransform;
};

}  // namespace SlgGame
