#pragma once
// All that a content puts into the scene: a root at the object's place that takes its taps, the model below it, head widgets,
// rings and the line of a route. It lives as long as its pooled content, and serves one object from OnInit to OnRelease.
#include <memory>
#include <vector>

#include "host/objects/GameObject.h"
#include "worldmap/objects/display/ResUtilsMain.h"
#include "worldmap/objects/heads/MapMainUIProxyShared.h"
#include "worldmap/view/visuals/GameObjectPool.h"
#include "worldmap/view/visuals/VF.h"

namespace SlgGame {

class CSMatColorIndensity;
class CommonContent;
class MapSingle;
class ObjectDataBase;
class TargetRing;
enum class eRelationType : int32_t;

class CommonContentResProxy : public host::Tracked {
 public:
  using VF = Velkin::BigSceneFx::View::VF;
  using CommonlyGameObjType = Velkin::BigSceneFx::View::CommonlyGameObjType;
  static bool RepairPathPosFlag;

  explicit CommonContentResProxy(CommonContent* content);
  virtual ~CommonContentResProxy();

  std::shared_ptr<MapMainUIProxyShared> UIProxy;
  Ref<host::GameObject> UI3DRoot;  // what the head widgets follow
  host::GameObject* MainGo() const { return _mainGo; }
  ObjectDataBase* BaseData() const { return _baseData; }
  int32_t ModelHandle() const { return _modelHandle; }

  // Binds the content's object, with the click type, layer and model type of its kind.
  virtual void PreOnInit();
  virtual void OnInit();
  virtual void OnRelease();

  // Loads it again only where the object's version is another.
  virtual void ShowModel();
  virtual void HideModel();
  virtual void DestroyModel();
  virtual void OnModelLoaded(int32_t handle) {}
  // What a kind's state hands on. The second: from map level 3 on, the player may switch a layer's icons off.
  virtual void OnLodChanged(int32_t lod);
  void ShowOrHideLod3Icon();
  void SetRenderVisible(bool flag) { VF::SetRenderVisible(_modelHandle, flag); }
  void PlayAnim(const std::string& animName);
  void PlayAnim(const std::string& animName, float& time);

  void AddClickInfo(int32_t clickType, int64_t dataId, int64_t id2);
  void ReAddClickInfo();
  void RemoveClickInfo();
  void AddBoxCollider(int32_t width, int32_t height);

  // A head widget of the object, on UI3DRoot. None where the hot-update half draws that type.
  std::shared_ptr<GameSceneUIBase> Show3DUI(EHeadUIType type);
  void ShowOrHide3DUI(EHeadUIType type, bool isShow);
  void Hide3DUI(std::initializer_list<EHeadUIType> types);

  // Footprint and selection share one ring.
  virtual host::Vec3 ColliderRingOffset() const;
  virtual void ShowColliderRing(float width, float height);
  virtual void ShowSelectRing(eColliderRingColor state, float width, float height);
  virtual void HideRing();
  bool ColliderRingVisiable() const { return _collideRing && _collideRing->ActiveSelf(); }
  void SetColliderState(bool collide);
  void ShowMatColorTweening(host::GameObject* go = nullptr);
  void HideMatColorTweening();

  // While the player aims a march at the object, and when he lets go of it.
  void PlayMarchTargetBeginEffect(const host::Color& startColor, bool isSkinningMesh = false, float volume = 1);
  void HideMarchTargetBeginEffect();
  void PlayMarchTargetEndEffect(const host::Color& startColor, bool isDragEndTarget, bool isSkinningMesh = false, float volume = 1);
  void HideMarchTargetEndEffect();
  void DestroyAllMarchTargetEffect();

  struct LineLook {
    const char* resName;
    int32_t baseVersion;
  };
  static LineLook LineOf(eRelationType relation);
  static bool IsBountyCity(const MapSingle* mapSingle);
  static bool IsBossInvade(const MapSingle* mapSingle);
  static bool ShowLineBossInvade(const MapSingle* mapSingle);
  virtual void RefreshLine(MapSingle* mapSingle);
  virtual void LoadLineEnd(int32_t handle);
  void UpdateLineCenterPoint();
  void UpdateLineCenterPoint(const host::Vec3& pos) { VF::SetLineCenterPositions(_lineHandle, pos); }
  void ReleaseLine();  // hides it
  void DestroyLine();

 protected:
  // What OnInit asks of a kind: whether taps find it by a box of the model's size, and whether it bears the player's bounty.
  virtual bool HasBoxCollider() const { return false; }
  virtual bool BountyIsMine() const { return false; }
  // For OnModelLoaded: none, with a line in the log, where the load has failed. The content may be out of view by then.
  host::GameObject* LoadedModel(int32_t handle) const;
  // Along `path`; without one, along the route.
  void DrawLine(const MapSingle& march, LineLook look, const std::vector<host::Vec3>* path);

  CommonContent* const _owner;
  ObjectDataBase* _baseData = nullptr;
  Ref<host::GameObject> _mainGo;
  int32_t _modelHandle = 0;
  Velkin::BigSceneFx::View::GameObjectPool::EType _goRootType{};
  int32_t _clickType = 0, _goLayer = 13;
  CommonlyGameObjType _mainModelGameObjectType = CommonlyGameObjType::NormalGameObject;
  bool isDestory = false;  // it was released; no load ends after that
  Ref<host::GameObject> _collideRing;
  bool _isCollide = false;
  Ref<CSMatColorIndensity> matColor;
  int32_t _lineHandle = 0, _lineBeginHandle = 0, _lineEndHandle = 0;
  int32_t _formerLineHandle = 0;  // in the colour before, until that of now has loaded

 private:
  void PlayTargetRing(std::unique_ptr<TargetRing>& ring, const char* resName, const host::Color& color, bool tintModel,
                      float volume, bool passing);

  std::unique_ptr<TargetRing> _EffectTargetBegin, _EffectTargetLoop, _EffectTargetEnd, _EffectTargetYes;
  void DrawDebugArea();
  void ClearDebugArea();
  int64_t boundId_ = 0;  // the object may be cleared before the release has ended
};

}  // namespace SlgGame
