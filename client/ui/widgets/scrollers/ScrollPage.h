#pragma once
#include <vector>

#include "host/base/Action.h"
#include "host/canvas/PointerEvents.h"
#include "host/objects/GameObject.h"

namespace host {
class RectTransform;
class ScrollRect;
class Toggle;
}  // namespace host

enum class ScrollPageType { Horizontal, Vertical };

// Makes pages of the scroll area on its object: after a drag it glides to the nearest one. Where there is a template for
// them, a row of toggles shows which page that is.
class ScrollPage : public host::Component, public host::IBeginDragHandler, public host::IEndDragHandler {
  DESCRIBE(ScrollPage, host::Component)

 public:
  Func<void, int> onPageChange;
  ScrollPageType scrollPageType = ScrollPageType::Horizontal;
  Ref<host::GameObject> pageToggle;
  float MoveTime = 0.3f;  // seconds
  // Where they are not set: the object's scroll area, its content, and a cell of the content's grid.
  Ref<host::ScrollRect> rect;
  Ref<host::RectTransform> content;
  float pagePerSize = 0;

  void Init();    // counts the pages anew
  void UnInit();  // destroys the toggles
  void SetPageCount(int count);
  void ResetToStart();
  void ScrollToPage(int page);
  int PageCount() const { return pageCount_; }
  int CurPageIndex() const { return curPageIndex_; }

  void OnBeginDrag(host::PointerEventData&) override { dragging_ = true; }
  void OnEndDrag(host::PointerEventData&) override;
  void Fields(host::FieldList& f) override;

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Start() override;
  void Update() override;
  void OnDisable() override;
  void OnCopied(const host::Copies& copies) override;
  void OnDestroyed() override;

 private:
  int Axis() const { return scrollPageType == ScrollPageType::Horizontal ? 0 : 1; }
  float PositionOf(int page) const;
  float Position() const;
  void Position(float position);
  void MakeToggles();
  void Select(int page);
  void GlideToNearest();

  std::vector<Ref<host::Toggle>> toggles_;
  int pageCount_ = 0, curPageIndex_ = 0;
  float from_ = 0, passed_ = 0;
  bool moving_ = false, dragging_ = false, areaDrags_ = false;
};
