#pragma once
// A scroll area for long lists whose items differ in length. It keeps nodes only for what is in view, made from the
// content's child "Template", and its content is only as long as these: it moves along while the player scrolls.
#include <memory>
#include <optional>
#include <typeinfo>
#include <vector>

#include "host/canvas/RectTransform.h"
#include "host/canvas/ScrollRect.h"

namespace VlkGame {

// Something shared that a list shows. It is read back as the class that it was added as, or as a base of that.
class ScrollData {
 public:
  ScrollData() = default;
  template <class T>
  ScrollData(std::shared_ptr<T> object)
      : object_(std::move(object)), type_(&typeid(T)), throwIt_([](void* object) { throw static_cast<T*>(object); }) {}
  template <class T>
  std::shared_ptr<T> As() const {
    if (!object_) return nullptr;
    if (*type_ == typeid(T)) return std::static_pointer_cast<T>(object_);
    try {
      throwIt_(object_.get());  // a catch is what finds a base of a class that isn't known here
    } catch (T* base) {
      return {object_, base};
    } catch (...) {
    }
    return nullptr;
  }
  explicit operator bool() const { return object_ != nullptr; }
  bool operator==(const ScrollData& other) const { return object_ == other.object_; }

 private:
  std::shared_ptr<void> object_;
  const std::type_info* type_ = nullptr;
  void (*throwIt_)(void*) = nullptr;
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
  void OnCopied(const host::Copies& copies) override;
  host::Vec2 Overshoot(const host::Vec2& shift) const override;

 private:
  struct Item {
    Ref<host::RectTransform> node;
    ScrollData data;
    float length = 0, size = 0;  // as told, and of the node since
  };
  // Where the list stands: a row, and how much of it is out of view.
  struct Place {
    int index = 0;
    float hidden = 0;
  };
  int Axis() const { return Horizontal() ? 0 : 1; }
  float Factor() const { return Horizontal() ? -1.0f : 1.0f; }
  float ViewLength() const { return rectTransform()->Size()[Axis()]; }
  float Offset() const { return Content()->AnchoredPosition()[Axis()] * Factor(); }
  int End() const { return start_ + int(items_.size()); }  // behind the last row that is shown
  bool InView(const Item& item, float size) const;
  Place Here() const;
  Item Take();
  Item TakeFor(int index, std::vector<Item>& before);
  void Show(Item& item, int index, bool measureZero);
  void Changed(int index, int more);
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
  // items_[i] shows datas_[start_ + i], and the content is as long as all of them. Once data between them come or go, that no
  // longer holds until all is shown anew: in the next late update, from the place that rebuildAt_ tells.
  std::vector<Item> items_;
  int start_ = 0;
  std::optional<Place> rebuildAt_;
  bool shows_ = false, changed_ = false;  // a row is being shown; what it shows has changed meanwhile
  Ref<host::RectTransform> cache_;
  Ref<host::GameObject> prefab_;
};

}  // namespace VlkGame
