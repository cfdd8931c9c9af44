/*
 * Passes calls on to the UIScrollRect that OnInit finds, and turns the nodes it hands back into
 * typed controls. The list holds the data and decides which node shows which entry; AddListener
 * supplies the step between, from untyped data and a node to the caller's types. Without a list,
 * changes do nothing and queries answer with 0, -1, false or null.
 */
#pragma once
#include "ui/framework/GameUIComponent.h"
#include "ui/framework/lists/UIScrollRect.h"
#include "ui/widgets/loading/LazyLoadInfo.h"

namespace VlkGame {

// Shows the data of a UIScrollRect, the parent of the control's node, on controls:
//
//   chat->AddListener<ChatLine, ChatItem>({this, &ChatUI::ShowLine});   // (data, control, index), its length
//   chat->AddData(line);
class GameTileLoop2 : public GameUIComponent {
 public:
  Action<> AdvancedTextFinish;  // the rich texts of the items can be shown
  bool IsAdvancedTextFinish = false;

  // Call it after OnInit, as without a list the action is dropped. There is one action for the
  // list, so a later call replaces the earlier one.
  template <class T, class U>
  void AddListener(Func<float, const Ptr<T>&, const Ptr<U>&, int> action) {
    UIScrollRect* list = ScrollRect();
    if (!list) return;
    list->OnUpdateItem = {this, [action](const ScrollData& data, GameObject* node, int index) -> float {
                            auto control = std::dynamic_pointer_cast<U>(ControlOf(node));
                            // A node that comes back for other data keeps its control. A new one
                            // is made only when the node has none or one of another type, and its
                            // event listeners are prepared once, before the action first sees it.
                            if (!control) {
                              control = GameUIComponent::Make<U>(node, nullptr, nullptr);
                              control->PrepareEventListener();
                            }
                            // The data is null if the entry holds something other than T, so an
                            // action for a list of mixed entries must check it. The returned
                            // length goes back to the list.
                            return action(data.As<T>(), control, index);
                          }};
  }
  void AddListenerUpdateToTopOrBottom(const Func<void, float>& action) {
    if (ScrollRect()) ScrollRect()->OnUpdateToTopOrBottom = action;
  }

  int DataCount() const { return ScrollRect() ? ScrollRect()->DataCount() : 0; }
  void AddData(const ScrollData& data) {
    With([&](UIScrollRect& list) { list.AddData(data); });
  }
  void Insert(int index, const ScrollData& data) {
    With([&](UIScrollRect& list) { list.Insert(index, data); });
  }
  void SetData(int index, const ScrollData& data) {
    With([&](UIScrollRect& list) { list.SetData(index, data); });
  }
  int GetDataIndex(const ScrollData& data) const { return ScrollRect() ? ScrollRect()->GetDataIndex(data) : -1; }
  void RemoveAt(int index) {
    With([&](UIScrollRect& list) { list.RemoveAt(index); });
  }
  void Remove(const ScrollData& data) {
    With([&](UIScrollRect& list) { list.Remove(data); });
  }
  void RemoveAll() {
    With([](UIScrollRect& list) { list.RemoveAll(); });
  }
  void RemoveAllOnlyData() {
    With([](UIScrollRect& list) { list.RemoveAllOnlyData(); });
  }
  void JumpTo(int index, const Func<void>& finish = {}) {
    With([&](UIScrollRect& list) { list.JumpTo(index, finish); });
  }
  void Refresh() {
    With([](UIScrollRect& list) { list.Refresh(); });
  }
  bool IsShowIndex(int index) const { return ScrollRect() && ScrollRect()->IsShowIndex(index); }
  GameObject* GetFirstObject() const { return ScrollRect() ? ScrollRect()->GetFirstObject() : nullptr; }

  // None where there is no such data, or where it is something else.
  template <class T>
  Ptr<T> GetData(int index) const {
    // The type is checked when the entry is read, so asking for the wrong T gives null and not a
    // wrong object.
    return ScrollRect() ? ScrollRect()->GetData(index).template As<T>() : nullptr;
  }
  template <class T>
  bool TryGetLastData(Ptr<T>& data) const {
    // Overwrites `data` even when it fails, then with null. An empty list asks for index -1.
    data = GetData<T>(DataCount() - 1);
    return data != nullptr;
  }
  void OnInit() override;
  void Dispose() override;
  using GameUIComponent::Dispose;

 private:
  void LoadImageFonts();
  void CheckImageFonts();
  UIScrollRect* ScrollRect() const { return scrollRect_; }
  static Ptr<GameUIComponent> ControlOf(GameObject* node);
  // Runs the change at once and only if there is a list, so the lambdas may capture the caller's
  // arguments by reference.
  template <class Do>
  void With(const Do& run) {
    if (scrollRect_) run(*scrollRect_);
  }
  Ref<UIScrollRect> scrollRect_;
  // Entries are addressed by index while they load, so none may be added or removed after the
  // requests have begun.
  std::vector<VkGUI::LazyLoadInfo<GameObject>> imageFonts_;  // one for each rich text of the template
};

}  // namespace VlkGame
