#include "ui/framework/Frame.h"

#include "engine/core/D.h"
#include "engine/core/TimerMod.h"
#include "engine/core/facade/Common.h"
#include "resources/IResourceManager.h"
#include "ui/framework/FrameMgr.h"
#include "ui/framework/GameObjectUtil.h"

using host::GameObject;
using VlkGame::Facade::UI;

namespace VlkGame {
namespace {

constexpr int MaxLayerGaps = 100;  // between a screen and the one it lies over
constexpr std::string_view kPrefab = ".prefab";

}  // namespace

void Frame::Load(bool async) {
  if (resStatus_ != LoadStatus::NONE) return;
  resStatus_ = LoadStatus::WAIT;
  if (GameObject* own = UI::GetUIAssetInternal(ResName)) return OnLoad(ResName, own);
  if (!async && UI::Externals::GetInstanceAssetSyncFunc && Facade::Common::External::AssetExist(ResName))
    return OnLoad(ResName, UI::Externals::GetInstanceAssetSyncFunc(ResName));
  if (!UI::Externals::GetInstanceAssetAction) return OnLoad(ResName, nullptr);
  UI::Externals::GetInstanceAssetAction(ResName, {this, &Frame::OnLoad}, Velkin::Resources::LoadPriority::HighPrior);
}

void Frame::OnLoad(const std::string& name, GameObject* object) {
  resStatus_ = object ? LoadStatus::OK : LoadStatus::ERROR;
  if (!object) {
    D::Error("[VlkGUIFrame.OnLoad] obj is null : {0}", name);
    return OnLoaded(this);
  }
  gameObject(object);
  if (host::Canvas* canvas = Canvas()) {
    canvas->RenderMode(host::RenderMode::ScreenSpaceCamera);
    canvas->WorldCamera(FrameMgr::Inst().uiCamera);
  }
  if (UI::Externals::LayerDefUI >= 0) UIUtil::GameObjectUtil::SetLayer(object, UI::Externals::LayerDefUI);
  Name(name.ends_with(kPrefab) ? name.substr(0, name.size() - kPrefab.size()) : name);

  auto tweens = object->GetComponentsInChildren<VkGUI::UITweener>(true);
  uiTweens_.assign(tweens.begin(), tweens.end());
  animation_ = object->GetComponent<UIAnimationControlRunTime>();
  for (VkGUI::UITweener* tween : tweens)
    if (tween->style == Style::OnShow || tween->style == Style::OnHide || tween->style == Style::ControlShow ||
        tween->style == Style::ControlHide)
      tween->Enabled(false);  // they wait for their occasion
  OnLoaded(this);
}

bool Frame::Show(const std::any& param) {
  TimerMod::RemoveTimeaction({this, &Frame::Close});
  bool wasShown = !IsClosing && Visible();
  IsClosing = false;
  if (wasShown) {
    if (logicHandler_) logicHandler_->OnShowAgain(param);
    return true;
  }

  float showTime = 0;
  for (const auto& tween : uiTweens_) {
    if (!tween) continue;
    if (tween->style == Style::OnShow) showTime = std::max(showTime, tween->delay + tween->duration);
    if (tween->style != Style::OnHide) continue;
    tween->ResetToBeginning();
    tween->Enabled(false);
  }
  if (animation_) showTime = std::max(showTime, animation_->OnEnterStyle(Style::OnShow));
  Visible(true);
  if (logicHandler_ && !logicHandler_->OnShowModal(param)) return false;
  isShowing_ = showTime > 0;
  if (!isShowing_) PlayShowTweens();                                            // those that take no time
  TimerMod::SetTimeout({this, &Frame::ShowTweenOver}, showTime, false, false);  // at once without tweens
  if (!isShowing_) return true;
  for (const auto& tween : uiTweens_)
    if (tween && tween->style == Style::OnShow) tween->ResetToBeginning();
  TimerMod::SetTimeout({this, &Frame::PlayShowTweens}, 0.01f, false, false);
  return true;
}
void Frame::PlayShowTweens() {
  for (const auto& tween : uiTweens_)
    if (tween && tween->style == Style::OnShow) tween->PlayForward();
}
void Frame::ShowTweenOver() {
  isShowing_ = false;
  if (!logicHandler_) return;
  logicHandler_->OnShowTweenFinished();
  UI::OnShowTweenFinished(ResName);
}

float Frame::Hide(const std::any& returnValue, bool immediately) {
  if (!immediately && !coveredBy_ && !openBy_.OpenByName.empty() && !FrameMgr::Inst().GetFrame(openBy_.OpenByName)) {
    D::Error("[Frame.Hide] {0} can't return to {1}, which is gone", ResName, openBy_.OpenByName);
    ClearUIContext();
  }
  IsClosing = true;
  isShowing_ = false;
  TimerMod::RemoveTimeaction({this, &Frame::ShowTweenOver});
  TimerMod::RemoveTimeaction({this, &Frame::PlayShowTweens});
  if (logicHandler_) logicHandler_->OnHide();
  HideReturnValue = returnValue;

  float hideTime = 0;
  for (const auto& tween : uiTweens_) {
    if (!tween) continue;
    if (tween->style == Style::OnShow) tween->Enabled(false);
    if (immediately || tween->style != Style::OnHide || !tween->gameObject()->ActiveInHierarchy()) continue;
    tween->ResetToBeginning();
    tween->PlayForward();
    hideTime = std::max(hideTime, tween->delay + tween->duration);
  }
  if (animation_) hideTime = std::max(hideTime, animation_->OnEnterStyle(Style::OnHide));
  if (immediately) hideTime = 0;
  TimerMod::SetTimeout({this, &Frame::Close}, hideTime, false, false);  // at once without tweens
  return hideTime;
}

void Frame::Close() {
  if (!IsClosing) return;
  Visible(false);
  if (logicHandler_) logicHandler_->OnHideTweenFinished();
  ShowOpenBy();
  UI::OnCloseFrame(ResName);
  OnClosed(this);
  IsClosing = false;
  OnClosed = nullptr;
  FrameMgr::Inst().VisibleFrameClosed();
}

void Frame::AddUIContext(const UIModalContextElement& openBy, Frame& opener) {
  ClearUIContext();
  openBy_ = openBy;
  opener.coveredBy_ = this;
}
void Frame::ClearUIContext() {
  Frame* opener = FrameMgr::Inst().GetFrame(openBy_.OpenByName);
  if (opener && opener->coveredBy_ == this) opener->coveredBy_ = nullptr;
  coveredBy_ = nullptr;
  openBy_ = {};
}
void Frame::ShowOpenBy() {
  if (coveredBy_ || openBy_.OpenByName.empty()) return;
  UIModalContextElement openBy = openBy_;
  ClearUIContext();  // only now: the opener may still be on its way out
  if (!UI::IsVisible(openBy.OpenByName)) UI::ShowUI(openBy.OpenByName, openBy.OpenByParam);
}

host::Canvas* Frame::GetBottomPanel(bool forceFresh) {
  if (bottomCanvas_ && !forceFresh) return bottomCanvas_;
  bottomCanvas_ = nullptr;
  for (const auto& canvas : AllChildCanvas()) {
    if (!canvas) continue;
    bool lower = !bottomCanvas_ ||
                 (canvas->Enabled() && canvas->SortingOrder() != 0 && canvas->SortingOrder() < bottomCanvas_->SortingOrder());
    if (lower) bottomCanvas_ = canvas;
  }
  if (bottomCanvas_ && authoredOrder_ < 1) authoredOrder_ = bottomCanvas_->SortingOrder();
  return bottomCanvas_;
}

void Frame::SetSupplementOrder(int openerBottomOrder) {
  host::Canvas* lowest = nullptr;
  for (const auto& canvas : AllChildCanvas())
    if (canvas && (!lowest || canvas->SortingOrder() < lowest->SortingOrder())) lowest = canvas;
  if (!lowest) return;
  bottomCanvas_ = lowest;
  int order = lowest->SortingOrder(), wanted = openerBottomOrder + MaxLayerGaps;
  if (authoredOrder_ < 1) authoredOrder_ = order;
  if (authoredOrder_ < wanted) {
    if (order < wanted) SetAddLayer(wanted - order);
    supplementLayer_ = std::max(order, wanted) - authoredOrder_;
  } else if (supplementLayer_ > 0) {
    SetAddLayer(-std::exchange(supplementLayer_, 0));
  }
}
void Frame::SetAddLayer(int add) {
  for (const auto& canvas : AllChildCanvas())
    if (canvas) canvas->SortingOrder(canvas->SortingOrder() + add);
}

void Frame::CanvasEnable(bool enable) {
  host::Canvas* canvas = Canvas();
  if (!canvas || !logicHandler_ || canvas->Enabled() == enable) return;
  canvas->Enabled(enable);
  logicHandler_->OnCanvasEnableChange(enable);
}

void Frame::DestroyUnlessVisible() { FrameMgr::Inst().DestroyFrameByName(ResName); }

void Frame::OnDestroyed() {
  if (logicHandler_) logicHandler_->Dispose();
  host::DestroyNow(logicHandler_);
  ClearUIContext();
  Window::OnDestroyed();
  resStatus_ = LoadStatus::NONE;
}

}  // namespace VlkGame
