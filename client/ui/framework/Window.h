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
// camera sees, so that it is there at once when it is shown again.
class Window : public host::Object {
  DESCRIBE(Window, host::Object)

 public:
  explicit Window(std::string resName) : ResName(std::move(resName)) {}

  const std::string ResName;  // the template
  std::any Data;              // for the owner

  host::GameObject* gameObject() const { return gameObject_; }
  void gameObject(host::GameObject* root) { gameObject_ = root; }
  host::Transform* Transform() const { return gameObject_ ? gameObject_->transform() : nullptr; }
  const std::string& Name() const override;  // the root's
  void Name(std::string_view name) override;

  bool Visible() const { return gameObject_ && visible_; }
  // False where there is nothing to show.
  bool Visible(bool visible);

  host::Canvas* Canvas() const;
  host::GraphicRaycaster* Raycaster() const;
  const std::vector<Ref<host::Canvas>>& AllChildCanvas() const;  // the root's own, too
  int PlaneDistanceOffset() const { return planeDistanceOffset_; }

  // Windows inside this one end with it.
  Window* ParentWindow() const { return parentWindow_; }
  const std::vector<Window*>& GetAllChildren() const { return childWindows_; }
  void AddChild(std::unique_ptr<Window> child);
  Window* GetChildWindow(std::string_view resName) const;
  void RemoveChild(Window* child);

  // The first object of that name, the root included.
  host::GameObject* GetCtrl(std::string_view name) const { return GetCtrl(gameObject_, name); }
  // "a,b,c": each is looked for below the one before.
  static host::GameObject* GetCtrl(host::GameObject* object, std::string_view names);

 protected:
  void OnDestroyed() override;

 private:
  Ref<host::GameObject> gameObject_;
  Ref<Window> parentWindow_;
  std::vector<Window*> childWindows_;
  mutable std::vector<Ref<host::Canvas>> childCanvas_;
  bool visible_ = true;
  int planeDistanceOffset_ = 0;  // how far it was pushed back to hide it
};

}  // namespace VlkGame
