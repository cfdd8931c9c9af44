#pragma once
// A scroll area for long lists whose items differ in length. It keeps nodes only for what is in view, made from the
// content's child "Template", and its content is only as long as these: it moves along while the player scrolls.
#include <memory>
#include <typeinfo>
#include <vector>

#include "host/canvas/RectTransform.h"
#include "host/canvas/ScrollRect.h"

namespace VlkGame {

// Something shared that a list shows. It is read back as the type that it was added as.
class ScrollData {
 public:
  ScrollData() = default;
  template <class T>
  ScrollData(std::shared_ptr<T> object) : object_(std::move(object)), type_(&typeid(T)) {}
  template <class T>
  std::shared_ptr<T> As() const {
    return type_ && *type_ == typeid(T) ? std::static_pointer_cast<T>(object_) : nullptr;
  }
  explicit operator bool() const { return object_ != nullptr; }
  bool operator==(const ScrollData& other) const { return object_ == other.object_; }

 private:
  std::shared_ptr<void> object_;
  const std::type_info* type_ = nullptr;
};

class UIScrollRect : public host::ScrollRect {
  DESCRIBE(UIScrollRect, host::ScrollRect)

 public:
  // Shows data on a node. The result is the node's length; below 0 it is measured.
  Func<float, const ScrollData&, host::GameObject*, int> OnUpdateItem;
  // Pulled beyond the first item (0), or at the end of the last one (1).
  Func<void, float> OnUpdateToTopOrBottom;
  // Called once, when a jump has filled the view. JumpTo sets it.
  Func<void> JumpFinishCallback;

  int DataCount() const { return int(datas_.size()); }
  void AddData(const ScrollData& data) { Insert(DataCount(), data); }
  void Insert(int index, const ScrollData& data);
  void SetData(int index, const ScrollData& data);
  ScrollData GetData(int index) const;             // none outside
  int GetDataIndex(const ScrollData& data) const;  // -1 where it is not there
  void RemoveAt(int index);                        // the first or the last one for places outside
  void Remove(const ScrollData& data);
  void RemoveAll();
  void RemoveAllOnlyData() { datas_.clear(); }  // until the next change the nodes stay

  // Shows the item at the start of the view, or as near as there is data. `finish` is called once it stands there.
  void JumpTo(int index, const Func<void>& finish = {});
  void Refresh();
  bool TrySetDirty(int index);  // false where the item has no node
  void UpdateIndex() {}         // the list keeps its place by itself
  bool IsShowIndex(int index) const;
  host::GameObject* GetFirstObject() const { return items_.empty() || !items_[0].node ? nullptr : items_[0].node->gameObject(); }
  void Fields(host::FieldList& f) override;

 protected:
  void Awake() override;
  void Start() override;
  void LateUpdate() override;
  host::Vec2 Overshoot(const host::Vec2& shift) const override;

 private:
  struct Item {
    Ref<host::RectTransform> node;
    ScrollData data;
    float length = 0, size = 0;  // as told, and of the node since
  };
  int Axis() const { return Horizontal() ? 0 : 1; }
  float Factor() const { return Horizontal() ? -1.0f : 1.0f; }
  float ViewLength() const { return rectTransform()->Size()[Axis()]; }
  float Offset() const { return Content()->AnchoredPosition()[Axis()] * Factor(); }
  bool InView(const Item& item, float size) const;
  Item Take();
  void TakeFor(int index, size_t place, size_t used);
  void Show(Item& item, int index, bool measureZero);
  void Changed(int index, int count);
  void StartAt(int index);
  void Stay();
  void Rebuild();
  void Scrolled(host::Vec2);
  void Add(bool atStart);
  void Lengthen(float atStart, float atEnd);
  float SizeOf(const Item& item) const { return item.node ? item.node->Size()[Axis()] : item.size; }
  void LayOut();
  void FollowSizes();

  std::vector<ScrollData> datas_;
  std::vector<Item> items_;  // in the order of the data from start_ to end_
  int start_ = 0, end_ = 0;
  bool dirty_ = false;
  float offset_ = 0;  // how much of the first item is out of view when they are shown anew
  Ref<host::RectTransform> cache_;
  Ref<host::GameObject> prefab_;
};

}  // namespace VlkGame
