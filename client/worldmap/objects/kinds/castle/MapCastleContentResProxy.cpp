/*
 * Builds and shows the castle's model with its gun, effects and foldable home, and sinks it for
 * battles on its ground. ShowOrRefreshMainModel borrows the root from CollapsibleMod and sets up
 * the models, whose load callbacks lead to OnPartLoaded, where the gun is mounted and the battle
 * check runs. Models are not built while the view is too far away, so ShowMainModel refreshes on
 * return. IsInHomeState keeps the castle from moving, sinking or being drawn while its home is
 * open. Colour changes go through transparency_, and it must be reverted before a model returns to
 * its pool.
 */
#include "worldmap/objects/kinds/castle/MapCastleContentResProxy.h"

#include "army/StrategyCenter.h"
#include "config/CommonParam.h"
#include "config/tables/TableGiants_Main.h"
#include "config/tables/TableModel_Base.h"
#include "config/tables/TableUnit_General.h"
#include "engine/core/D.h"
#include "facade/MapObjects.h"
#include "host/base/Text.h"
#include "resources/handles/GameObjectRes.h"
#include "resources/handles/ModelSettings.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/MapUtils.h"
#include "worldmap/objects/components/MapObjModelInfoComponent.h"
#include "worldmap/objects/constants/MapConst.h"
#include "worldmap/objects/display/parts/IsLowQuality.h"
#include "worldmap/objects/home/CollapsibleMod.h"
#include "worldmap/objects/home/CollapsibleRoot.h"
#include "worldmap/objects/home/CollapsibleStateMachine.h"
#include "worldmap/objects/hooks/HotfixMods.h"
#include "worldmap/objects/kinds/castle/MapCastleContent.h"

namespace SlgGame {

using namespace Collapsiable;
using namespace TableMain;
using host::Vec3;
using VlkGame::D;

namespace {
constexpr uint32_t kMainNode = CollapseModelTag::OuterMainBuilding;
constexpr host::Quat kUnturned{1, 0, 0, 0};

bool TooFarForModels() { return MapModMain::Inst().ViewLod > 2; }

void SetUp(CollapsibleModel& model, std::string_view resName, const host::Quat& rotation, const Vec3& scale, int32_t version,
           const CommonContent& content) {
  model.ModelParam.Clear();
  model.ModelParam.ResName(resName);
  model.ModelParam.LocalPosition(Vec3(0));
  model.ModelParam.LocalRotation(rotation);
  model.ModelParam.Scale(scale);
  model.ModelParam.Layer(13);
  model.ModelParam.LoadPriority(content.Priority);
  model.Version = version;
  model.UseAutoGenKey = content.Data()->IsMy();
}

// Follows the row's unit to its battle model and from there to the resource name. A missing row on
// the way gives an empty name, which SetUpGun reports.
std::string_view GunModelOf(const TableGiants_Main& row) {
  const TableUnit_General* unit = TableUnit_General::Get(row.unit);
  const TableModel_Base* model = unit ? TableModel_Base::Get(unit->BattleModel) : nullptr;
  return model ? model->UnitModel : TableText();
}
}  // namespace

MapCastle* MapCastleContentFightLogic::OBJ() const { return _content->OBJ; }
void MapCastleContentFightLogic::OnCreate() { StrategyCenter::BuildCreate(OBJ()); }
void MapCastleContentFightLogic::OnUpdate() { StrategyCenter::BuildUpdate(OBJ()); }
void MapCastleContentFightLogic::OnRelease() { StrategyCenter::BuildDestroy(OBJ()); }

MapCastleContentResProxy::MapCastleContentResProxy(MapCastleContent* content) : BattleResProxy(content), fightLogic(content) {}
MapCastleContentResProxy::~MapCastleContentResProxy() = default;

void MapCastleContentResProxy::PreOnInit() {
  BattleResProxy::PreOnInit();
  if (_baseData->IsMy()) _clickType = MapConst::ClickType_MyCastle;
}

void MapCastleContentResProxy::OnRelease() {
  // Comes before the root's release, while the castle's model is still there to take its own
  // materials back.
  transparency_.Release();
  DropGunEffects();
  // It would go to the cache on the castle's model.
  if (auto gun = std::exchange(gun_, {}).lock()) gun->Detach();
  uiLodComponent = nullptr;
  UIProxy->Free();
  HideStateEffect();
  // The member is cleared before Release runs, so a callback during the release finds no main
  // model.
  if (CollapsibleRoot* root = std::exchange(_collapsibleRoot, nullptr)) root->Release();
  IsInHomeState = false;
  BattleResProxy::OnRelease();
}

CollapsibleModel* MapCastleContentResProxy::MainModel() const {
  return _collapsibleRoot ? _collapsibleRoot->GetModel(_collapsibleRoot->ObjId) : nullptr;
}

// Keeps the root once all three checks have passed. After a failure _collapsibleRoot stays null,
// so the next refresh tries again.
bool MapCastleContentResProxy::TakeRoot() {
  CollapsibleRoot* root = CollapsibleMod::Inst().GetCollapsibleRoot(Obj()->id);
  const char* problem = !root                ? "GetCollapsibleRoot return null!"
                        : !root->Transform() ? "root'transform is null!!!"
                        : !_mainGo           ? "_mainGo is null!!!"
                                             : nullptr;
  if (problem) return D::Error("[MapCastleContentResProxy.ShowOrRefreshMainModel] {0} castleObjId={1}", problem, Obj()->id), false;
  _collapsibleRoot = root;
  root->BindParent(_mainGo);
  return true;
}

void MapCastleContentResProxy::ShowOrRefreshMainModel(bool visible) {
  if (TooFarForModels() || !Obj()) return;
  const bool isNew = !_collapsibleRoot;
  if (isNew && !TakeRoot()) return;
  CollapsibleNode* node = _collapsibleRoot->GetOrCreateNode(kMainNode, "OuterMainBuilding", true);
  CollapsibleModel* model = _collapsibleRoot->GetOrCreateModel(Obj()->id, kMainNode);
  const MapObjModelInfoComponent& info = *Obj()->ModelInfo();
  if (!model || !info.ModelCfg) return;
  visible |= model->IsRenderVisible();  // a home that is half open still shows the castle

  // Sets up anew for a fresh root, another model or another gun level. If just the gun level
  // differs, the castle keeps its model and with it a transparency that is under way.
  if (isNew || model->Version != info.ModelId() || builtGunLevel_ != Obj()->GunLevel()) {
    // The old model goes back to its pool as it came.
    if (model->Version != info.ModelId()) {
      transparency_.Revert();
      HideMatColorTweening();
    }
    if (auto gun = gun_.lock()) gun->Detach();
    SetUp(*model, info.ResName, info.Rotation, info.Scale, info.ModelId(), *_owner);
    // Set before LoadModel below, so that the end of the load can't be missed.
    model->OnLoadCallabck = {this, &MapCastleContentResProxy::OnPartLoaded};
    SetUpGun();
  }
  node->SetVisible(visible);
  node->LoadModel(nullptr);
  if (!visible) node->SetRenderVisible(false);  // as the open home hides it, whoever shows the node meanwhile
}

void MapCastleContentResProxy::SetUpGun() {
  // Noted even if no gun comes of it. A level without a row is then not looked up again on each
  // refresh.
  builtGunLevel_ = Obj()->GunLevel();
  gunRow_ = builtGunLevel_ > 0 ? TableGiants_Main::Query().Key_level(builtGunLevel_).ReadOne(false) : nullptr;
  std::string_view resName = gunRow_ ? GunModelOf(*gunRow_) : "";
  if (gunRow_ && resName.empty()) D::Error("[ShowOrRefreshMainModel] 大地图主堡巨炮模型配置为空！");
  DropGunEffects();

  CollapsibleModel* gun =
      !resName.empty() && Facade::Gun::InitCollapsibleGunModel ? Facade::Gun::InitCollapsibleGunModel(_collapsibleRoot) : nullptr;
  // The hook may return the same model as before, which is then set up again in place. A different
  // one, or none, means that the old gun has to leave its node.
  if (auto old = std::exchange(gun_, {}).lock(); old && old.get() != gun && old->Node) old->Node->RemoveModel(old.get());
  if (!gun) return;
  // Held weakly, so a gun that goes with its node leaves nothing dangling here; each use locks it
  // first.
  gun_ = gun->weak_from_this();
  SetUp(*gun, resName, kUnturned, Vec3(1), builtGunLevel_, *_owner);
  // The gun belongs on the mount inside the castle's model, where OnPartLoaded puts it, and not on
  // the node.
  gun->AttachToNode = false;
  gun->OnLoadCallabck = {this, &MapCastleContentResProxy::OnPartLoaded};
  gun->OnUnloadCallback = {this, &MapCastleContentResProxy::DropGunEffects};
}

// Runs when either the castle or the gun has loaded, in whatever order. The first call returns
// early for want of the other part, and the second mounts the gun.
void MapCastleContentResProxy::OnPartLoaded() {
  OnModelLoaded(0);
  auto gun = gun_.lock();
  host::GameObject* castle = MainModel() ? MainModel()->TryGetGameObject() : nullptr;
  if (!gun || !castle || !gun->TryGetGameObject()) return;
  host::Transform* mount = castle->transform()->Find(CommonParam<std::string>::GetValue("CastleGunNodePath"));
  // Happens even if no mount is found, so the gun doesn't stay on a model it was mounted on
  // before.
  gun->Detach();
  if (mount) gun->AttachTo(mount->gameObject());

  if (gunRow_->BigSceneEffectRes.empty() || IsLowQuality()) return;
  auto effects = host::Split(gunRow_->BigSceneEffectRes, "#"), nodes = host::Split(gunRow_->BigSceneEffectNode, "#");
  // Effects and nodes are paired by position up to the shorter list: "a#b" with one node gives the
  // first effect alone. Slots are reused by index, so a second call reloads them instead of adding
  // more.
  for (size_t i = 0; i < std::min(effects.size(), nodes.size()); ++i) {
    if (_gunModelEffects.size() <= i) _gunModelEffects.push_back(std::make_unique<GameObjectRes>());
    host::Transform* parent = gun->TryGetGameObject()->transform()->Find(nodes[i]);
    if (!parent) continue;
    GameObjectRes& effect = *_gunModelEffects[i];
    effect.Name(std::string(effects[i]));
    effect.parent(parent);
    effect.localPosition(Vec3(0));
    effect.localScale(Vec3(1));
    effect.localRotation(kUnturned);
    effect.setLayerRecursion = true;
    effect.layer(13);
    effect.DragableState(true);
    // A gun that finishes loading while the home is open must not glow there.
    effect.Active(!IsInHomeState);
    effect.Load();
  }
}

void MapCastleContentResProxy::DropGunEffects() { _gunModelEffects.clear(); }

// They glow on, though the castle isn't drawn.
void MapCastleContentResProxy::ShowGunEffects(bool show) {
  for (const auto& effect : _gunModelEffects) effect->Active(show);
}

void MapCastleContentResProxy::OnModelLoaded(int32_t) {
  if (!Obj()) return;
  // The camera may have left during the load. The battle check still runs, so the castle has made
  // room by the time it is seen again.
  if (TooFarForModels()) HideMainModel();
  MakeRoomForBattle();
}

void MapCastleContentResProxy::ShowMainModel() {
  ShowOrRefreshMainModel(!IsInHomeState);  // it may have changed while it was too far away to be built
  for (EffectSlot& effect : effects_) effect.Resume();
}

void MapCastleContentResProxy::HideMainModel() {
  if (_collapsibleRoot) _collapsibleRoot->SetNodeVisible(kMainNode, false);
  for (EffectSlot& effect : effects_) effect.Pause();
}

// An open home folds first.
void MapCastleContentResProxy::SyncPositoin(const Vec3& position) {
  // The skipped move has to be repeated once the home has folded.
  if (!_mainGo || IsInHomeState) return;
  _mainGo->transform()->Position(position);
  transparency_.MoveTo(position);
}

void MapCastleContentResProxy::ChangeMainModelColor(const host::Color& color, float saturation) {
  // The colour is changed inside Repaint, so that a castle made transparent for a battle stays so.
  if (CollapsibleModel* model = MainModel()) transparency_.Repaint([&] { model->ChangeColor(color, saturation); });
}

void MapCastleContentResProxy::ChangeAllModelColor(const host::Color& color, float saturation) {
  if (_collapsibleRoot) transparency_.Repaint([&] { _collapsibleRoot->ChangeColor(color, saturation); });
}

void MapCastleContentResProxy::SetCollapsibleState(eCollapsibleState state, const std::any& param) {
  if (_collapsibleRoot && _collapsibleRoot->StateMachine) _collapsibleRoot->StateMachine->ChangeState(state, param);
}

CollapsibleModel* MapCastleContentResProxy::FindModel(const host::GameObject* go) const {
  return _collapsibleRoot ? _collapsibleRoot->FindModel(go, true) : nullptr;
}

void MapCastleContentResProxy::PreloadCastleForExpand(LoadProgressGroup* progressGroup) {
  // Comes first because it fetches the root that all the rest needs. Too far from the castle it
  // fetches none, and the preload ends with an error.
  ShowOrRefreshMainModel(true);
  if (!_collapsibleRoot) return D::Error("[MapCastleContentResProxy.PreloadCastleForExpand]_collapsibleRoot is null!!");
  CastleHomeSwitchMod::Inst().Setup_MyHomeData(_collapsibleRoot);
  _collapsibleRoot->LoadAllChildModel(progressGroup);
  ChangeAllModelColor(Obj()->GetColor(), CollapsibleModel::DefaultSaturation);
  // Hides the houses just requested until the home opens; the castle itself stays visible.
  _collapsibleRoot->SetNodeVisibleExclude(kMainNode, false);
  CastleHomeSwitchMod::Inst().LoadMyHomeFog(_collapsibleRoot);
}

bool MapCastleContentResProxy::IsPreloadCastleForExpandDone() const {
  return _collapsibleRoot && _collapsibleRoot->IsAllChildModelLoaded();
}

std::string MapCastleContentResProxy::GetCastleModelLoadInfoForDebug() const {
  return _collapsibleRoot ? _collapsibleRoot->GetChildModelLoadInfoForDebug() : "collapsibleRoot is null";
}

void MapCastleContentResProxy::MakeRoomForBattle() {
  // All three must hold: a battle, on the castle's own ground, and a folded home. If one fails,
  // the castle rises again or its pending sinking is cancelled.
  const bool sinks = Obj()->InBattle() && Obj()->IsExpandBattle() && !IsInHomeState;
  sinks ? StartChangeModelToTransparent() : RevertModelToTransparent();
}

void MapCastleContentResProxy::StartChangeModelToTransparent() {
  _owner->Steps.After(0.5f, {this, &MapCastleContentResProxy::ChangeModelToTransparent});
}

void MapCastleContentResProxy::ChangeModelToTransparent() {
  // Checked again because half a second has passed since the step was planned, and the battle may
  // be over or the model gone. A castle that is already transparent is left as it is.
  if (!Obj() || !Obj()->InBattle() || transparency_.IsOn() || !MainModel()) return;
  if (MainModel()->IsSwitching()) return StartChangeModelToTransparent();  // once its next look is there
  host::GameObject* model = MainModel()->TryGetGameObject();
  if (!model) return D::Error("对象还未加载完！！");
  auto* setting = model->GetComponent<MapModelSetting>();
  if (!setting) return D::Error("模型 上会发生战斗 但是未添加配置 MapModelSetting！！！ 无法正常隐藏");
  transparency_.Begin(*_mainGo, *setting);
}

void MapCastleContentResProxy::RevertModelToTransparent() {
  // The battle may have left its ground within the half second.
  _owner->Steps.Cancel({this, &MapCastleContentResProxy::ChangeModelToTransparent});
  transparency_.Revert();
}

// Takes the former place in the record's units and converts it, so that the change is undone there
// and not at the castle's new position.
void MapCastleContentResProxy::RefreshTweenPosition(int32_t lastPosX, int32_t lastPosY) {
  transparency_.RevertAt(MapUtils::MsgMapPosToClientPosV3(lastPosX, lastPosY));
}

}  // namespace SlgGame
