/*
 * Binds a control to a node, shows and hides it with tweens, and passes clicks and life-cycle
 * calls on. Binding sets the parent and the logic first, then the node, and ends in OnInit.
 * Visible records what was asked for in cachedVisible_ and picks an effect; SetVisible then
 * switches the node and calls OnShow or OnHide. In between, isHiding_ marks a farewell whose timer
 * is still to hide the node, and CancelTimers ends that state. Updates, language changes and
 * disposal go down the tree through children_.
 */
#include "ui/framework/GameUIComponent.h"

#include "engine/core/D.h"
#include "host/assets/BuiltIn.h"
#include "host/draw/Material.h"
#include "host/objects/Loop.h"
#include "ui/framework/Frame.h"
#include "ui/framework/FrameMgr.h"
#include "ui/framework/ShowTweens.h"
#include "ui/framework/UIControllerBinding.h"
#include "ui/framework/VlkGuiExtensions.h"
#include "ui/framework/facade/UI.h"
#include "ui/widgets/tween/TweenPlace.h"

using host::GameObject;
using host::Vec2;
using VkGUI::DragEventTriggerListener, VkGUI::EventTriggerListener, VkGUI::UITweener;

namespace VlkGame {
namespace {

bool Shows(const Ref<UITweener>& tween) { return tween && tween->gameObject()->ActiveInHierarchy(); }
// A control in its farewell is still active and IsOnShow, but CachedVisible is false already, so
// its updates stop as soon as hiding is asked for.
bool IsUpdated(const GameUIComponent& control) { return control.gameObject && control.CachedVisible() && control.IsOnShow; }
bool IsOf(const Ref<UITweener>& tween, UITweener::Style style) { return Shows(tween) && tween->style == style; }

// Goes up from the node and puts each name in front, which gives "Root_Top_Close_". It stops after
// 15 names, and a node that is no longer alive gives an empty path.
std::string PathOf(const GameObject* node) {
  std::string path;
  const host::Transform* at = node && node->Alive() ? node->transform() : nullptr;
  for (int names = 0; at && names < 15; ++names, at = at->Parent()) path.insert(0, at->Name() + "_");
  return path;
}

}  // namespace

// The parent and the logic are set before Init, since the automatic binding and OnInit may need
// them. The node must not be null.
void GameUIComponent::Make(GameUIComponent& control, GameObject* node, UILogicBase* logic, GameUIComponent* parent) {
  if (parent) parent->AddChild(control.shared_from_this());
  if (logic) control.LogicHandler = logic;
  control.Init(node);
}

bool GameUIComponent::Bind(GameUIComponent& control, std::string_view id, GameObject* root, UILogicBase* logic,
                           GameUIComponent* parent, UIControllerBinding* binding) {
  if (parent) parent->AddChild(control.shared_from_this());
  if (logic) control.LogicHandler = logic;
  if (control.Init(id, root, binding)) return true;
  // The control joined its parent before the search so that OnInit could see it; where no node was
  // found, it has to leave again.
  if (parent) parent->RemoveChild(&control);
  return false;
}

GameObject* GameUIComponent::Find(std::string_view id, GameObject* root, UIControllerBinding* binding) {
  // A binding only knows what is below its own object.
  if (binding && binding->gameObject() == root) return binding->GetGameObject(id);
  return VlkGuiExtensions::GetGameObjectByID(root, id);
}

bool GameUIComponent::Init(std::string_view id, GameObject* root, UIControllerBinding* uiBinding) {
  GameObject* node = Find(id, root, uiBinding);
  if (!node) {
    D::Error("[GameUIComponent.Init] not found: logic={0}, root={1}, id={2}", LogicHandlerName(), root ? root->Name() : "", id);
    return false;
  }
  Init(node);
  return true;
}

bool GameUIComponent::Init(GameObject* node, GameObject*) {
  if (node) Init(node);
  return node != nullptr;
}

void GameUIComponent::Init(GameObject* node) {
  gameObject = node;
  // Tweens found on an earlier node don't count for this one; the next call of Tweens() searches
  // again.
  tweensKnown_ = false;
  uiControllerBinding_ = Facade::UI::Externals::UseUIBindingInfo ? node->GetComponent<UIControllerBinding>() : nullptr;
  UILogicFact::AutoBindUIAndLisenter(*this, LogicHandler, node);
  // Read after the automatic binding, so that it has the node's state as OnInit finds it. OnShow
  // isn't called from here, even for an active node.
  cachedVisible_ = node->ActiveSelf();
  OnInit();
}

GameObject* GameUIComponent::InstanceOf(std::string_view path) {
  auto* source = host::BuiltIn::Load<GameObject>(path);
  return source ? GameObject::Instantiate(source) : nullptr;
}

void GameUIComponent::AddChild(const Ptr<GameUIComponent>& ui) {
  if (ui.get() == this) return;
  children_.Add(ui);
  ui->ParentUI = this;
}
void GameUIComponent::RemoveChild(const GameUIComponent* ui) {
  // ParentUI is cleared only if the list gave the control back, so one that isn't in it keeps its
  // parent.
  if (auto removed = children_.Remove(ui)) removed->ParentUI = nullptr;
}

std::string GameUIComponent::LogicHandlerName() const { return LogicHandler ? LogicHandler->ClassName() : ""; }
bool GameUIComponent::IsUILogicVisible() const { return LogicHandler && LogicHandler->Frame && LogicHandler->Frame->Visible(); }
void GameUIComponent::HandlerEvent(int eventID, const std::any& parameter) {
  if (LogicHandler) LogicHandler->HandlerEvent(eventID, parameter);
}
void GameUIComponent::AddCareEventComponent() {
  if (LogicHandler) LogicHandler->AddCareEventComponent(shared_from_this());
}
void GameUIComponent::StartUICoroutine(host::Routine routine) {
  if (LogicHandler) LogicHandler->StartUICoroutine(std::move(routine));
  else FrameMgr::Inst().StartCoroutine(std::move(routine));
}

Vec2 GameUIComponent::AnchoredPosition() const {
  if (Widget()) return Widget()->AnchoredPosition();
  return gameObject ? Vec2(gameObject->transform()->LocalPosition()) : Vec2(0);
}
void GameUIComponent::AnchoredPosition(const Vec2& position) {
  // A node without a rectangle gets z = 0, whatever depth it had.
  if (Widget()) Widget()->AnchoredPosition(position);
  else if (gameObject) gameObject->transform()->LocalPosition({position, 0});
}

bool GameUIComponent::VisibleInScreen() const {
  const GameObject* screens = FrameMgr::Inst().GetRoot();
  const host::Transform* at = gameObject ? gameObject->transform() : nullptr;
  while (at && at->gameObject() != screens && at->gameObject()->ActiveSelf()) at = at->Parent();
  // The climb ends at the screens' root without asking whether that is active itself. It also
  // counts as visible when it runs past the topmost node; an inactive node on the way ends it with
  // false.
  return gameObject && (!at || at->gameObject() == screens);
}

void GameUIComponent::Visible(bool visible) {
  if (!gameObject) return;
  bool before = std::exchange(cachedVisible_, visible);
  // Asked to show during a farewell, the node is still active but the last wish was to hide, so
  // this goes on and ShowEffect can break off the farewell. Asked to show twice in a row, an
  // active node returns here.
  if (!(visible && !before) && gameObject->ActiveSelf() == visible) return;
  const Frame* screen = LogicHandler ? LogicHandler->Frame.get() : nullptr;
  if (visible) ShowEffect();
  else if (gameObject->ActiveInHierarchy() && !(screen && screen->IsUnseen())) HideEffect();
  else SetVisible(false);  // what nobody sees needs no farewell
}

void GameUIComponent::SetVisible(bool visible) {
  if (isHiding_) CancelTimers();  // or its farewell would still hide it later
  if (!gameObject || gameObject->ActiveSelf() == visible) return;
  gameObject->SetActive(visible);
  if (IsOnShow == visible) return;
  // Changed before the calls below: an OnShow that hides the control again then still gets its
  // OnHide.
  IsOnShow = visible;
  if (visible) OnShow(Parameter);
  else OnHide();
}

void GameUIComponent::ShowEffect() {
  // Has to be read before CancelTimers clears isHiding_. If a farewell is broken off in view,
  // Begin gets true while the hide tweens haven't been ended yet; otherwise it gets false, and
  // only after the node was made active.
  const bool isSeen = isHiding_ && VisibleInHierarchy();
  if (isSeen) ShowTweens::Begin(Tweens(), true);
  CancelTimers();
  SetVisible(true);
  if (!cachedVisible_) return;  // it has hidden itself at once
  if (!isSeen) ShowTweens::Begin(Tweens(), false);
  const float seconds = ShowTweens::Show(Tweens());
  if (seconds > 0) Facade::UI::Externals::After(seconds, {this, &GameUIComponent::CheckPositions});
}

// What its parent laid out meanwhile goes to its place all the same.
void GameUIComponent::CheckPositions() {
  for (const auto& tween : Tweens()) {
    auto* position = IsOf(tween, Style::OnShow) ? dynamic_cast<VkGUI::TweenPosition*>(tween.get()) : nullptr;
    if (position && position->value() != position->to) position->value(position->to);
  }
}

void GameUIComponent::HideEffect() {
  if (isHiding_) return;
  CancelTimers();
  const float seconds = ShowTweens::Hide(Tweens());
  // Must be set before After, which without tweens calls HideAfterTween at once. Set later, the
  // flag would stay true with the node already hidden, and the next HideEffect would return
  // without doing anything.
  isHiding_ = true;
  Facade::UI::Externals::After(seconds, {this, &GameUIComponent::HideAfterTween});  // at once without tweens
}
void GameUIComponent::HideAfterTween() {
  CancelTimers();
  SetVisible(false);
}

void GameUIComponent::CancelTimers() {
  Facade::UI::Externals::Cancel({this, &GameUIComponent::HideAfterTween});
  Facade::UI::Externals::Cancel({this, &GameUIComponent::CheckPositions});
  // The flag is cleared first, so EndHide runs once for a farewell however often the timers are
  // cancelled.
  if (std::exchange(isHiding_, false)) ShowTweens::EndHide(Tweens());
}

void GameUIComponent::AddClickCallBack(const ClickCallBack& callback) {
  if (!gameObject) return;
  PrepareEventListener();
  // Assigned, not added: with several callbacks a click still reaches Tapped once, and
  // clickAction_ passes it on to them. A handler put into this slot before is replaced.
  Listener()->onClick = ClickCallBack{this, &GameUIComponent::Tapped};
  clickAction_ += callback;
}
void GameUIComponent::AddClickPointerCallBack(const PointerCallBack& callback) {
  if (!gameObject) return;
  PrepareEventListener();
  Listener()->onClickPointer = PointerCallBack{this, &GameUIComponent::ClickedPointer};
  clickPointerAction_ += callback;
}

// A control without a logic or a screen takes clicks.
bool GameUIComponent::TakesClicks() const { return !LogicHandler || !LogicHandler->Frame || LogicHandler->Frame->TakesClicks(); }
void GameUIComponent::Tapped(GameObject* node) {
  if (TakesClicks()) Clicked(node);
}
void GameUIComponent::ClickedPointer(GameObject* node, host::PointerEventData& data) {
  if (TakesClicks()) clickPointerAction_(node, data);
}
void GameUIComponent::Clicked(GameObject* node) {
  // The common hook hears of the click before the control's own handlers. Each has its own Call,
  // so an exception in the hook doesn't keep the click from the others.
  Call("Facade.UI.OnClick", Facade::UI::OnClick, node);
  Call("clickAction", clickAction_, node);
}
void GameUIComponent::Call(const char* what, const Action<GameObject*>& action, GameObject* node) {
  try {
    action(node);
  } catch (...) {
    D::Error("[{0}] {1}: {2}", what, PathOf(node), host::ExceptionText());
  }
}

void GameUIComponent::RemoveLongPressCallBack(const ClickCallBack& callback) {
  Forget(&EventTriggerListener::onLongPress, callback);
  if (auto* listener = Known<EventTriggerListener>()) listener->OnLongPress(false);
}
void GameUIComponent::CancelLongPress() {
  auto* listener = Known<EventTriggerListener>();
  if (!listener) return;
  listener->OnLongPress(false);
  listener->OnLongPressTimeFuc(false, true);
}

namespace {

template <class... Args>
void AddOnce(Action<Args...>& slot, const Func<void, Args...>& handler) {
  // Taken out first, so that a handler added again isn't called twice.
  slot -= handler;
  slot += handler;
}

}  // namespace

void GameUIComponent::AddDragToDropClickCallBack(const DropStart& start, const DropEnd& end, GameObject* targetMoveObj,
                                                 bool isHaveCoverParentScrollRect, bool isHaveCoverDragEventListener) {
  if (!gameObject) return;
  auto* listener = VkGUI::DragEventTriggerListener::GetDragToDrop(gameObject, targetMoveObj, isHaveCoverParentScrollRect,
                                                                  isHaveCoverDragEventListener);
  AddOnce(listener->onDragToDropStart, start);
  AddOnce(listener->onDragToDropEnd, end);
}
void GameUIComponent::RemoveDragToDropClickCallBack(const DropStart& start, const DropEnd& end) {
  Forget(&DragEventTriggerListener::onDragToDropStart, start);
  Forget(&DragEventTriggerListener::onDragToDropEnd, end);
  if (auto* listener = Known<DragEventTriggerListener>()) listener->HandleRemoveDragToDrop();
}
void GameUIComponent::AddDropEnterExitClickCallBack(const Drop& drop, const Drop& dropEnter, const Drop& dropExit) {
  if (!gameObject) return;
  AddOnce(Listener()->onDrop, drop);
  AddOnce(Listener()->onDropEnter, dropEnter);
  AddOnce(Listener()->onDropExit, dropExit);
}
void GameUIComponent::RemoveDropEnterExitClickCallBack(const Drop& drop, const Drop& dropEnter, const Drop& dropExit) {
  Forget(&EventTriggerListener::onDrop, drop);
  Forget(&EventTriggerListener::onDropEnter, dropEnter);
  Forget(&EventTriggerListener::onDropExit, dropExit);
}

// Searches once, the node and everything below it, inactive ones included, and keeps the result
// until the next Init. Tweens added after the first use aren't in it, and an entry may have become
// empty, so users check each one.
std::vector<Ref<UITweener>>& GameUIComponent::Tweens() {
  if (!std::exchange(tweensKnown_, true)) {
    auto found = GetComponents<UITweener>();
    tweens_.assign(found.begin(), found.end());
  }
  return tweens_;
}

void GameUIComponent::PlayTweenFowrard(const Func<void>& onFinish) {
  if (!gameObject) return;
  auto tweens = gameObject->GetComponents<UITweener>();
  // The last in component order, not the longest. It is told before any tween starts; on a node
  // without tweens nobody calls onFinish.
  if (onFinish && !tweens.empty()) tweens.back()->AddOnFinished(onFinish, true);
  for (UITweener* tween : tweens) tween->ResetAndPlayForward();
}
void GameUIComponent::PlayTweenAndHide(const Func<void>& onFinish) {
  PlayTweenFowrard({this, [this, onFinish] {
                      if (onFinish) onFinish();
                      Visible(false);
                    }});
}

float GameUIComponent::PlayTweenDirect(Style style, const Func<void>& onFinish) { return PlayTweens(style, onFinish, true, 0); }
float GameUIComponent::PlayTweenDirectNotOther(Style style, const Func<void>& onFinish) {
  return PlayTweens(style, onFinish, false, 0);
}
void GameUIComponent::PlayTweenDirectWithDurationNotOther(Style style, float duration, const Func<void>& onFinish) {
  // A duration of 0 or less plays nothing and calls onFinish at once.
  if (duration > 0) PlayTweens(style, onFinish, false, duration);
  else if (onFinish) onFinish();
}

// The first pass ends other tweens and looks for the longest of the style, the second starts them.
// Without an active tween of the style the result is 0 and onFinish isn't called.
float GameUIComponent::PlayTweens(Style style, const Func<void>& onFinish, bool endOthers, float duration) {
  // For styles other than ControlShow and ControlHide this stays the style itself, which the
  // branch below has already ruled out; so without endOthers nothing is ended.
  Style opposite = style;
  if (style == Style::ControlShow) opposite = Style::ControlHide;
  if (style == Style::ControlHide) opposite = Style::ControlShow;
  UITweener* last = nullptr;
  float longest = 0;
  for (const auto& tween : Tweens()) {
    if (!IsOf(tween, style)) {
      if (!tween || !(endOthers || IsOf(tween, opposite))) continue;
      tween->Enabled(false);
      std::erase_if(tween->onFinished, &VkGUI::EventDelegate::oneShot);  // they waited for this run
      continue;
    }
    // Stays on the tween for later runs too.
    if (duration > 0) tween->duration = duration;
    // The delay counts as well, and the first of equals stays: 0.25 after a delay of 0.25 isn't
    // replaced by 0.5 without one, but is by 0.5 after 0.25. The test of last lets a tween of no
    // length be chosen.
    if (last && tween->duration + tween->delay <= longest) continue;
    longest = tween->duration + tween->delay;
    last = tween;
  }
  if (last && onFinish) last->SetOnFinished({onFinish, true});
  // Started only now that onFinish is in place, so even a tween that finishes at once can report.
  for (const auto& tween : Tweens())
    if (IsOf(tween, style)) tween->ResetAndPlayForward();
  return longest;
}

void GameUIComponent::ResetTweenToBeginning(Style style, bool isStop) {
  for (const auto& tween : Tweens()) {
    if (!IsOf(tween, style)) continue;
    tween->ResetToBeginning();
    if (isStop) tween->Stop();
  }
}
void GameUIComponent::ResetTweenToEnd(Style style) {
  for (const auto& tween : Tweens())
    if (IsOf(tween, style)) tween->ResetToEnd();
}

void GameUIComponent::OnShow(const std::any& param) { children_.Show(param); }
void GameUIComponent::OnHide() { children_.Hide(); }
void GameUIComponent::OnUpdate() {
  children_.Each([](GameUIComponent& child) {
    // A child that is left out takes everything inside it along, since updates reach those only
    // through it.
    if (IsUpdated(child)) child.OnUpdate();
  });
}
void GameUIComponent::OnLateUpdate() {
  children_.Each([](GameUIComponent& child) {
    if (IsUpdated(child)) child.OnLateUpdate();
  });
}
void GameUIComponent::OnLanguageChanged() {
  children_.Each([](GameUIComponent& child) {
    // Hidden children hear of it too, or they would show the old language later. Only those
    // without a node are passed over.
    if (child.gameObject) child.OnLanguageChanged();
  });
}
void GameUIComponent::OnCanvasEnableChange(bool enable) {
  children_.Each([&](GameUIComponent& child) {
    if (child.gameObject) child.OnCanvasEnableChange(enable);
  });
}

void GameUIComponent::Dispose(bool keepChildren) {
  // Leaving the lists below may let go of the last other owner, so the control holds itself until
  // the end. Unlike shared_from_this, lock() gives null instead of throwing if no shared_ptr owns
  // it.
  auto keep = weak_from_this().lock();
  CancelTimers();
  // Its own cleanup comes before that of the children, so an override still finds them undisposed.
  Dispose();
  children_.Each([&](GameUIComponent& child) { child.Dispose(keepChildren); });
  if (!keepChildren) {
    children_.Clear();
    // Only a control without a parent leaves the logic's list here. With keepChildren, both that
    // entry and the children stay.
    if (!ParentUI && LogicHandler) LogicHandler->RemoveComponent(this);
  }
  IsOnShow = cachedVisible_ = false;
}

void GameUIComponent::SetCloseBtnID(std::string_view id) {
  // If the id names no node, Make has logged it and there is no button to listen to.
  if (auto close = Make<GameUIComponent>(id)) close->AddClickCallBack({this, [this](GameObject*) { Visible(false); }});
}

host::Material* GameUIComponent::GrayMaterial() {
  // Made at the first call and shared from then on, so a change to it shows on every control that
  // uses it. It lives until the application quits.
  static Ref<host::Material> gray;
  if (!gray) {
    gray = new host::Material("UI/Gray");
    gray->Name(grayMatName);
    host::Application::Quitting() += [] { host::DestroyNow(gray.get()); };
  }
  return gray;
}

}  // namespace VlkGame
