/*
 * Gives a map object its presence in the scene: a root from the pool, on which the model, the head
 * widgets, the collider ring and the march target rings hang. OnInit binds the data and takes the
 * root, ShowModel creates and loads the model below it, and OnRelease undoes all this, with the
 * root last. Outside that span _baseData and _mainGo are null, which is why so many methods check
 * them. Roots of released armies are noted in a list that all proxies share.
 */
#include "worldmap/objects/display/proxies/CommonContentResProxy.h"

#include "army/commands/CommandSteps.h"
#include "engine/core/D.h"
#include "facade/Audio.h"
#include "host/base/Clock.h"
#include "render/effects/CSMatColorIndensity.h"
#include "worldmap/objects/components/MapObjModelInfoComponent.h"
#include "worldmap/objects/constants/MapConst.h"
#include "worldmap/objects/constants/ResDef.h"
#include "worldmap/objects/display/CommonObjectContent.h"
#include "worldmap/objects/display/proxies/TargetRing.h"
#include "worldmap/objects/model/IFakeObj.h"
#include "worldmap/objects/model/ObjectDataBase.h"
#include "worldmap/scene/BigSceneUtils.h"
#include "worldmap/view/visuals/SimpleGameObjParam.h"

namespace SlgGame {

using Velkin::BigSceneFx::BigSceneUtils;
using Velkin::BigSceneFx::View::SimpleGameObjParam;
using RootPool = Velkin::BigSceneFx::View::GameObjectPool;

namespace {

// A root waits in the pool until its army is gone. Of a march that was only seen from afar there is none, and no word comes.
struct WaitingRoot {
  int64_t id;
  double since;
};
// Oldest first, as entries are appended with the current time. The sweep relies on this order to
// stop at the first young one.
std::vector<WaitingRoot> waitingRoots;

void FreeRootsWithoutArmy() {
  // At 100 seconds, a root waiting since 93 is due, while one since 96 stays for a later sweep.
  constexpr float kCommandsAreDone = 5;  // seconds
  const auto young =
      std::ranges::find_if(waitingRoots, [](auto& root) { return host::Clock::RealTime() - root.since < kCommandsAreDone; });
  // The root of an army that is still registered is left alone, yet its entry goes from the list
  // as well.
  for (auto root = waitingRoots.begin(); root != young; ++root)
    if (!ECS::Zarn::Registered(root->id)) RootPool::DestroyEntity(root->id);
  waitingRoots.erase(waitingRoots.begin(), young);
}

}  // namespace

bool CommonContentResProxy::RepairPathPosFlag = false;

CommonContentResProxy::CommonContentResProxy(CommonContent* content)
    : UIProxy(std::make_shared<MapMainUIProxyShared>()), _owner(content) {}
CommonContentResProxy::~CommonContentResProxy() = default;

void CommonContentResProxy::PreOnInit() {
  _baseData = _owner->Data();
  _clickType = _owner->Kind.clickType;
  _goLayer = _owner->Kind.layer;
  _mainModelGameObjectType = _owner->Kind.modelType;
}

void CommonContentResProxy::OnInit() {
  PreOnInit();
  if (!_baseData) return VlkGame::D::Error("[{0}.OnInit] baseData is null", host::FullName(typeid(*this)));
  isDestory = false;
  const bool boxed = HasBoxCollider();
  // A root from an earlier OnInit is used again; only its layer, click info and collider are set
  // anew.
  if (!_mainGo) {
    using enum RootPool::EType;
    // Without a click type the root is an empty one, even if the object has a box. The type is
    // kept because the pool needs it again on release.
    _goRootType = _clickType <= 0 ? Empty : boxed ? WithClickInfoAndBoxCollider : WithClickInfo;
    // No timer sweeps the waiting roots; it happens only here, when a new root is taken.
    FreeRootsWithoutArmy();
    _mainGo = RootPool::Get(_baseData->Position(), _goRootType);
  }
  _mainGo->Layer(_goLayer);
  DrawDebugArea();
  ReAddClickInfo();
  if (boxed && _clickType > 0) AddBoxCollider(_baseData->ModelWidth(), _baseData->ModelHeight());
  UI3DRoot = _mainGo;
}

void CommonContentResProxy::OnRelease() {
  // If the data's id is already 0, the one noted by ReAddClickInfo stands in for it.
  if (_baseData && _baseData->id != 0) boundId_ = _baseData->id;
  ClearDebugArea();
  UIProxy->Free();
  isDestory = true;
  DestroyAllMarchTargetEffect();
  ReleaseLine();
  DestroyLine();
  HideRing();
  _isCollide = false;
  // What hangs on the root goes before the root does, or the pool would get it back with a model
  // attached.
  DestroyModel();
  // 0 for data outside the ECS, whose root then needs no waiting.
  const int64_t armyId = _baseData && _baseData->IsECS() ? boundId_ : 0;
  if (_mainGo) RootPool::Release(_mainGo, _goRootType, armyId);
  // Noted so that a later sweep can free the root if its army never registers.
  if (_mainGo && armyId) waitingRoots.push_back({armyId, host::Clock::RealTime()});
  UI3DRoot = _mainGo = nullptr;
  _baseData = nullptr;
}

// Loads only for a new handle or a changed version of the data; otherwise a hidden model just
// becomes visible again. Without a resource name nothing happens, and a model already there stays
// as it is.
void CommonContentResProxy::ShowModel() {
  auto* info = _baseData ? _baseData->GetComponent<MapObjModelInfoComponent>() : nullptr;
  if (!info || info->ResName.empty()) return;
  bool load = VF::IsInvalid(_modelHandle);
  if (load)
    _modelHandle =
        VF::CreateCommonlyGameObject(_mainModelGameObjectType, VF::GetKeyForMapObj(int(_baseData->ObjType()), _baseData->id, 0));
  // The handle carries the version it was last set up with, so unchanged data costs no second
  // load.
  if (VF::GetVersion(_modelHandle) != _baseData->version) {
    SimpleGameObjParam* param = SimpleGameObjParam::Get();
    param->ResName(info->ResName);
    param->Layer(info->Layer);
    param->LoadPriority(info->LoadPriority);
    param->Rotation(info->Rotation);
    param->Scale(info->Scale);
    VF::SetParam(_modelHandle, *param);
    VF::SetVersion(_modelHandle, _baseData->version);
    // The parameter object is borrowed for this block and goes back once it has been handed over.
    param->Release();
    load = true;
  }
  if (load) {
    VF::AttachTo(_modelHandle, _mainGo);
    VF::SetVisible(_modelHandle, true);
  }
  // Before the load, whose callback may come at once and hide it.
  VF::SetRenderVisible(_modelHandle, true);
  if (load) VF::Load(_modelHandle, {this, &CommonContentResProxy::OnModelLoaded});
}

// The handle stays, so ShowModel can bring the model back without loading it.
void CommonContentResProxy::HideModel() { VF::SetRenderVisible(_modelHandle, false); }

void CommonContentResProxy::DestroyModel() {
  HideMatColorTweening();  // or the next who takes the model would pulse
  VF::Detach(_modelHandle);
  VF::DestroyGameObject(_modelHandle, true, false);
}

void CommonContentResProxy::OnLodChanged(int32_t lod) {
  if (_baseData) UIProxy->OnLodChanged(lod);
}

void CommonContentResProxy::ShowOrHideLod3Icon() {
  // Nearer than level 3 this neither shows nor hides the model.
  if (_owner->MapLod() < 3) return;
  if (_owner->GetSharedData().DisableLOD3UI) HideModel();
  else ShowModel();
}

// Null for an outdated handle as well as for a failed load; the log tells which. A caller in a
// load callback must stop on null.
host::GameObject* CommonContentResProxy::LoadedModel(int32_t handle) const {
  const std::string name = host::ShortName(typeid(*this));
  host::GameObject* model = handle == _modelHandle ? VF::TryGetGameObject(handle) : nullptr;
  if (handle != _modelHandle)
    VlkGame::D::Error("{0}::OnModelLoaded GameObject modelHandle:{1} != _modelHandle:{2}", name, handle, _modelHandle);
  else if (!model)
    VlkGame::D::Error("{0}::OnModelLoaded GameObject 加载失败 ViewState:{1} ResName:{2}", name, NameOf(_owner->ViewState()),
                      VF::GetResName(handle));
  return model;
}

void CommonContentResProxy::PlayAnim(const std::string& animName) {
  if (!animName.empty()) VF::PlayAnimation(_modelHandle, animName);
}

void CommonContentResProxy::PlayAnim(const std::string& animName, float& time) {
  // Without a name no animation runs, and the caller gets 0 instead of an old value.
  time = 0;
  if (!animName.empty()) VF::PlayAnimation(_modelHandle, animName, time);
}

void CommonContentResProxy::AddClickInfo(int32_t clickType, int64_t dataId, int64_t id2) {
  if (_mainGo) BigSceneUtils::AddClickInfo(_mainGo, clickType, dataId, id2);
}

void CommonContentResProxy::ReAddClickInfo() {
  if (!_baseData) return;
  // Noted even for an object that cannot be clicked, since OnRelease may need it for the root.
  boundId_ = _baseData->id;
  if (_clickType <= 0) return;
  // A fake object is clicked under its FakeId instead of the id of its data.
  auto* fake = dynamic_cast<IFakeObj*>(_baseData);
  AddClickInfo(_clickType, fake ? fake->FakeId() : _baseData->id, BountyIsMine());
}

void CommonContentResProxy::RemoveClickInfo() {
  if (_mainGo) BigSceneUtils::ClearClickInfo(_mainGo, false);
}

void CommonContentResProxy::AddBoxCollider(int32_t width, int32_t height) {
  if (_mainGo) BigSceneUtils::AddBoxColliderInfo(_mainGo, width, height);
}

std::shared_ptr<GameSceneUIBase> CommonContentResProxy::Show3DUI(EHeadUIType type) {
  return UIProxy->ShowOrRefreshHeadUI(type, UI3DRoot, _baseData, true);
}

void CommonContentResProxy::ShowOrHide3DUI(EHeadUIType type, bool isShow) {
  if (isShow) Show3DUI(type);
  else UIProxy->HideHeadUI(type);
}

void CommonContentResProxy::Hide3DUI(std::initializer_list<EHeadUIType> types) {
  for (EHeadUIType type : types) UIProxy->HideHeadUI(type);
}

host::Vec3 CommonContentResProxy::ColliderRingOffset() const { return MapConst::ColliderRing_LocalPos; }

// Leaves a ring that is already there alone, with its size. The colour follows the last
// SetColliderState, which may have come before any ring. The call names the class, so it runs this
// version even where a subclass has its own.
void CommonContentResProxy::ShowColliderRing(float width, float height) {
  if (!_collideRing && _owner->IsShowing())
    CommonContentResProxy::ShowSelectRing(_isCollide ? eColliderRingColor::Red : eColliderRingColor::White, width, height);
}

void CommonContentResProxy::ShowSelectRing(eColliderRingColor state, float width, float height) {
  if (!_mainGo) return;
  // Borrowed once and kept until HideRing; later calls only place, scale and colour it anew.
  if (!_collideRing) _collideRing = ResUtilsMain::Inst().GetBuildingColliderRing();
  if (!_collideRing) return;
  _collideRing->transform()->Parent(_mainGo->transform(), false);
  _collideRing->transform()->LocalPose(ColliderRingOffset(), {1, 0, 0, 0}, {width, 1, height});
  ResUtilsMain::Inst().SeBuildingColliderRingColor(_collideRing, state);
  _collideRing->SetActive(true);
}

void CommonContentResProxy::HideRing() {
  // The pointer is cleared while the ring is handed back, so a second call returns nothing twice.
  if (host::GameObject* ring = std::exchange(_collideRing, nullptr)) ResUtilsMain::Inst().ReleaseBuildingColliderRing(ring);
}

void CommonContentResProxy::SetColliderState(bool collide) {
  // Recolours only on a change. Without a ring the state is still kept for ShowColliderRing.
  if (std::exchange(_isCollide, collide) != collide && _collideRing)
    ResUtilsMain::Inst().SeBuildingColliderRingColor(_collideRing, collide ? eColliderRingColor::Red : eColliderRingColor::White);
}

void CommonContentResProxy::ShowMatColorTweening(host::GameObject* go) {
  // Without an object of its own, the wave runs on the root.
  if (!go && !(go = _mainGo)) return;
  // Only one wave is remembered, so the earlier one has to stop before its pointer is overwritten.
  HideMatColorTweening();
  matColor = go->GetOrAddComponent<CSMatColorIndensity>();
  matColor->StartColorWave(0.8f, 1.8f, 2);
}

void CommonContentResProxy::HideMatColorTweening() {
  if (CSMatColorIndensity* wave = std::exchange(matColor, nullptr)) wave->StopColorWave();
}

// The ring is made on first use and played again until its owner resets it. It reads the root
// unchecked, so callers test _mainGo first.
void CommonContentResProxy::PlayTargetRing(std::unique_ptr<TargetRing>& ring, const char* resName, const host::Color& color,
                                           bool tintModel, float volume, bool passing) {
  if (!ring) ring = std::make_unique<TargetRing>(resName);
  ring->Play(_mainGo->transform(), ColliderRingOffset(), volume, color, tintModel, passing);
}

// Two rings start together: the first is passing, the loop stays until HideMarchTargetBeginEffect.
// Only the loop may tint the model.
void CommonContentResProxy::PlayMarchTargetBeginEffect(const host::Color& startColor, bool isSkinningMesh, float volume) {
  if (!_mainGo) return;
  if (Facade::Audio::AddSound) Facade::Audio::AddSound(ResDef::AUDIO_MARCHTARGET, false);
  PlayTargetRing(_EffectTargetBegin, TargetRing::kBegin, startColor, false, volume, true);
  PlayTargetRing(_EffectTargetLoop, TargetRing::kLoop, startColor, isSkinningMesh, volume, false);
}

// The end ring plays each time, the second one only where a drag ended on this target; that second
// one alone may tint the model.
void CommonContentResProxy::PlayMarchTargetEndEffect(const host::Color& startColor, bool isDragEndTarget, bool isSkinningMesh,
                                                     float volume) {
  if (!_mainGo) return;
  PlayTargetRing(_EffectTargetEnd, TargetRing::kEnd, startColor, false, volume, true);
  if (isDragEndTarget) PlayTargetRing(_EffectTargetYes, TargetRing::kYes, startColor, isSkinningMesh, volume, true);
}

// Destroys the rings, so the next play builds new ones.
void CommonContentResProxy::HideMarchTargetBeginEffect() {
  _EffectTargetBegin.reset();
  _EffectTargetLoop.reset();
}
void CommonContentResProxy::HideMarchTargetEndEffect() {
  _EffectTargetEnd.reset();
  _EffectTargetYes.reset();
}
void CommonContentResProxy::DestroyAllMarchTargetEffect() {
  HideMarchTargetBeginEffect();
  HideMarchTargetEndEffect();
}

}  // namespace SlgGame
