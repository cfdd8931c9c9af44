#pragma once
#include <any>
#include <memory>
#include <string>
#include <vector>

#include "host/canvas/Canvas.h"
#include "host/objects/GameObject.h"

namespace host {
class GraphicRaycaster;
}

namespace VlkGame {

// Something that shows one instance of a template on a canvas. A hidden one stays active and stands behind what the
// camera sees, so that it is there at once when it is shown again. What is heard or seen beyond it is switched off meanwhile
// (host::kOnlyOnShow).
class Window : public host::Object {
  DESCRIBE(Window, host::Object)

 public:
  // Stands on the root, and knows whether it shows.
  class Params : public host::Component {
    DESCRIBE_AS("VlkGame.Window.Params", Params, host::Component)

   public:
    bool Visible = true;
  };

  explicit Window(std::string resName = {}) : ResName(std::move(resName)) {}
  // A window inside another one leaves it.
  static void Destroy(Window* window) { host::DestroyNow(window); }

  std::string ResName;  // the template

  // For the owner.
  const std::any& Data() const { return data_; }
  void Data(std::any data) { SetData(std::move(data)); }
  virtual void SetData(std::any data) { data_ = std::move(data); }
  bool Enable() const { return GetEnable(); }
  void Enable(bool enable) { SetEnable(enable); }
  virtual bool GetEnable() const { return enable_; }
  virtual void SetEnable(bool enable) { enable_ = enable; }
  virtual void OnReset() {}
  virtual void PostInit() {}

  // The hot-update half pushes and pops; the last one has the focus.
  static std::vector<Ref<Window>> mFocusWindowStack;
  static Window* FocusWindow() { return mFocusWindowStack.empty() ? nullptr : mFocusWindowStack.back().get(); }
  static bool HasFocusWindow() { return FocusWindow() && FocusWindow()->Visible(); }

  host::GameObject* gameObject() const { return gameObject_; }
  void gameObject(host::GameObject* root);
  host::Transform* Transform() const { return gameObject_ ? gameObject_->transform() : nullptr; }
  const std::string& Name() const override;  // the root's
  void Name(std::string_view name) override;

  bool Visible() const { return GetVisible(); }
  void Visible(bool visible) { HandleVisible(visible); }
  bool GetVisible() const { return gameObject_ && params_ && params_->Visible; }
  virtual void HandleVisible(bool visible) { SetVisible(visible); }
  // False where there is nothing to show.
  virtual bool SetVisible(bool visible);
  void SetUIVisibleForPreload(bool visible) { SetVisible(visible); }
  bool LocalVisible() const { return gameObject_ && gameObject_->ActiveSelf(); }

  host::Canvas* Canvas() const;
  host::Canvas* UIPanel() const { return Canvas(); }
  host::GraphicRaycaster* Raycaster() const;
  const std::vector<Ref<host::Canvas>>& AllChildCanvas() const;  // the root's own, too; as first found
  int PlaneDistanceOffset() const { return planeDistanceOffset_; }

  // Windows inside this one end with it.
  Window* ParentWindow() const { return parentWindow_; }
  const std::vector<Window*>& GetAllChildren() const { return childWindows_; }
  void AddChild(std::unique_ptr<Window> child);
  Window* GetChildWindow(std::string_view resName) const;
  Window* GetChildWindow(int index) const;  // none where there is no such one
  int ChildCount() const { return int(childWindows_.size()); }
  void RemoveChild(Window* child);
  void RemoveChild(std::string_view resName) { RemoveChild(GetChildWindow(resName)); }
  void RemoveChild(int index) { RemoveChild(GetChildWindow(index)); }
  virtual void ClearAllChildren();

  // The first object of that name, the root included.
  host::GameObject* GetCtrl(std::string_view name, const Window* parent = nullptr) const;
  // "a,b,c": each is looked for below the one before.
  static host::GameObject* GetCtrl(host::GameObject* object, std::string_view names);

 protected:
  virtual void TellParts();  // whether it shows
  void OnDestroyed() override;

 private:
  Ref<host::GameObject> gameObject_;
  Ref<Params> params_;
  std::any data_;
  Ref<Window> parentWindow_;
  std::vector<Window*> childWindows_;
  mutable std::vector<Ref<host::Canvas>> childCanvas_;
  bool enable_ = true;
  int planeDistanceOffset_ = 0;  // how far it was pushed back to hide it
};

}  // namespace VlkGame
