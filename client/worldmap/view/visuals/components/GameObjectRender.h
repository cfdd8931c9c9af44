#pragma once
#include <map>
#include <optional>

#include "host/draw/Renderer.h"
#include "worldmap/view/visuals/GameObjectBindingPoint.h"
#include "worldmap/view/visuals/ResourceCopy.h"

namespace Velkin::BigSceneFx::View {

class GameObjectMaterialEffect;

// Shows one instance of a template. Transparency, colour and depth offset need a GameObjectMaterialEffect in the archetype.
class GameObjectRender : public IGameObjectRender {
  DESCRIBE_AS("Velkin.BigSceneFx.View.GameObjectRender", GameObjectRender, IGameObjectRender)

 public:
  host::GameObject* SceneObject() const { return _mainGo; }
  host::Transform* Transform() const { return _mainGo ? _mainGo->transform() : nullptr; }
  IBindingPoint* BindingPoint() const { return _parentBP; }  // what it is attached to
  const std::vector<Ref<host::Renderer>>& GetAllRenderers();
  void SetVisible(bool visible);

  // The components of its object and of the active ones below, whether or not it is shown just now.
  template <class T>
  void CollectActive(std::vector<Ref<T>>& found) const {
    found.clear();
    if (_mainGo) Collect(*_mainGo, false, found);
  }

  const std::string& Name() const override { return _name; }
  void Name(const std::string& name) override { _name = name; }
  const std::string& ResName() const override { return _resName; }
  void ResName(const std::string& name) override { _resName = name; }
  Vec3 Position() const override;
  void Position(const Vec3& position) override;
  Vec3 LocalPosition() const override;
  void LocalPosition(const Vec3& position) override;
  Quat Rotation() const override;
  void Rotation(const Quat& rotation) override;
  Quat LocalRotation() const override;
  void LocalRotation(const Quat& rotation) override;
  Vec3 Scale() const override;
  void Scale(const Vec3& scale) override;
  int Layer() const override { return _wanted.layer.value_or(-1); }
  // Before the load for the whole tree; after it only for the objects that draw.
  void Layer(int layer) override;
  bool Visible() const override { return _mainGo ? _mainGo->ActiveSelf() : _wanted.visible; }
  void Visible(bool visible) override { SetVisible(visible); }
  bool RenderVisible() const override { return _renderVisible; }
  void RenderVisible(bool visible) override;
  bool IsLoaded() const override { return bool(_mainGo); }

  // Its own until the next reload or destroy.
  IBindingPoint* GetBindingPoint(const std::string& name) override;
  void AttachTo(IBindingPoint* point) override;
  void Detach() override;
  void SetTransparent(float alpha) override;
  // Of the children that aren't there, only the last is remembered for the next load.
  void SetChildVisible(const std::string& childName, bool visible) override;
  void SetOpaque() override { SetTransparent(1); }
  void SetCanOverride(bool) override {}
  void SetCanFall(bool) override {}
  void SetCanFire(bool) override {}
  void SetResType(int) override {}
  void ChangeColor(const host::Color& color, float saturation) override;
  void SetZOffset(float offset) override;

  void Start() override;
  void Update() override;
  void OnLoad() override;
  void OnLoadRes() override;
  void OnDestroy(bool isReload) override;
  void OnEnterCacheState() override { SetVisible(false); }
  void OnExitCacheState() override { SetVisible(true); }

 protected:
  bool _autoCreateParent = false;  // the instance stands below an empty object, which is the render's own

 private:
  // What each instance gets when it comes, until the visual is destroyed.
  struct Wanted {
    std::optional<Vec3> position, localPosition, scale;
    std::optional<Quat> rotation, localRotation;
    std::optional<int> layer;
    bool visible = true, childVisible = true;
    std::string childName;
    float transparent = 1;
  };

  template <class T>
  static void Collect(const host::GameObject& object, bool inactiveToo, std::vector<Ref<T>>& found) {
    for (host::Component* component : object.Components().subspan(1))
      if (T* one = dynamic_cast<T*>(component)) found.emplace_back(one);
    for (host::Transform* child : object.transform()->Children())
      if (inactiveToo || child->gameObject()->ActiveSelf()) Collect(*child->gameObject(), inactiveToo, found);
  }
  void Place();
  void EnableRenderers() const;
  void LeaveParentPoint();
  GameObjectMaterialEffect* Effects(const char* operation) const;

  Resources::Copy::GameObjectResource _resObj;
  Ref<host::GameObject> _mainGo, _autoCreateParentGo;
  std::string _name, _resName;
  Wanted _wanted;
  bool _renderVisible = true;
  std::vector<Ref<host::Renderer>> _renderers;
  std::vector<Ref<host::GameObject>> _switchedChildren;  // that aren't as they came
  std::map<std::string, GameObjectBindingPoint> _cachedBindPoints;
  Ref<IBindingPoint> _parentBP;
};

}  // namespace Velkin::BigSceneFx::View
