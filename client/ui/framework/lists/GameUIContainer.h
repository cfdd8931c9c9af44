#pragma once
// A node with any number of like children: its first child, named "Template", is cloned for each item.
//
//   rewards->EnsureSize<RewardItem>(3);
//   rewards->GetChild<RewardItem>(0)->Show(reward);
//
// Removed items wait in a pool for the next ones. Items are animated where the node has a LayoutTweenConfig (they come)
// or a LayoutItemRemoveTweenConfig (one goes).
#include "engine/core/MemoryPool.h"
#include "ui/framework/GameUIComponent.h"

namespace VlkGame {

class GameUILayoutItemRemoveTween;
class GameUILayoutTween;

class GameUIContainer : public GameUIComponent {
 public:
  using OnUpdateItem = Func<void, GameObject*, int>;  // an item's node and its place in the data

  static constexpr const char *TEMPLATE = "Template", *POOLOBJECT = "pool_";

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

  virtual int ChildCount();
  virtual host::RectTransform* GetChildByIndex(int idx);  // none beyond the last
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
  virtual Ptr<GameUIComponent> RemoveChildByIndex(int idx);
  template <class T>
  Ptr<T> RemoveChild(int idx) {
    return std::dynamic_pointer_cast<T>(RemoveChildByIndex(idx));
  }
  // Plays the removal of an item, in reverse where asked, and then takes it out where asked.
  virtual Ptr<GameUIComponent> RemoveChildWithTween(int idx, bool remove = true, const Func<void>& tweenedCallBack = {},
                                                    bool isReverse = false);
  Ptr<GameUIComponent> DisposeChild(host::Transform* child);  // none for what is no item
  virtual void Clear();

  template <class T>
  void EnsureSize(int count) {
    EndRemoveTweens(true);  // what is on its way out doesn't count
    EnsureItems(Of<T>(), count);
  }
  // The items are there: they show along with the container.
  virtual void EnsureSizeOver(bool refreshLayout);
  void RefreshLayout();
  void CheckRunTween(bool forcePlay);
  void ClearLayoutTween();
  void ClearRemoveTweens() { EndRemoveTweens(false); }  // at once

  void OnInit() override;
  void OnHide() override;
  using GameUIComponent::Dispose;
  void Dispose() override;

 protected:
  // What EnsureSize, AddChild and AddChild_T do for any class of items.
  virtual void EnsureItems(const ItemClass& item, int count);
  virtual Ptr<GameUIComponent> AddItem(const ItemClass& item);
  virtual Ptr<GameUIComponent> NewItem(const ItemClass& item);  // and nobody hears of it
  virtual bool IsTileList() const { return false; }
  void RemoveFirst(int count);
  void ShowItems();
  static Ptr<GameUIComponent> ControlOf(const host::Transform* child);

  std::vector<Ref<host::RectTransform>> childList_;  // in order, unless dirty
  bool childListDirty_ = true;

 private:
  struct Removal {
    std::unique_ptr<GameUILayoutItemRemoveTween> tween;
    Ref<host::RectTransform> item;  // none once it was taken out otherwise
    bool takesOut;
  };
  void FindTemplate();
  bool IsItem(host::Transform* child) const;
  void MakePool();
  void EndRemoveTweens(bool onlyThoseThatTakeOut);
  void RemovalOver(GameUILayoutItemRemoveTween* tween, const Func<void>& callBack);
  void Tell(const Func<void>& callBack);
  void FollowRemoval();

  Ref<GameObject> template_;
  Ref<host::Transform> decoration_, poolTransform_;
  Velkin::Common::MemoryPool<Ptr<GameUIComponent>> childPool_{200};
  int listedOf_ = 0;  // how many children there were when the list was made
  bool usePool_ = true;
  std::unique_ptr<GameUILayoutTween> layoutTween_;
  std::vector<Removal> removals_;
  bool tells_ = false;  // a removal's callback is running
};

}  // namespace VlkGame
