/*
 * Takes a head widget through its life: load, set up, show, refresh, hide and give back. LoadRes
 * asks for the instance, and OnResLoaded hangs it below Parent, initialises it and shows it with
 * the Parameter kept so far. State guards the order: OnShow wants Inited or Hide, OnHide and
 * OnRefresh want Showing, and a call out of turn is logged and changes nothing here.
 */
#include "worldmap/objects/heads/GameSceneUIBase.h"

#include "engine/core/D.h"
#include "engine/core/TimerMod.h"
#include "facade/Assets.h"
#include "host/base/Clock.h"
#include "host/canvas/Canvas.h"
#include "ui/framework/UILogicBase.h"
#include "util/CommonUtil.h"
#include "worldmap/objects/heads/GameSceneUIMod.h"
#include "worldmap/objects/heads/GameSceneUIUtils.h"

using Utils::EnumName;
using VlkGame::D;
using VlkGame::TimerMod;

namespace SlgGame {

host::Vec3 GameSceneUIBase::HidePosition{0, 0, -10000};

host::Canvas* GameSceneUIBase::DynamicRootCanvas() const { return Parent ? Parent->GetComponent<host::Canvas>() : nullptr; }

void GameSceneUIBase::LoadRes() {
  // Calling again is harmless while a load runs or the instance is there.
  if (IsLoading || gameObject || !Facade::Assets::GetInstanceAsset) return;
  IsLoading = true;
  placesItself_ |= isSkipUpdatePos;
  // The load holds the widget, so that there is somebody to give the instance back.
  auto self = std::static_pointer_cast<GameSceneUIBase>(shared_from_this());
  Facade::Assets::GetInstanceAsset(
      ResName, [self](const std::string& name, host::Object* asset) { self->OnResLoaded(name, asset); },
      Facade::Assets::Priority(LoadPriority()));
}

void GameSceneUIBase::OnResLoaded(const std::string& name, host::Object* asset) {
  IsLoading = false;
  if (State == E3DUIState::Showing || State == E3DUIState::Hide)
    return D::Error("[GameSceneUIBase.OnResLoaded] Res:{0} 状态非法: {1}", ResName, EnumName(State));
  auto* instance = dynamic_cast<GameObject*>(asset);
  if (!instance) return;
  // The widget was disposed of during the load, so the instance goes straight back and is never
  // set up.
  if (State == E3DUIState::Disposed) return Facade::Assets::ReleaseInstanceAsset(name, instance);

  instance->transform()->Parent(Parent, false);
  if (Layer != 0) CommonUtil::SetLayer(instance, Layer, true);
  // Keeps apart what the widget itself wants and what was set from outside while the load ran. If
  // the flag was turned on only during the load and Init leaves it off, placesItself_ ends false
  // and isSkipUpdatePos true.
  const bool placedByHand = std::exchange(isSkipUpdatePos, placesItself_);
  Init(instance);
  placesItself_ = isSkipUpdatePos;
  isSkipUpdatePos |= placedByHand;
  if (LogicHandler) LogicHandler->AddComponent(shared_from_this());
  // A widget freed during the load keeps its instance for the next use but isn't shown.
  if (IsFree) HideMethod();
  else ShowAndRefresh(kAllDirty);
}

void GameSceneUIBase::ShowAndRefresh(uint64_t dataDirty) {
  LastOnRefreshFrame = -1;  // a refresh for its last owner doesn't count
  OnShow(Parameter);
  // OnShow may have refreshed in this very frame already, or have left the widget not showing. In
  // both cases there is no refresh here.
  if (State == E3DUIState::Showing && LastOnRefreshFrame != host::Clock::FrameCount()) OnRefresh(dataDirty);
}

// A missing node is logged and replaced by an empty child of that name, so the caller gets an
// object to bind in either case.
host::GameObject* GameSceneUIBase::NodeOrEmpty(std::string_view id) {
  if (GameObject* node = Find(id, gameObject, nullptr)) return node;
  D::Error("[GameSceneUIBase.Bind] {0} has no node {1}", ResName, id);
  return GameObject::CreateWith<host::RectTransform>(id, gameObject->transform());
}

void GameSceneUIBase::OnInit() {
  if (const auto* setting = GameSceneUIUtils::GetUIHeadSetting(ResName)) {
    Lod_Height_Offsets = setting->Lod_Height_Offsets;
    Lod_Sizes = setting->Lod_Sizes;
    Offsets = setting->Offsets;
  }
  State = E3DUIState::Inited;
}

void GameSceneUIBase::OnShow(const std::any&) {
  if (State != E3DUIState::Inited && State != E3DUIState::Hide)
    return D::Error("[GameSceneUIBase.OnShow] Res={0}, 状态非法 : {1}", ResName, EnumName(State));
  State = E3DUIState::Showing;
  IsOnShow = parked_ = true;
  ShowMethod();
  GameSceneUIUtils::PlayTween_OnShow(ResName, *this);
  GameSceneUIMod::OnOpenUI(ResName);
}

void GameSceneUIBase::OnHide() {
  if (State != E3DUIState::Showing) return D::Error("[GameSceneUIBase.OnHide] Res={0}, 状态非法 : {1}", ResName, EnumName(State));
  IsOnShow = false;
  State = E3DUIState::Hide;
  HideMethod();
  if (gameObject) gameObject->SetActive(false);
  GameSceneUIMod::OnCloseUI(ResName);
}

void GameSceneUIBase::OnRefresh(uint64_t) {
  if (State == E3DUIState::Showing) LastOnRefreshFrame = host::Clock::FrameCount();
  else D::Error("[GameSceneUIBase.OnRefresh] Res={0}, 状态非法:{1}", ResName, EnumName(State));
}

void GameSceneUIBase::ManualRefresh(std::any param, uint64_t dataDirty) {
  // Stored even while the widget isn't showing, because ShowAndRefresh hands it to OnShow later.
  Parameter = std::move(param);
  if (State == E3DUIState::Showing) OnRefresh(dataDirty);
}

void GameSceneUIBase::ShowMethod() {
  if (gameObject) gameObject->SetActive(true);
}

void GameSceneUIBase::Dispose() {
  // Leaving the handler and the groups may drop the last reference to the widget, so one is held
  // until the end. Locking the weak pointer gives null where shared_from_this would throw.
  auto keep = weak_from_this().lock();
  if (State == E3DUIState::Showing) OnHide();
  // Stops the closing timer, which would otherwise free a widget already disposed of.
  Duration(-1);
  if (LogicHandler) LogicHandler->RemoveComponent(this);
  if (gameObject) {
    // Their timers and loads end, and the instance goes back without them.
    for (const auto& control : std::vector(Children())) {
      // The loop runs over a copy, since RemoveChild changes the list of children.
      control->Dispose(false);
      RemoveChild(control.get());
    }
    Facade::Assets::ReleaseInstanceAsset(ResName, gameObject);
  }
  gameObject = nullptr;
  FollowTarget(nullptr);
  IsLoading = false;
  Parameter.reset();
  LogicHandler = nullptr;
  if (OwnerGroup) OwnerGroup->Remove(this);
  if (CanvasContainer) CanvasContainer->Remove(this);
  OwnerGroup = CanvasContainer = nullptr;
  Lod_Height_Offsets = Lod_Sizes = Offsets = {};
  // A load that is still under way reads this state when it ends, and gives its instance back.
  State = E3DUIState::Disposed;
}

// A negative value just stops the timer. After Duration(3) and then Duration(5) the first timer is
// removed, and the widget closes five seconds after the second call.
void GameSceneUIBase::Duration(float seconds) {
  if (std::exchange(timed_, seconds >= 0)) TimerMod::RemoveTimeaction({this, &GameSceneUIBase::AutoColoseUICallBack});
  if (timed_) TimerMod::SetTimeout({this, &GameSceneUIBase::AutoColoseUICallBack}, seconds);
}

void GameSceneUIBase::AutoColoseUICallBack() { GameSceneUIMod::Inst().Free(this); }

}  // namespace SlgGame
