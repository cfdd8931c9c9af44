#pragma once
// The parts of a visual. They are started once and then serve one map object after another:
//
//   Start, NeedUpdate   { OnLoad ... OnLoadRes, OnPostLoad ... OnDestroy(true) before a reload, or OnDestroy(false) }
//
// After OnDestroy(false) a component must be ready for a new OnLoad. The render's comes after all others'.
#include <string>

#include "worldmap/view/ViewMath.h"
#include "worldmap/view/components/IComponent.h"

namespace Velkin::BigSceneFx::View {

class GameObjectRender;
class IGameObj;

class IGameObjectComponent : public IComponent<IGameObj> {
  DESCRIBE_AS("Velkin.BigSceneFx.View.IGameObjectComponent", IGameObjectComponent, IComponent<IGameObj>)

 public:
  IGameObj* Owner() const final { return owner_; }
  void Owner(IGameObj* owner) final { owner_ = owner; }
  bool Enable() const final { return enable_; }
  void Enable(bool enable) final { enable_ = enable; }
  bool LifeOver() const final { return false; }
  void OnDestroy() final {}

  void LateUpdate() override {}
  void Start() override {}
  // Only while it is enabled, and only where one of the archetype's components needs updates.
  void Update() override {}
  virtual void SetVisiable(bool /*visible*/) {}
  virtual bool NeedUpdate() const { return false; }
  virtual void OnLoad() {}
  virtual void OnLoadRes() {}
  virtual void OnPostLoad() {}
  virtual void OnPause() {}
  virtual void OnResume() {}
  virtual void OnDestroy(bool /*isReload*/) {}
  virtual void OnEnterCacheState() {}
  virtual void OnExitCacheState() {}

 protected:
  // Logs where the visual has none.
  GameObjectRender* RequireRender() const;

 private:
  IGameObj* owner_ = nullptr;
  bool enable_ = false;
};

// Something that visuals can follow.
class IBindingPoint : public host::Tracked {
 public:
  virtual ~IBindingPoint() = default;
  virtual Vec3 Position() const = 0;
  virtual Quat Rotation() const = 0;
  virtual void OnAttachEntity(IGameObj* obj) = 0;
  virtual void OnDetachEntity(IGameObj* obj) = 0;
};

class IRender : public IGameObjectComponent {
  DESCRIBE_AS("Velkin.BigSceneFx.View.IRender", IRender, IGameObjectComponent)
};

// Owns what is drawn. Everything may be set before that exists, and is applied when it comes. What a kind can't do throws.
class IGameObjectRender : public IRender {
  DESCRIBE_AS("Velkin.BigSceneFx.View.IGameObjectRender", IGameObjectRender, IRender)

 public:
  virtual const std::string& Name() const = 0;
  virtual void Name(const std::string& name) = 0;
  virtual const std::string& ResName() const = 0;
  virtual void ResName(const std::string& name) = 0;  // for the next load
  virtual Vec3 Position() const = 0;
  virtual void Position(const Vec3& position) = 0;
  virtual Vec3 LocalPosition() const = 0;
  virtual void LocalPosition(const Vec3& position) = 0;
  virtual Quat Rotation() const = 0;
  virtual void Rotation(const Quat& rotation) = 0;
  virtual Quat LocalRotation() const = 0;
  virtual void LocalRotation(const Quat& rotation) = 0;
  virtual Vec3 Scale() const = 0;
  virtual void Scale(const Vec3& scale) = 0;
  virtual int Layer() const = 0;  // -1: none was chosen
  virtual void Layer(int layer) = 0;
  virtual bool Visible() const = 0;
  virtual void Visible(bool visible) = 0;
  virtual bool RenderVisible() const = 0;  // off: it stays active, but only its particles are drawn
  virtual void RenderVisible(bool visible) = 0;
  virtual bool IsLoaded() const = 0;

  virtual IBindingPoint* GetBindingPoint(const std::string& name) = 0;
  virtual void AttachTo(IBindingPoint* point) = 0;
  virtual void Detach() = 0;
  virtual void SetTransparent(float alpha) = 0;
  virtual void SetChildVisible(const std::string& childName, bool visible) = 0;
  virtual void SetOpaque() = 0;
  virtual void SetCanOverride(bool can) = 0;
  virtual void SetCanFall(bool can) = 0;
  virtual void SetCanFire(bool can) = 0;
  virtual void SetResType(int resType) = 0;
  virtual void ChangeColor(const host::Color& color, float saturation) = 0;
  virtual void SetZOffset(float offset) = 0;
};

}  // namespace Velkin::BigSceneFx::View
