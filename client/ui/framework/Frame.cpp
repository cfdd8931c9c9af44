/*
 * Takes a screen from its template to its end: Load fetches the template, OnLoad prepares it and
 * passes it on through OnLoaded, then Show and Hide may alternate until OnDestroyed. Show leaves
 * PlayShowTweens and OnShowTweenFinished to timers, Hide leaves Close to one, and each cancels
 * what the other has pending. IsClosing is the state they share; hooks may turn the frame round on
 * the way, so it is read again after them. The rest keeps the chain of openers and the sorting
 * orders.
 */
#include "ui/framework/Frame.h"

#include "engine/core/D.h"
#include "engine/core/facade/Common.h"
#include "host/base/Clock.h"
#include "host/canvas/EventSystem.h"
#include "host/draw/Renderer.h"
#include "resources/IResourceManager.h"
#include "ui/framework/FrameMgr.h"
#include "ui/framework/GameObjectUtil.h"
#include "ui/framework/ShowTweens.h"
#include "ui/widgets/effects/UIEffectScale.h"
#include "ui/widgets/tween/VkGUITools.h"

using host::GameObject;
using VlkGame::Facade::UI;

namespace VlkGame {
namespace {

constexpr std::string_view kPrefab = ".prefab";

}  // namespace

// Only the first call does something, until OnDestroyed sets the status back. WAIT is set before
// the template is asked for, because OnLoad may run inside this very call.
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
  if (!object) {
    resStatus_ = LoadStatus::ERROR;
    D::Error("[VlkGUIFrame.OnLoad] obj is null : {0}", name);
    // This comes last, since the manager answers it by destroying the frame.
    return OnLoadFailed();
  }
  gameObject(object);
  if (host::Canvas* canvas = Canvas()) {
    canvas->RenderMode(host::RenderMode::ScreenSpaceCamera);
    canvas->WorldCamera(FrameMgr::Inst().UICamera());
  }
  if (UI::Externals::LayerDefUI >= 0) UIUtil::GameObjectUtil::SetLayer(object, UI::Externals::LayerDefUI);
  // "A.prefab" becomes "A"; ResName keeps the whole name, by which the manager finds the frame.
  Name(name.ends_with(kPrefab) ? name.substr(0, name.size() - kPrefab.size()) : name);

  auto tweens = object->GetComponentsInChildren<VkGUI::UITweener>(true);
  uiTweens_.assign(tweens.begin(), tweens.end());
  animation_ = object->GetComponent<UIAnimationControlRunTime>();
  for (VkGUI::UITweener* tween : tweens)
    if (tween->style == Style::OnShow || tween->style == Style::OnHide || tween->style == Style::ControlShow ||
        tween->style == Style::ControlHide)
      tween->Enabled(false);  // they wait for their occasion
  OnLoadFrame();
  // The manager marks it itself in FrameLoaded; this serves a frame that has no manager listening.
  if (resStatus_ == LoadStatus::WAIT) MarkMade();
  if (!Visible()) TellParts();  // it isn't to show yet
}

bool Frame::Show(const std::any& param, bool isReturn) {
  UI::Externals::Cancel({this, &Frame::Close});
  if (IsOpen()) {
    if (logicHandler_) logicHandler_->OnShowAgain(param);
    return true;
  }

  // Whether the last picture still shows the screen: it opened in an earlier frame, or it has gone
  // only in this one. Its tweens then go on from where they stand instead of from their start.
  const bool isSeen = Visible() ? !IsUnseen() : closedIn_ == host::Clock::FrameCount();
  IsClosing = false;
  busyUntil_ = 0;
  float showTime = 0;
  // Other than a control's, they count on hidden nodes too, and all begin once the screen stands there.
  for (const auto& tween : uiTweens_) {
    if (!tween || tween->style != Style::OnShow) continue;
    // A delay of 0.25 and a duration of 0.25 count as 0.5; the longest tween decides when the
    // screen has arrived.
    showTime = std::max(showTime, tween->delay + tween->duration);
    isSeen ? VkGUI::VkGUITools::JoinIn(*tween) : VkGUI::VkGUITools::ToStart(*tween);
  }
  ShowTweens::EndHide(uiTweens_);
  auto showStart = [this] {  // where they wait for PlayShowTweens
    for (const auto& tween : uiTweens_)
      if (tween && tween->style == Style::OnShow) {
        tween->Sample(tween->tweenFactor(), false);
        tween->Stop();
        tween->PlayForward();
      }
  };
  showStart();
  if (animation_) showTime = std::max(showTime, animation_->OnEnterStyle(Style::OnShow));
  Visible(true);
  if (!isSeen) openedIn_ = host::Clock::FrameCount();
  FollowLanguage();
  if (logicHandler_ && !logicHandler_->OnShowModal(param, isReturn)) return false;
  if (IsPreLoad) return true;  // its tweens wait for the player
  isShowing_ = showTime > 0;
  showStart();  // whatever the logic has set
  UI::Externals::After(isShowing_ ? 0.01f : 0, {this, &Frame::PlayShowTweens}, false);
  UI::Externals::After(showTime, {this, &Frame::OnShowTweenFinished}, false);
  return true;
}
bool Frame::TakesClicks() const { return IsOpen() && !(context_.Parent && host::Clock::RealTime() < busyUntil_); }
bool Frame::IsUnseen() const { return openedIn_ == host::Clock::FrameCount(); }
void Frame::PlayShowTweens() {
  for (const auto& tween : uiTweens_)
    if (tween && tween->style == Style::OnShow && tween->Enabled()) {
      tween->isSkip = false;
      tween->PlayForward();
    }
}
void Frame::OnShowTweenFinished() {
  isShowing_ = false;
  if (!logicHandler_) return;
  logicHandler_->OnShowTweenFinished();
  UI::OnShowTweenFinished(ResName);
}

void Frame::LanguageChanged() {
  hasOldLanguage_ = true;
  if (Visible()) FollowLanguage();
}
void Frame::FollowLanguage() {
  // The mark is taken off before the logic runs, so that a logic which throws isn't asked again at
  // each show.
  const bool hadOldLanguage = std::exchange(hasOldLanguage_, false);
  if (!hadOldLanguage || !logicHandler_) return;
  try {
    logicHandler_->OnLanguageChanged();
  } catch (...) {
    D::Error("[FrameMgr.OnLanguageChanged] {0}: {1}", Name(), host::ExceptionText());
  }
}

float Frame::Hide(const std::any& returnValue, bool immediately) {
  // A second call while it closes doesn't reach the logic's OnHide again but goes through the
  // rest, so an immediate hide can overtake one with tweens.
  const bool toldBefore = std::exchange(IsClosing, true);
  isShowing_ = false;
  UI::Externals::Cancel({this, &Frame::OnShowTweenFinished});
  UI::Externals::Cancel({this, &Frame::PlayShowTweens});
  if (logicHandler_ && !toldBefore) logicHandler_->OnHide();
  if (IsClosing) LetGo();
  if (!IsClosing) return 0;  // it was opened again meanwhile
  HideReturnValue = returnValue;

  // What opened in this same frame hasn't been drawn yet, so it leaves without tweens.
  immediately |= IsUnseen();
  float hideTime = 0;
  if (immediately) ShowTweens::EndShow(uiTweens_);
  else hideTime = ShowTweens::Hide(uiTweens_);
  if (animation_) hideTime = std::max(hideTime, animation_->OnEnterStyle(Style::OnHide));
  if (immediately) hideTime = 0;
  // Set only for a screen that goes right now, so that a Show in the same frame continues from the
  // last picture. One that leaves by tweens comes in from the start again.
  if (hideTime == 0 && !IsUnseen()) closedIn_ = host::Clock::FrameCount();
  UI::Externals::After(hideTime, {this, &Frame::Close}, false);  // at once without tweens
  return hideTime;
}

void Frame::LetGo() {
  if (auto* events = host::EventSystem::Current(); events && gameObject()) events->LetGoOf(*gameObject());
}

void Frame::Close() {
  // Show sets IsClosing to false, so a Close that still arrives after a reopening ends here.
  if (!std::exchange(IsClosing, false)) return;
  Visible(false);
  if (Visible()) return;  // whoever heard that something on it has ended has opened it again
  LetGo();                // of what was pressed on its way out
  if (gameObject()) Transform()->LocalScale(host::Vec3(1));
  // From here on it may be opened again.
  if (logicHandler_) logicHandler_->OnHideTweenFinished();
  ShowOpenBy();
  UI::OnCloseFrame(ResName);
  // Emptied before it is called: a listener that reopens the frame isn't called at the next close,
  // and may add another for it.
  std::exchange(OnClosed, nullptr)(this);
  FrameMgr::Inst().VisibleFrameClosed();
}

// The opener's Parent is the context of the screen that covers it, and that one's Children hold
// its openers. If A opens B, A's Parent is B's context and B's Children hold A's.
void Frame::AddUIContext(const std::string& openByName, const std::any& openByParam, Frame* opener) {
  ClearUIContext();
  context_.Push(openByName, openByParam);
  if (!opener) return;
  if (!IsResOK() && !IsPreLoad) opener->busyUntil_ = host::Clock::RealTime() + 1;  // a slow load holds nobody up
  opener->context_.Parent = &context_;
  context_.Children.emplace_back(&opener->context_);
}
void Frame::ClearUIContext(bool abort) {
  while (auto opener = context_.Pop()) opener->Clear(abort);
  context_.Parent = nullptr;
  // An opener may have been covered by another screen since; its Parent then points there and
  // stays.
  for (const auto& child : std::exchange(context_.Children, {}))
    if (child && child->Parent == &context_) child->Parent = nullptr;
}
void Frame::RestoreUIContext(Frame* covering) {
  context_.Parent = nullptr;
  if (covering) std::erase_if(covering->context_.Children, [&](const auto& child) { return child == &context_; });
}
void Frame::HideOpenBy() {
  if (context_.Peek()) UI::HideUI(GetOpenByFrameName());
}
void Frame::ShowOpenBy() {
  // When C opens over B, B is hidden and closes too. Its Parent, by then C's context, keeps B's
  // own opener A from coming back underneath C.
  if (context_.Parent || !context_.Peek()) return;
  UIModalContextElement openBy = *context_.Peek();
  ClearUIContext(false);  // only now: the opener may still be on its way out
  if (!UI::GetFrame(openBy.OpenByName)) return D::Error("上下文回退的时候得不到链上的Frame, 请检查逻辑是否正确");
  if (!UI::IsVisible(openBy.OpenByName)) UI::ShowUI(openBy.OpenByName, openBy.OpenByParam);
}

std::vector<host::Canvas*> Frame::Canvases() const {
  return gameObject() ? gameObject()->GetComponentsInChildren<host::Canvas>(true) : std::vector<host::Canvas*>();
}

host::Canvas* Frame::GetBottomPanel(bool forceFresh) {
  if (bottomCanvas_ && !forceFresh) return bottomCanvas_;
  bottomCanvas_ = nullptr;
  for (host::Canvas* canvas : Canvases()) {
    // The first canvas stands in whatever its order; after it, only an enabled one with an order
    // other than 0 can take its place. Enabled orders 100, 0 and 90 give the one with 90.
    bool lower = !bottomCanvas_ ||
                 (canvas->Enabled() && canvas->SortingOrder() != 0 && canvas->SortingOrder() < bottomCanvas_->SortingOrder());
    if (lower) bottomCanvas_ = canvas;
  }
  return bottomCanvas_;
}

void Frame::SetSupplementOrder(int openerBottomOrder) {
  host::Canvas* lowest = nullptr;
  for (host::Canvas* canvas : Canvases())
    if (!lowest || canvas->SortingOrder() < lowest->SortingOrder()) lowest = canvas;
  if (!lowest) return;
  bottomCanvas_ = lowest;
  // With the opener at 200 and a template at 250, 300 is wanted: 50 are added and remembered. If
  // the opener later lies at 180, 280 is wanted: 250 is too low but 300 will do, so nothing moves.
  // At 100, 200 is wanted, 250 is enough, and the 50 come off again.
  const int order = lowest->SortingOrder(), wanted = openerBottomOrder + MaxLayerGaps;
  if (order - supplementLayer_ >= wanted) return ResetOrder();
  const int missing = std::max(wanted - order, 0);
  supplementLayer_ += missing;
  SetAddLayer(missing);
}
void Frame::ResetOrder() {
  if (supplementLayer_ <= 0) return;
  const int raised = std::exchange(supplementLayer_, 0);
  SetAddLayer(-raised);
}
void Frame::SetAddLayer(int add) {
  if (!gameObject() || add == 0) return;
  for (host::Canvas* canvas : Canvases()) canvas->SortingOrder(canvas->SortingOrder() + add);
  // Effects keep their place between them.
  for (auto* renderer : gameObject()->GetComponentsInChildren<host::Renderer>(true))
    renderer->SortingOrder(renderer->SortingOrder() + add);
  for (auto* effect : gameObject()->GetComponentsInChildren<UIEffectScale>(true)) effect->CanvasRaised(add);
}

void Frame::CanvasEnable(bool enable) {
  canvasEnable_ = enable;
  host::Canvas* own = Canvas();
  if (!own || !logicHandler_) return;
  bool changes = own->Enabled() != enable;
  for (host::Canvas* canvas : Canvases()) canvas->Enabled(enable);
  if (changes) logicHandler_->OnCanvasEnableChange(enable);
}

void Frame::DisableUICamera() {
  GameObject* node = GetCtrl("Camera");
  if (!node) return;
  for (host::Component* component : node->GetComponents<host::Component>())
    if (component != node->transform()) component->Enabled(false);
}

void Frame::Place(host::Transform* parent, const host::Vec3& angles, float scale) {
  host::Transform* place = Transform();
  if (!place) return;
  place->Parent(parent, false);
  place->LocalPosition(host::Vec3(0));
  place->LocalEulerAngles(angles);
  place->LocalScale(host::Vec3(scale));
}

void Frame::DestroyUnlessVisible() { FrameMgr::Inst().DestroyClosed(*this); }

// The manager forgets it first, so that a lookup during Dispose doesn't find a frame that is half
// gone. Clearing the context frees its openers from a Parent that would point to nothing.
void Frame::OnDestroyed() {
  FrameMgr::Inst().Forget(*this);
  UI::Externals::Cancel({this, &Frame::DestroyUnlessVisible});
  if (logicHandler_) logicHandler_->Dispose();
  host::DestroyNow(logicHandler_);
  ClearUIContext(false);
  Window::OnDestroyed();
  resStatus_ = LoadStatus::NONE;
}

}  // namespace VlkGame
