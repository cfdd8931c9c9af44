#pragma once
#include <optional>
#include <vector>

#include "host/animation/Tween.h"
#include "host/draw/Renderer.h"
#include "host/objects/GameObject.h"
#include "resources/handles/ObjectRes.h"

namespace SlgGame {

class MaterialEffectComponent;
struct MaterialEffectParameterInfo;

// Holds one instance of a template, and takes every wish at any time: what is set before the instance is there is kept, and
// done when it comes.
//
//   GameObjectRes house("House.prefab");
//   house.position({10, 0, 4});
//   house.SetTransparent(0.5f);
//   house.Load();
class GameObjectRes : public ObjectRes {
 public:
  using Vec3 = host::Vec3;
  using Quat = host::Quat;

  explicit GameObjectRes(const std::string& name = {});
  ~GameObjectRes() override;
  void NeedInstantiate(bool) = delete;

  // How the instance came, before anything was done to it.
  Vec3 originalPos{0}, originalScale{1};
  Quat originalRot{1, 0, 0, 0};

  // Whether what is set on a living instance is done to the next one too.
  bool KeepTransformValue = true;
  host::Transform* parent() const { return _parent.value; }
  void parent(host::Transform* parent);  // keeps the place in the world
  void SetParent(host::Transform* p) { parent(p); }
  Vec3 position() const;
  void position(const Vec3& position);
  Vec3 localPosition() const;
  void localPosition(const Vec3& position);
  Vec3 localScale() const;
  void localScale(const Vec3& scale);
  Quat localRotation() const;
  void localRotation(const Quat& rotation);
  Quat rotation() const;
  void rotation(const Quat& rotation);
  bool Active() const;
  void Active(bool active);  // once set, the same again does nothing
  void SetActive(bool active) { Active(active); }
  int layer() const { return _layer.value; }
  void layer(int layer);
  bool setLayerRecursion = false;
  void ResetLayerSetting();
  void LookAt(host::Transform* target);

  host::GameObject* GameObject() const { return _gameobject; }
  // Takes over an object that is there already. Its owner stays the same.
  void GameObject(host::GameObject* gameObject);
  host::Transform* Transform() const { return _gameobject ? _gameobject->transform() : nullptr; }

  // None while there is no instance.
  template <class T>
  T* AddComponent() {
    return Shown() ? Shown()->AddComponent<T>() : nullptr;
  }
  template <class T>
  T* GetComponent() const {
    return Shown() ? Shown()->GetComponent<T>() : nullptr;
  }
  template <class T>
  std::vector<T*> GetComponentsInChildren(bool includeInactive) const {
    return Shown() ? Shown()->GetComponentsInChildren<T>(includeInactive) : std::vector<T*>();
  }

  // The lit surfaces of the first renderer. Everybody who shows the same material transparent shares one.
  void SetTransparent(float alpha);
  void SetOpaque();

  int SortingOrder = 0;  // of all renderers of every instance; 0 leaves theirs
  // Those that were there at the first call.
  const std::vector<Ref<host::Renderer>>& GetAllRenderers(bool includeInactive);
  void SetAllRenderEnable(bool enable, bool includeInactive);
  // These two only for the instance that is there.
  void SetAllRenderLayer(int layer, bool includeInactive);
  void SetAllRenderOrder(int order, bool includeInactive);

  // To one scale on all axes, in so many seconds.
  void RunTweenScale(float scale, float duration);

  // Before everything else while the player drags it.
  bool DragableState() const { return _isDragableState; }
  void DragableState(bool drag);

  // Changes on copies of the instance's materials, until they are cleared or the instance goes.
  void AddMaterialEffect(MaterialEffectParameterInfo& effInfo);
  void AddShaderKeyWordEffect(const std::string& keyword, bool isEnable, const std::string& tag, const std::string& excludeNameKey);
  void ChangeColor(const host::Color& color);
  void SetZOffset(float offset);
  void ClearMaterialEffect();

  std::string GetDebugString() const;

 protected:
  void DestroyImpl() override;
  void OnLoadRes(const std::string& name) override;
  // Shown, ordered and coloured as the instance came. Nothing is left of a look that it was to get.
  void RestoreLook();

 private:
  // A value, and whether the next instance gets it.
  template <class T>
  struct Kept {
    T value;
    bool cached = false;
  };
  template <class T, class Thing, class Value, class Do>
  void Set(Kept<T>& kept, const Value& value, Thing* thing, Do apply) {
    kept.value = value;
    if (thing) apply(*thing);
    kept.cached = thing ? KeepTransformValue : true;
  }
  host::GameObject* Shown() const { return IsLoaded() ? _gameobject.get() : nullptr; }
  host::Renderer* FirstRenderer() const;  // also of an instance that shows later
  MaterialEffectComponent& Effects();
  void ReplaceLit(host::Renderer& renderer, const std::function<host::Material*(host::Material&)>& replace);

  Ref<host::GameObject> _gameobject;
  Kept<Ref<host::Transform>> _parent;
  Kept<Vec3> _position{Vec3(0)}, _localPosition{Vec3(0)}, _localScale{Vec3(1)};
  Kept<Quat> _localRotation{Quat(1, 0, 0, 0)}, _rotation{Quat(1, 0, 0, 0)};
  Kept<std::optional<bool>> _activeSelf;
  Kept<int> _layer{0};

  // For the next instance alone.
  struct ScaleTween {
    float scale = 1, duration = 0;
  };
  Ref<host::Transform> _lookAtTargetCache;
  std::optional<ScaleTween> _twScaleCache;
  host::Tween scaleTween_;
  bool _needSetTransparent = false, _needSetOpaque = false, _needSetAllRender = false;
  float _alphaCache = 1;
  bool _setAllRendersEnable = false, _setRendersIncludeInactive = false;

  std::optional<std::vector<Ref<host::Renderer>>> _allRendersCache;
  // How the instance was before it was changed: so its next user gets it. The first three are in the order of that list.
  std::vector<int> enabledBefore_, orderBefore_, layerBefore_;
  struct Recoloured {
    Ref<host::Renderer> renderer;
    std::vector<Ref<host::Material>> before;
  };
  std::vector<Recoloured> recoloured_;
  std::unique_ptr<MaterialEffectComponent> _materailEffect;
  bool _isDragableState = false;
};

}  // namespace SlgGame
