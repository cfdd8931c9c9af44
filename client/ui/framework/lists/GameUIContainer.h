#pragma once
// A node with any number of like children: its first child, named "Template", is cloned for each item.
//
//   rewards->EnsureSize<RewardItem>(3);
//   rewards->GetChild<RewardItem>(0)->Show(reward);
//
// Removed items wait in a pool for the next ones. Items are animated where the node has a LayoutTweenConfig (they come)
// or a LayoutItemRemoveTweenConfig (one goes).
#include "ui/framework/GameUIComponent.h"

namespace VlkGame {

class GameUILayoutItemRemoveTween;
class GameUILayoutTween;

class GameUIContainer : public GameUIComponent {
 public:
  using OnUpdateItem = Func<void, GameObject*, int>;  // an item's node and its place in the data

  // Makes the controls of items.
  struct ItemClass {
    Ptr<GameUIComponent> (*create)();
    bool (*fits)(GameUIComponent*);
  };
  template <class T>
  static constexpr ItemClass Of() {
    return {[]() -> Ptr<GameUIComponent> { return New<T>(); },
            [](GameUIComponent* control) { return dynamic_cast<T*>(control) != nullptr; }};
  }

  GameUIContainer();
  ~GameUIContainer() override;

  Action<const Ptr<GameUIComponent>&> OnAddChild;
  Action<int> OnRemovedChild;
  Action<> OnEnsureSizeOver;

  // The first child is no item; the template follows it. Set before the control is bound, or call SetDecoration.
  bool Decoration = false;
  host::Transform* DecorationTransform() const { return decoration_; }
  void SetDecoration();
  bool MultipleType = false;  // for the owner

  virtual host::Transform* ContainerTransform() const { return gameObject ? gameObject->transform() : nullptr; }
  GameObject* TemplateGameObject() const { return template_; }
  bool UseChildPool() const { return usePool_; }
  void UseChildPool(bool use);

  int ChildCount();
  host::RectTransform* GetChildByIndex(int idx);  // none beyond the last
  template <class T = GameUIComponent>
  Ptr<T> GetChild(int idx) {
    return std::dynamic_pointer_cast<T>(ControlOf(GetChildByIndex(idx)));
  }
  using GameUIComponent::Make;
  template <class T>
  Ptr<T> Make(int idx) {
    host::RectTransform* child = GetChildByIndex(idx);
    auto control = child ? GameUIComponent::Make<T>(child->gameObject()) : nullptr;
    if (control) control->PrepareEventListener();
    return control;
  }

  using GameUIComponent::AddChild;
  GameObject* AddChild();  // without a control; none where there is no template
  template <class T>
  Ptr<T> AddChild() {
    return std::static_pointer_cast<T>(AddItem(Of<T>()));
  }
  using GameUIComponent::RemoveChild;
  Ptr<GameUIComponent> RemoveChildByIndex(int idx);
  template <class T>
  Ptr<T> RemoveChild(int idx) {
    return std::dynamic_pointer_cast<T>(RemoveChildByIndex(idx));
  }
  // Plays the removal of an item, in reverse where asked, and then takes it out where asked.
  Ptr<GameUIComponent> RemoveChildWithTween(int idx, bool remove = true, const Func<void>& tweenedCallBack = {},
                                            bool isReverse = false);
  Ptr<GameUIComponent> DisposeChild(host::Transform* child);
  virtual void Clear();

  template <class T>
  void EnsureSize(int count) {
    EnsureItems(Of<T>(), count);
  }
  // The items are there: they show along with the container.
  virtual void EnsureSizeOver(bool refreshLayout);
  void RefreshLayout();
  void CheckRunTween(bool forcePlay);
  void ClearLayoutTween();
  void ClearRemoveTweens();  // ends them at once

  void OnInit() override;
  void OnHide() override;
  using GameUIComponent::Dispose;
  void Dispose() override;

 protected:
  virtual void EnsureItems(const ItemClass& item, int count);
  Ptr<GameUIComponent> AddItem(const ItemClass& item);
  Ptr<GameUIComponent> NewItem(const ItemClass& item);  // and nobody hears of it
  void RemoveFirst(int count);
  void ShowItems();
  static Ptr<GameUIComponent> ControlOf(const host::Transform* child);

  std::vector<Ref<host::RectTransform>> childList_;  // in order, unless dirty
  bool childListDirty_ = true;

 private:
  void FindTemplate();
  void MakePool();
  void RemovalOver(GameUILayoutItemRemoveTween* tween, host::RectTransform* item, bool remove, const Func<void>& callBack);
  void FollowRemoval();

  Ref<GameObject> template_;
  Ref<host::Transform> decoration_, poolTransform_;
  std::vector<Ptr<GameUIComponent>> childPool_;
  bool usePool_ = true;
  std::unique_ptr<GameUILayoutTween> layoutTween_;
  std::vector<std::unique_ptr<GameUILayoutItemRemoveTween>> removals_;
};

}  // namespace VlkGame
