#pragma once
#include "ui/framework/lists/GameUIContainer.h"
#include "ui/widgets/scrollers/ScrollEllipse.h"
#include "ui/widgets/scrollers/ScrollView3D.h"

namespace VlkGame {

// A container whose items turn in a carousel. Size it, then start it; so also after each new size.
class GameCarousel : public GameUIContainer {
 public:
  Action<int> SelectItem;

  void StartScroll();
  void SetStartIndex(int index);
  void SetReClick(bool reclick);  // selects the one in the middle again at a click
  void ScrollToNext();
  void ScrollToLast();
  void ScrollTo(int index);
  void EnsureSizeOver(bool refreshLayout) override;
  void OnInit() override;

 protected:
  virtual VkGUI::Carousel* FindCarousel() const = 0;
  virtual VkGUI::CarouselItem* MakeItem(GameObject* node) const = 0;

  Ref<VkGUI::Carousel> carousel_;

 private:
  void Selected(int index);
  std::vector<Ref<VkGUI::CarouselItem>> list_;
};

class GameScrollEllipse : public GameCarousel {
 protected:
  VkGUI::Carousel* FindCarousel() const override { return GetComponent<VkGUI::ScrollEllipse>(); }
  VkGUI::CarouselItem* MakeItem(GameObject* node) const override;
};

class GameScrollView3D : public GameCarousel {
 public:
  Action<> UpdateViewItems;
  void CancelDrag(bool cancel);
  int GetVisualItemCount() const;
  void OnInit() override;
  void OnHide() override;

 protected:
  VkGUI::Carousel* FindCarousel() const override { return GetComponent<VkGUI::ScrollView3D>(); }
  VkGUI::CarouselItem* MakeItem(GameObject* node) const override;

 private:
  VkGUI::ScrollView3D* View() const { return static_cast<VkGUI::ScrollView3D*>(carousel_.get()); }
  void Updated();
};

}  // namespace VlkGame
