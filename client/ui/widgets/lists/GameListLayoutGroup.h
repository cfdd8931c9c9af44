#pragma once
#include "host/base/Action.h"
#include "host/canvas/Layout.h"
#include "host/canvas/RectTransform.h"
#include "host/canvas/UIBehaviour.h"
#include "host/objects/GameObject.h"

namespace SlgGame {

// Stands on the content of a GameListLoop and tells it of the canvas's layout pass, and when that is over.
class GameListLayoutGroup : public host::UIBehaviour, public host::ILayoutElement, public host::ILayoutController {
  DESCRIBE(GameListLayoutGroup, host::UIBehaviour)

 public:
  Ref<host::RectTransform> m_Rect;
  Action<> OnCalculateLayout, OnApplyLayout, OnUpdateLayout;

  void SetDirty();
  // Nodes that the list has made below this one. They go when another list is bound here, and a copy has none of them.
  void AddView(host::GameObject* view) { views_.emplace_back(view); }
  void DropViews();
  void Dispose();

  void CalculateLayoutInputVertical() override { OnCalculateLayout(); }
  void SetLayoutHorizontal() override {}
  void SetLayoutVertical() override { OnApplyLayout(); }
  float MinWidth() const override { return 0; }
  float PreferredWidth() const override { return 0; }
  float FlexibleWidth() const override { return 0; }
  float MinHeight() const override { return 0; }
  float PreferredHeight() const override { return 0; }
  float FlexibleHeight() const override { return 0; }
  int LayoutPriority() const override { return 1; }

 protected:
  void OnEnable() override;
  void OnDisable() override;
  void OnRectChanged() override { SetDirty(); }
  void OnCopied(const host::Copies& copies) override;

 private:
  std::vector<Ref<host::GameObject>> views_;
};

}  // namespace SlgGame
