#pragma once
#include "host/canvas/ScrollRect.h"

// Stands on a scroll area that lies in one that scrolls the other way. A drag belongs to the one along which it begins.
class ScrollRectDragAdapter : public host::Component,
                              public host::IBeginDragHandler,
                              public host::IDragHandler,
                              public host::IEndDragHandler {
  DESCRIBE(ScrollRectDragAdapter, host::Component)

 public:
  Ref<host::ScrollRect> parentScrollRect;

  void OnBeginDrag(host::PointerEventData& data) override;
  void OnDrag(host::PointerEventData& data) override;
  void OnEndDrag(host::PointerEventData& data) override;
  void Fields(host::FieldList& f) override { f("parentScrollRect", parentScrollRect); }

 protected:
  void Awake() override;
  void Start() override;
  void OnDisable() override;
  void OnCopied(const host::Copies& copies) override;

 private:
  host::ScrollRect* Owner() const;
  Ref<host::ScrollRect> childScrollRect;
  bool isTranferDrag = false, isValid = false;
  int pointer_ = 0;
  bool holdsChild_ = false;  // has switched it off for a drag
};
