#pragma once
// Base of the controls. A control stands for one node of a screen's template:
//
//   auto title = Make<GameLabel>("Top:Title");             in a screen's logic, or in another control
//   title->Visible(false);                                 with the node's tweens
//
// The screen's logic owns the controls it made, a control those inside it; whoever keeps one longer holds a shared_ptr.
#include <any>
#include <memory>
#include <string_view>
#include <vector>

#include "host/canvas/RectTransform.h"
#include "host/objects/GameObject.h"
#include "host/objects/Routine.h"
#include "ui/framework/ControlList.h"
#include "ui/widgets/input/DragEventTriggerListener.h"
#include "ui/widgets/tween/UITweener.h"

namespace host {
class Material;
}

namespace VlkGame {

class UIControllerBinding;
class UIControllerList;
class UILogicBase;

class GameUIComponent : public host::Object, public std::enable_shared_from_this<GameUIComponent> {
  DESCRIBE(GameUIComponent, host::Object)

 public:
  using GameObject = host::GameObject;
  using Style = VkGUI::UITweener::Style;
  using ClickCallBack = Func<void, GameObject*>;
  using PointerCallBack = Func<void, GameObject*, host::PointerEventData&>;
  template <class T>
  using Ptr = std::shared_ptr<T>;

  Ref<GameObject> gameObject;
  Ref<GameUIComponent> ParentUI;
  Ref<UILogicBase> LogicHandler;  // of the screen; none for what doesn't belong to one
  std::any Parameter;             // for OnShow when the control shows by itself
  bool IsOnShow = false;          // OnShow was called, and OnHide not yet
  bool FromPool = false;

  // A new control for a node, in this one and its screen. None, with an error in the log, where the id names no node;
  // TryMake says nothing.
  template <class T>
  Ptr<T> Make(std::string_view id, GameObject* root = nullptr) {
    return Make<T>(id, root ? root : gameObject.get(), LogicHandler, this, uiControllerBinding_);
  }
  template <class T>
  Ptr<T> Make(GameObject* node, GameObject* /*root*/) {
    return Make<T>(node, LogicHandler, this);
  }
  template <class T>
  Ptr<T> Make(GameObject* node) {
    return Make<T>(node, LogicHandler, LogicHandler ? this : nullptr);
  }
  template <class T>
  Ptr<T> TryMake(std::string_view id) {
    GameObject* node = Find(id, gameObject, nullptr);
    return node ? Make<T>(node, LogicHandler, this) : nullptr;
  }
  template <class T>
  static Ptr<T> Make(GameObject* node, UILogicBase* logic, GameUIComponent* parent) {
    if (!node) return nullptr;
    auto control = New<T>();
    Make(*control, node, logic, parent);
    return control;
  }
  template <class T>
  static Ptr<T> Make(GameObject* node, GameObject* /*root*/, UILogicBase* logic, GameUIComponent* parent, UIControllerBinding*) {
    return Make<T>(node, logic, parent);
  }
  template <class T>
  static Ptr<T> Make(std::string_view id, GameObject* root, UILogicBase* logic, GameUIComponent* parent,
                     UIControllerBinding* binding) {
    auto control = New<T>();
    return Bind(*control, id, root, logic, parent, binding) ? control : nullptr;
  }
  // The same for a control that is there already.
  static void Make(GameUIComponent& control, GameObject* node, UILogicBase* logic, GameUIComponent* parent);
  // Not bound to anything. Its memory stays until the end of the frame in which it is let go, so that its own callbacks
  // may do that.
  template <class T>
  static Ptr<T> New() {
    return Ptr<T>(new T, [](host::Object* control) { host::DestroyNow(control); });
  }
  // With a new instance of a built-in template as its node.
  template <class T>
  static Ptr<T> CreateInstance(std::string_view path) {
    auto control = New<T>();
    control->gameObject = InstanceOf(path);
    return control;
  }

  // Bind the control to a node.
  bool Init(std::string_view id, GameObject* root, UIControllerBinding* uiBinding);
  void Init(GameObject* node);
  bool Init(GameObject* node, GameObject* root);
  static GameObject* Find(std::string_view id, GameObject* root, UIControllerBinding* binding);

  // On the node, else the first below it, inactive ones included.
  template <class T>
  T* GetComponent() const {
    if (!gameObject) return nullptr;
    T* own = gameObject->GetComponent<T>();
    return own ? own : gameObject->GetComponentInChildren<T>(true);
  }
  template <class T>
  std::vector<T*> GetComponents() const {
    return gameObject ? gameObject->GetComponentsInChildren<T>(true) : std::vector<T*>();
  }

  // The controls inside this one.
  const std::vector<Ptr<GameUIComponent>>& Children() const { return children_.All(); }
  void AddChild(const Ptr<GameUIComponent>& ui);
  void RemoveChild(const GameUIComponent* ui);
  int ChildComponentCount() const { return children_.CountAll(); }  // at any depth
  // The control of a node, at any depth; of that class, where one is asked for.
  template <class T = GameUIComponent>
  Ptr<T> GetComponentByObjectRecursion(const GameObject* node) const {
    return children_.Find<T>(node);
  }

  std::string LogicHandlerName() const;  // the class of the screen's logic
  bool IsUILogicVisible() const;
  void HandlerEvent(int eventID, const std::any& parameter = {});
  void AddCareEventComponent();  // hears of the screen's events
  void StartUICoroutine(host::Routine routine);

  // The node's rectangle; none where it has none.
  host::RectTransform* Widget() const { return gameObject ? gameObject->transform()->rectTransform() : nullptr; }
  // On the canvas; of a node without a rectangle, the local place.
  host::Vec2 AnchoredPosition() const;
  void AnchoredPosition(const host::Vec2& position);
  float X() const { return AnchoredPosition().x; }
  void X(float x) { AnchoredPosition({x, Y()}); }
  float Y() const { return AnchoredPosition().y; }
  void Y(float y) { AnchoredPosition({X(), y}); }
  host::Vec2 UIPosition() const { return Widget() ? Widget()->AnchoredPosition() : host::Vec2(0); }
  void UIPosition(const host::Vec2& position) {
    if (Widget()) Widget()->AnchoredPosition(position);
  }
  host::Vec3 Position() const { return gameObject ? gameObject->transform()->Position() : host::Vec3(0); }
  void Position(const host::Vec3& position) {
    if (gameObject) gameObject->transform()->Position(position);
  }

  // Shows and hides with the node's OnShow and OnHide tweens; reads whether the node itself is active.
  bool Visible() const { return gameObject && gameObject->ActiveSelf(); }
  void Visible(bool visible);
  bool VisibleInHierarchy() const { return gameObject && gameObject->ActiveInHierarchy(); }
  bool VisibleInScreen() const;                          // also while a story hides all screens
  bool CachedVisible() const { return cachedVisible_; }  // as asked for last
  void CachedVisible(bool visible) { cachedVisible_ = visible; }
  void SetVisible(bool visible);  // at once
  void SetActive(bool active) {   // and nobody hears of it
    if (gameObject) gameObject->SetActive(active);
  }
  virtual void SetGray(bool gray) {}

  virtual void AddClickCallBack(const ClickCallBack& callback);
  virtual void RemoveClickCallBack(const ClickCallBack& callback) { clickAction_ -= callback; }
  virtual void AddClickPointerCallBack(const PointerCallBack& callback);
  virtual void RemoveClickPointerCallBack(const PointerCallBack& callback) { clickPointerAction_ -= callback; }

  // Other things a pointer does to the node, by the slots of its listeners.
  VkGUI::EventTriggerListener* Listener() const { return VkGUI::EventTriggerListener::Get(gameObject); }
  VkGUI::DragEventTriggerListener* DragListener() const { return VkGUI::DragEventTriggerListener::Get(gameObject); }
  virtual void PrepareEventListener() {  // the node leads to this control
    if (gameObject) Listener()->parameter = weak_from_this().lock();
  }
  host::PointerEventData* PointerEventData() const { return gameObject ? Listener()->PointerEventData() : nullptr; }
  virtual void AddOverCallBack(const ClickCallBack& callback) { Hear(&VkGUI::EventTriggerListener::onEnter, callback); }
  void RemoveOverCallBack(const ClickCallBack& callback) { Forget(&VkGUI::EventTriggerListener::onEnter, callback); }
  virtual void AddEnterCallBack(const ClickCallBack& callback) { Hear(&VkGUI::EventTriggerListener::onEnter, callback); }
  void RemoveEnterCallBack(const ClickCallBack& callback) { Forget(&VkGUI::EventTriggerListener::onEnter, callback); }
  virtual void AddExitCallBack(const ClickCallBack& callback) { Hear(&VkGUI::EventTriggerListener::onExit, callback); }
  void RemoveExitCallBack(const ClickCallBack& callback) { Forget(&VkGUI::EventTriggerListener::onExit, callback); }
  void AddPressDownCallBack(const ClickCallBack& callback) {
    PrepareEventListener();
    Hear(&VkGUI::EventTriggerListener::onDown, callback);
  }
  void RemovePressDownCallBack(const ClickCallBack& callback) { Forget(&VkGUI::EventTriggerListener::onDown, callback); }
  void AddPressUpCallBack(const ClickCallBack& callback) {
    PrepareEventListener();
    Hear(&VkGUI::EventTriggerListener::onUp, callback);
  }
  void RemovePressUpCallBack(const ClickCallBack& callback) { Forget(&VkGUI::EventTriggerListener::onUp, callback); }
  void AddLongPressCallBack(const ClickCallBack& callback) { Hear(&VkGUI::EventTriggerListener::onLongPress, callback); }
  void RemoveLongPressCallBack(const ClickCallBack& callback);
  void AddLongPressTimeCallBack(const Func<void, GameObject*, bool>& callback) {
    Hear(&VkGUI::EventTriggerListener::onLongPressTime, callback);
  }
  void RemoveLongPressTimeCallBack(const Func<void, GameObject*, bool>& callback) {
    Forget(&VkGUI::EventTriggerListener::onLongPressTime, callback);
  }
  void CancelLongPress();

  // With an offset, a drag belongs to the scroll area around the node until it has gone so far across.
  void AddDragCallBack(const PointerCallBack& callback) { Hear(&VkGUI::DragEventTriggerListener::onDrag, callback); }
  void AddDragCallBack(const PointerCallBack& callback, float offset) {
    DragOffset(offset);
    AddDragCallBack(callback);
  }
  void RemoveDragCallBack(const PointerCallBack& callback) { Forget(&VkGUI::DragEventTriggerListener::onDrag, callback); }
  void AddDragStartCallBack(const PointerCallBack& callback) { Hear(&VkGUI::DragEventTriggerListener::onDragStart, callback); }
  void AddDragStartCallBack(const PointerCallBack& callback, float offset) {
    DragOffset(offset);
    AddDragStartCallBack(callback);
  }
  void RemoveDragStartCallBack(const PointerCallBack& callback) { Forget(&VkGUI::DragEventTriggerListener::onDragStart, callback); }
  void AddDragEndCallBack(const PointerCallBack& callback) { Hear(&VkGUI::DragEventTriggerListener::onDragEnd, callback); }
  void AddDragEndCallBack(const PointerCallBack& callback, float offset) {
    DragOffset(offset);
    AddDragEndCallBack(callback);
  }
  void RemoveDragEndCallBack(const PointerCallBack& callback) { Forget(&VkGUI::DragEventTriggerListener::onDragEnd, callback); }

  // Held for a while, the node picks up another widget that can be dropped on whoever takes it.
  using DropStart = Func<void, const std::any&, GameObject*>;
  using DropEnd = Func<void, const std::any&, GameObject*, bool>;
  using Drop = Func<void, const std::any&>;
  void AddDragToDropClickCallBack(const DropStart& start, const DropEnd& end, GameObject* targetMoveObj,
                                  bool isHaveCoverParentScrollRect = false, bool isHaveCoverDragEventListener = false);
  void RemoveDragToDropClickCallBack(const DropStart& start, const DropEnd& end);
  void AddDropEnterExitClickCallBack(const Drop& drop, const Drop& dropEnter, const Drop& dropExit);
  void RemoveDropEnterExitClickCallBack(const Drop& drop, const Drop& dropEnter, const Drop& dropExit);

  // Tweens of the node itself. The last one tells when it has finished.
  void PlayTweenFowrard(const Func<void>& onFinish = {});
  void PlayTweenAndHide(const Func<void>& onFinish = {});
  // Tweens of one style, of the node and below it, where active. The longest tells when it has finished; its seconds are
  // the result. The first one ends all others; "NotOther" only those of the opposite ControlShow or ControlHide.
  float PlayTweenDirect(Style style, const Func<void>& onFinish = {});
  float PlayTweenDirectNotOther(Style style, const Func<void>& onFinish = {});
  void PlayTweenDirectWithDurationNotOther(Style style, float duration, const Func<void>& onFinish = {});
  void ResetTweenToBeginning(Style style, bool isStop = false);
  void ResetTweenToEnd(Style style);

  // What happens to the control. Whoever overrides these calls the base, which passes it on to the controls inside.
  virtual void OnInit() {}
  virtual void OnShow(const std::any& param);
  virtual void OnHide();
  virtual void OnUpdate();  // while it shows, at the pace of the screen
  virtual void OnLateUpdate();
  virtual void OnLanguageChanged();
  virtual void OnCanvasEnableChange(bool enable);  // of the whole screen
  virtual void ReciveEvent(int eventID, const std::any& parameter) {}
  virtual void Dispose() {}
  void Dispose(bool keepChildren);

 protected:
  // The controls that are fields of this one (see UIControllerList.h).
  virtual void Controllers(UIControllerList& ui) {}
  virtual void SetCloseBtnID(std::string_view id);  // its click hides the control

  // A click on the node, for those who asked to hear of it.
  virtual void Clicked(GameObject* node);
  Action<GameObject*> clickAction_;
  // What a handler does wrong is logged, and keeps the screen from nothing else.
  static void Call(const char* what, const Action<GameObject*>& action, GameObject* node);

  static constexpr std::string_view grayMatName = "GrayMaterial";
  static host::Material* GrayMaterial();  // one for all

 private:
  friend class ControlList;
  friend class UIControllerList;
  friend class UILogicBase;
  static bool Bind(GameUIComponent& control, std::string_view id, GameObject* root, UILogicBase* logic, GameUIComponent* parent,
                   UIControllerBinding* binding);
  static GameObject* InstanceOf(std::string_view path);

  // Handlers are taken out without making a listener: that would keep clicks and drags from what lies around the node. The
  // node may be gone already.
  template <class Listener>
  Listener* Known() const {
    return gameObject ? gameObject->GetComponent<Listener>() : nullptr;
  }
  template <class Listener, class Slot, class Handler>
  void Forget(Slot Listener::* slot, const Handler& handler) const {
    if (auto* listener = Known<Listener>()) listener->*slot -= handler;
  }
  template <class Listener, class Slot, class Handler>
  void Hear(Slot Listener::* slot, const Handler& handler) const {
    if (gameObject) Listener::Get(gameObject)->*slot += handler;
  }
  void DragOffset(float offset) {
    if (gameObject) DragListener()->DragingDoOffset = offset;
  }
  bool TakesClicks() const;  // its screen does
  void Tapped(GameObject* node);
  void ClickedPointer(GameObject* node, host::PointerEventData& data);

  std::vector<Ref<VkGUI::UITweener>>& Tweens();
  float PlayTweens(Style style, const Func<void>& onFinish, bool endOthers, float duration);
  void ShowEffect();
  void HideEffect();
  void HideAfterTween();
  void CheckPositions();
  void CancelTimers();

  ControlList children_;
  Ref<UIControllerBinding> uiControllerBinding_;
  Action<GameObject*, host::PointerEventData&> clickPointerAction_;
  std::vector<Ref<VkGUI::UITweener>> tweens_;
  bool tweensKnown_ = false, cachedVisible_ = false, isHiding_ = false;
};

// Controls over things of the map. They don't hear of language changes.
class GameSceneUIComponent : public GameUIComponent {};

}  // namespace VlkGame
