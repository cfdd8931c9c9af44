#pragma once
// A long list in which only the entries in sight have a view. Its node is the content of a scroll area; the children
// "Template0" to "Template9" of that, or of its first child "Template", are cloned for entries of these types.
//
//   list->SetUICallBack({GameListLoop::Control<Header>, GameListLoop::Control<Row>}, {showHeader, showRow});
//   list->AddItem(0), list->AddItem(1, 10'000);
//
// A change shows when the next frame is drawn, or at once with RepositionNow.
#include <functional>

#include "ui/widgets/lists/ListLayout.h"

namespace host {
class ScrollRect;
}

namespace SlgGame {

class GameListLayoutGroup;

class GameListLoop : public VlkGame::GameUIComponent {
 public:
  using ItemData = ListItemData;
  using ItemUI = ListItemUI;
  using ListLayout = SlgGame::ListLayout;
  using ListLayoutX = SlgGame::ListLayoutX;
  using ListLayoutY = SlgGame::ListLayoutY;
  using CallBack = ItemUI::CallBack;
  using ControlType = Ptr<GameUIComponent> (*)();
  template <class T>
  static Ptr<GameUIComponent> Control() {
    return New<T>();
  }

  static constexpr std::string_view TEMPLATE = "Template";
  static constexpr int NUM_TEMPLATE = 10;
  static constexpr float CHECK_UPDATE = ListLayoutX::Threshold;

  std::unique_ptr<ListLayout> Layout;  // none where the node lies in no scroll area
  float OverDragThreshold = -1;        // negative: never
  Func<void, bool> OnOverDrag;         // let go beyond the start (false) or the end (true)

  // By template type. A view keeps the callbacks that held when it was made.
  void SetUICallBack(std::vector<ControlType> createTypes, std::vector<CallBack> updateCallBackList);
  void SetUIDisableCallBack(std::vector<CallBack> disableCallBacks) { disableCallBacks_ = std::move(disableCallBacks); }
  void SetUICreateListener(Func<void, ItemUI&, GameUIComponent*> onCreateItemUI) { onCreateItemUI_ = std::move(onCreateItemUI); }
  void SetPositionChangeListener(Func<void> onPositionChange) { onPositionChange_ = std::move(onPositionChange); }
  void SetInstantiateCountPerFrame(int count) { clonesPerPass_ = count; }  // below 1: as many as needed
  void SetOverDrag(Func<void, bool> onOverDrag, float threshold);
  void SetScrollEnable(bool enable);
  bool UseChildScale() const { return useChildScale_; }
  void UseChildScale(bool use);
  host::TextAnchor ChildAlignment() const { return childAlignment_; }
  void ChildAlignment(host::TextAnchor alignment);

  int AddItem(int typeId);  // its index; -1 where there is no such template
  void AddItem(int typeId, int count);
  void InsertItem(int typeId, int pos);
  void RemoveItem(int pos);
  void RemoveItem(ItemUI* itemUI);
  // As the LayoutItemRemoveTweenConfig on the node says. Clearing or hiding the list meanwhile drops removal and callback.
  void RemoveItemWithTween(int pos, Func<void> tweenFinishCallBack = {});
  void SetItemAndRefresh(int templateType, int count);
  void ModifyItem(int pos);  // counts from 1
  void RefreshNow();
  void Clear();
  void SetDirty();
  void RepositionNextFrame() { SetDirty(); }
  void RepositionNow();

  void ScrollToBegin() { ScrollToPercent(0); }
  void ScrollToEnd();
  void ScrollToPercent(float pos);
  // To the middle or the start of the viewport. They give the entry's view, where it has one by then.
  ItemUI* ScrollToItem(int pos) { return ScrollTo(pos, true); }
  ItemUI* ScrollToItemMin(int pos) { return ScrollTo(pos, false); }
  int GetCurrentPos(int fromIndex = 0) const;  // the entry at the viewport's start, or 0
  float GetScrollPercent() const;              // always the horizontal one
  bool CanShowAllPanel() const;
  bool IsInViewPort(int index) const { return entries_.at(size_t(index))->Active; }

  void OnInit() override;
  void OnHide() override;
  void Dispose() override;
  using GameUIComponent::Dispose;

 private:
  using View = std::shared_ptr<ItemUI>;
  struct Slot {
    Ref<host::RectTransform> source;
    std::vector<View> pool;
    int clones = 0;
  };

  void FindTemplates();
  bool HasTemplate(int typeId) const { return size_t(typeId) < slots_.size() && slots_[size_t(typeId)].source; }
  int Count() const { return int(entries_.size()); }
  int Axis() const { return isVertical_ ? 1 : 0; }
  void Renumber(int from);
  void RemoveEntry(std::shared_ptr<ItemData> entry);
  View ViewOf(int pos) const;
  ItemUI* ScrollTo(int pos, bool centred);
  using Place = std::function<float(float sight)>;  // where the viewport starts, by its length
  void ScrollUntil(const Place& wanted);
  void OnScrolled(host::Vec2);
  void OnDragEnd();

  void OnCalculateLayout();
  void OnApplyLayout() { sight_ = kNever; }
  void OnUpdateLayout();
  bool ViewsResized() const;
  host::Vec2 Sight() const;  // from where to where the viewport shows the content
  void UpdateGroupList(bool hold = false);
  std::shared_ptr<ItemData> FirstInSight() const;
  void ReleaseOutside(float min, float max);
  void ShowBetween(float min, float max);
  void UpdateActiveUI(std::shared_ptr<ItemData> entry);
  View GetItemUI(const ItemData& entry);
  void MakeComponent(ItemUI& view);
  void Recycle(const View& view);

  Ref<host::RectTransform> viewport_;
  Ref<host::ScrollRect> scrollRect_;
  Ref<GameListLayoutGroup> layoutGroup_;
  std::vector<Slot> slots_;
  std::vector<Ref<GameListLoopLayout>> templateLayouts_;
  std::vector<std::shared_ptr<ItemData>> entries_;
  std::vector<View> active_;

  std::vector<ControlType> createTypes_;
  std::vector<CallBack> updateCallBacks_, disableCallBacks_;
  Func<void, ItemUI&, GameUIComponent*> onCreateItemUI_;
  Func<void> onPositionChange_;

  int clonesPerPass_ = 0, clonesInPass_ = 0;
  bool isVertical_ = true, useChildScale_ = false;
  host::TextAnchor childAlignment_ = host::TextAnchor::UpperLeft;
  bool geometryStale_ = true;  // scrolling alone changes no entry's place
  host::Vec2 laidOutSize_{0};
  Place jump_;  // waits until the list is shown: before that, no entry has a place
  static constexpr host::Vec2 kNever{NAN};
  host::Vec2 sight_ = kNever;  // for which the views were last given
};

}  // namespace SlgGame
