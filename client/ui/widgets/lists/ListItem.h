#pragma once
// The entries of a GameListLoop, and the views that show those in sight.
#include "ui/framework/GameUIComponent.h"

namespace VlkGame {
class GameUILayoutItemRemoveTween;
}

namespace SlgGame {

class GameListLoop;

class ListItemData {
 public:
  int TemplateType = 0, ItemIndex = 0;
  float X = 0, Y = 0;      // from the content's top left corner, downward
  float Min = 0, Max = 0;  // along the list
  float TemplateWidth = 0, TemplateHeight = 0;
  host::Vec3 TemplateScale{0};
  bool Alive = true;    // still in the list
  bool Active = false;  // it has a view

  // Those of its view; without one, as they were last read.
  float Width() {
    Measure();
    return size_.x;
  }
  float Height() {
    Measure();
    return size_.y;
  }
  const host::Vec3& LocalScale() {
    Measure();
    return scale_;
  }
  void InitSize(float width, float height, const host::Vec3& scale);
  void Clear();

 private:
  friend class GameListLoop;
  friend class ListItemUI;
  void Measure();

  host::Vec2 size_{0};
  host::Vec3 scale_{0};
  bool resized_ = false;  // since the list was laid out
  float reach_ = 0;       // the highest Max up to here: it never falls, so it can be searched by halves
  Ref<host::RectTransform> bindRectTransform_;
};

class ListItemUI : public host::Tracked {
 public:
  using CallBack = Func<void, VlkGame::GameUIComponent*, int, int>;  // its control, the entry's index and template type

  ListItemUI(GameListLoop& list, host::GameObject* node, int templateType);
  ~ListItemUI();

  const int Id;
  const std::string Name;
  const int TemplateType;
  const Ref<host::RectTransform> RectTransform;
  CallBack OnItemRefresh, OnItemDisable;
  Func<void, ListItemData&> OnItemRefreshAllData;
  std::any CustomData;
  std::shared_ptr<ListItemData> ItemData;  // none while it waits in its pool

  VlkGame::GameUIComponent* GetBindComponent() const { return bindComponent_.get(); }
  void SetBindComponent(std::shared_ptr<VlkGame::GameUIComponent> control);
  bool RemoveTweening() const { return removeTweening_; }

 private:
  friend class GameListLoop;
  void Refresh(std::shared_ptr<ListItemData> entry);
  void Release();
  void Unbind();
  void Show(bool show);
  void CheckDoItemRemoveTween(Func<void> userCallBack);
  void OnRemoveTweenFinished();
  void AbandonRemoval();

  GameListLoop& list_;
  std::shared_ptr<VlkGame::GameUIComponent> bindComponent_;
  int shownIndex_ = -1;  // the last one
  bool removeTweening_ = false;
  Func<void> userCallBack_;
  std::unique_ptr<VlkGame::GameUILayoutItemRemoveTween> removeTween_;
};

}  // namespace SlgGame
