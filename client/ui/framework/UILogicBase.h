#pragma once
// Base of the code behind a screen. One line in the .cpp of a class ties it to its template; from then on every opening of
// the screen has one:
//
//   REGISTER_UI("UI-Town.prefab", TownUI);
//
// Overrides of the hooks call the base: it shows, updates and disposes the controls.
#include <memory>

#include "ui/framework/GameUIComponent.h"
#include "ui/framework/UILogicFact.h"

namespace host {
class Canvas;
class CanvasScaler;
}  // namespace host

namespace VlkGame {

class Frame;

// Which steps a sub-screen takes along with the screen it belongs to. Flags.
struct ESubLogicType {
  enum : int { Show = 1, Hide = 2, TweenShow = 4, TweenHide = 8, Total = -1 };
};
struct SubUIlogicInfo {
  std::string SubLogicName;
  int SynType = ESubLogicType::Total;
};

class UILogicBase : public host::Object {
  DESCRIBE(UILogicBase, host::Object)

 public:
  template <class T>
  using Ptr = std::shared_ptr<T>;
  using GameObject = host::GameObject;

  Ref<VlkGame::Frame> Frame;
  bool NeedUpdateByFrame = false, NeedLateUpdateByFrame = false;  // read once, when the screen has loaded
  float UpdateInterval = 0.1f;                                    // least seconds between two updates
  float LastUpdateTime = 0;
  bool CloseAutoDestroy = false;          // the closed screen stays in memory
  bool NeedAutoBindUIAndLisenter = true;  // of its own fields, and those of its controls
  bool SetToStaticTime = false;           // for the game
  Action<> HideAction, OnShowTweenFinished, OnHideTweenFinished;
  Action<bool> OnChangeCanvasEnableEvent;

  GameObject* Root() const { return root_; }
  host::RectTransform* Transform() const;
  host::Canvas* Canvas() const;
  host::CanvasScaler* CanvasScaler() const;
  std::string ClassName() const { return host::FullName(typeid(*this)); }
  std::string UpdateName() const { return ClassName() + ".Update"; }
  std::string LateUpdateName() const { return ClassName() + ".LateUpdate"; }

  // A control of the screen for a node. None, with an error in the log, where the id names none; TryMake says nothing.
  template <class T>
  Ptr<T> Make(std::string_view id, GameObject* parent = nullptr) {
    auto control = GameUIComponent::New<T>();
    return Make(id, control, parent) ? control : nullptr;
  }
  template <class T>
  Ptr<T> Make(GameObject* node) {
    auto control = GameUIComponent::New<T>();
    return Make(node, control) ? control : nullptr;
  }
  template <class T>
  Ptr<T> TryMake(std::string_view id) {
    return GameUIComponent::Find(id, root_, binding_) ? Make<T>(id) : nullptr;
  }
  bool Make(std::string_view id, const Ptr<GameUIComponent>& control, GameObject* parent = nullptr);
  bool Make(GameObject* node, const Ptr<GameUIComponent>& control);

  void AddComponent(const Ptr<GameUIComponent>& control);
  void RemoveComponent(const GameUIComponent* control);
  Ptr<GameUIComponent> GetComponentByObject(const GameObject* node) const;
  template <class T = GameUIComponent>
  Ptr<T> GetComponentByObjectRecursion(const GameObject* node) const {
    return components_.Find<T>(node);
  }
  int ComonentCount() const { return int(components_.All().size()); }
  int AllComonentCount() const { return components_.CountAll(); }  // with those inside them
  // Of the controls that share a parent node with this one, it alone shows.
  void ShowPanelExclusively(GameUIComponent* control);

  void HandlerEvent(int eventID, const std::any& parameter = {});
  void AddCareEventComponent(const Ptr<GameUIComponent>& control);
  void AddCareEventComponent(const std::vector<Ptr<GameUIComponent>>& controls) {
    for (const auto& control : controls) AddCareEventComponent(control);
  }

  // By a path ("a/b"); none where there is nothing.
  GameObject* FindChild(std::string_view path) const { return FindChild(root_, path); }
  static GameObject* FindChild(GameObject* node, std::string_view path);
  static GameObject* AddChild(GameObject* parent, const GameObject* templateObject);
  void StartUICoroutine(host::Routine routine);  // ends with the screen

  // Screens that open and close along with this one.
  const std::vector<SubUIlogicInfo>& SubUILogicList() const;
  void SubUILogicList(std::vector<SubUIlogicInfo> list);
  void AddSubUILogic(const std::string& name, int synType = ESubLogicType::Total);
  void RemoveSubUILogic(const std::string& name);
  // Opens another screen in the place of this one, which comes back with `backParam` when that closes.
  virtual void ShowFrameByPanel(const std::string& name, const std::any& param = {}, const std::any& backParam = {});

  void Init(GameObject* root);
  // False where the screen closed itself meanwhile.
  virtual bool OnShowModal(const std::any& param, bool isModalReturn);
  virtual void OnInit();
  virtual void OnShow(const std::any& param);
  virtual void OnShowAgain(const std::any& param);  // asked for while it shows
  virtual void OnHide();
  virtual void Update();
  virtual void LateUpdate();
  virtual void Dispose();
  virtual void ReciveEvent(int eventID, const std::any& parameter) {}
  virtual void OnCanvasEnableChange(bool enable);
  virtual void OnLanguageChanged();
  virtual void CloseFrame(const std::any& returnValue = {}, bool destroy = false, bool clearOpenBy = false);
  virtual void SetCloseBtnID(std::string_view id);
  virtual void SetTipUI(const Ptr<GameUIComponent>& tip, const std::string& source) {
    tipUI = tip;
    sourceID = source;
  }
  virtual void onClickClose(GameObject* node) { CloseFrame(); }
  virtual void onClickBack(GameObject* node) { CloseFrame(); }

 protected:
  // The controls that are fields of the class (see UIControllerList.h).
  virtual void Controllers(UIControllerList& ui) {}

  Ptr<GameUIComponent> tipUI;
  std::string sourceID;

 private:
  friend class UIControllerList;
  void ShowSubUI(const SubUIlogicInfo& sub);
  const std::string& TemplateName() const;

  Ref<GameObject> root_;
  Ref<UIControllerBinding> binding_;
  ControlList components_;
  std::vector<Ref<GameUIComponent>> careEventComponents_;
  std::vector<host::RoutineHandle> routines_;
};

}  // namespace VlkGame
