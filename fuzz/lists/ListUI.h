#pragma once
// A screen with one control of many rows, as the history asks it.
#include "fuzz/ScreenHistory.h"
#include "fuzz/lists/Rows.h"
#include "ui/framework/UIControllerList.h"
#include "ui/framework/VlkGuiExtensions.h"

namespace Lists {

class ListUI : public UILogicBase {
 public:
  virtual void Fill() = 0;
  // One row more, less or otherwise.
  virtual void Added(int /*at*/) { Fill(); }
  virtual void Removed(int /*at*/) { Fill(); }
  virtual void Changed(int /*at*/) { Fill(); }
  virtual void Folded(int at) { Changed(at); }
  // A row shrinks away, and is there until `gone`. False where the list can't do that.
  virtual bool RemoveSlowly(int /*at*/, const Func<void>& /*gone*/) { return false; }
  virtual void ScrollTo(int row) = 0;
  virtual void Place(int row) = 0;  // at the start of the view, as far as there are rows

  virtual GameUIComponent& List() = 0;
  virtual bool Shows(const Row& row) const { return row.length != 0; }  // or it is folded away
  virtual bool Complete() { return true; }                              // or there are rows to come
  virtual bool Whole() const { return true; }                           // its content is as long as all rows
  virtual bool Recycles() const { return true; }                        // it has only the rows in view
  virtual bool Tells() const { return false; }                          // of a pull beyond its start
  virtual bool Glides() const { return false; }                         // to a page
  virtual bool Steady() const { return true; }                          // it knows how long rows are before they show

  virtual bool Backwards() const { return false; }  // upward, or to the left
  virtual bool Runs() const { return true; }        // its rows follow each other in a scroll area
  virtual int Middle() const { return 0; }          // of a carousel
  virtual string Wrong(bool /*atRest*/) { return ""; }

  host::ScrollRect& Scroll() { return *List().gameObject->GetComponentInParent<host::ScrollRect>(); }
  int Axis() { return Scroll().Vertical() ? 1 : 0; }
  void OnShow(const std::any& param) override {
    UILogicBase::OnShow(param);
    Fill();
  }
};
inline void SetLength(RectTransform* node, int axis, const Row& row) {
  if (row.length >= 0) node->SetSize(axis, float(row.length));
}
inline void ShowAt(GameObject* node, int index) {
  static_cast<Item&>(*VlkGuiExtensions::ToGameUIComponent(node)).Show(*rows.at(size_t(index)));
}

// Their templates, by name.
extern const ScreenHistory::Files kScreens;

}  // namespace Lists
