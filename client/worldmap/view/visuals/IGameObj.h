#pragma once
// One visual of the map: components around a render. The map's code holds it by a handle and asks VF; IGameObjMgr makes and
// keeps it. What it is asked before its resource has come is applied then.
#include <span>

#include "host/base/Action.h"
#include "resources/IResourceManager.h"
#include "worldmap/view/components/Archetype.h"
#include "worldmap/view/visuals/IGameObjectComponent.h"
#include "worldmap/view/visuals/LinePoints.h"

namespace host {
class GameObject;
}
namespace SlgGame {
struct MaterialEffectParameterInfo;
}

namespace Velkin::BigSceneFx::View {

class IAnimation;
class MapLodFSMParam;

class IGameObjectArchetype : public Archetype<IGameObj> {
 public:
  IGameObjectArchetype() = default;
  explicit IGameObjectArchetype(const Types& types) { AppendTypes(types); }
  std::unique_ptr<Archetype<IGameObj>> Instantiate() const override { return std::make_unique<IGameObjectArchetype>(); }
  // Equal for the same classes in the same order, as they were when it was first asked for.
  int32_t GetArchetypeHash() const;

 private:
  mutable std::optional<int32_t> _typehash;
};

class IGameObj : public ArchetypeComponentContainer<IGameObj, IGameObjectArchetype>, public std::enable_shared_from_this<IGameObj> {
 public:
  enum class LoadState : int32_t { None, Loading, Loaded, Destroyed };
  using Callback = Func<void, int>;  // gets the handle

  explicit IGameObj(const IGameObjectArchetype& archetype) : ArchetypeComponentContainer(archetype) {}
  void Init(int64_t key);
  void BuildComponents();

  int64_t Key = 0;
  std::string Name;  // for error messages
  int Handle = 0;
  float CacheTime = 0;
  float DelayDestroyTime = 0;  // seconds in the cache; 0: it is never cached
  bool NeedUpdate = false, NeedReload = false;
  int UpdateListIndex = -1;
  bool EndsOnceLoaded = false;  // its owner left it while it was loading, and waits for the callback to end it

  int Version() const { return _version; }  // of the data that it shows; its owner's to set
  void Version(int version) { _version = version; }
  const Callback& OnLoadResource() const { return _onLoadResource; }
  void OnLoadResource(Callback callback) { _onLoadResource = std::move(callback); }
  Resources::LoadPriority LoadPriority() const { return _loadPriority; }
  void LoadPriority(Resources::LoadPriority priority) { _loadPriority = priority; }
  IGameObjectRender* Render() const { return _render; }

  // Calls back at once where there is nothing to load. While the same resource is loading, the first callback counts.
  void Load(bool reload, Callback callback);
  void CompleteLoadResource();  // for the render
  void OnPostLoad();
  bool IsLoaded() const { return _render && _render->IsLoaded(); }
  bool IsLoading() const { return _state == LoadState::Loading; }
  void Pause() { Tell(&IGameObjectComponent::OnPause); }
  void Resume() { Tell(&IGameObjectComponent::OnResume); }
  void EnterCacheState() { Tell(&IGameObjectComponent::OnEnterCacheState); }
  void ExitCacheState();
  void Destroy();  // the archetype's components stay, for the next use

  // One beyond the archetype's. It catches up with a load that it missed.
  using ArchetypeComponentContainer::AddComponent;
  template <class T>
  T* AddComponent() {
    T* added = ArchetypeComponentContainer::AddComponent<T>();
    CatchUp(*added);
    return added;
  }
  // Neither takes out one of the archetype's.
  void RemoveComponent(IGameObjectComponent* com);
  template <class T>
  void RemoveComponent() {
    for (int i = ComponentCount() - 1; i >= archetype.Count(); --i)
      if (T* found = dynamic_cast<T*>(At(i))) return RemoveComponent(found);
  }

  // These go to the render; without one they do nothing.
  const std::string& ResName() const;
  void ResName(const std::string& name);  // another one makes the next Load reload
  Vec3 Position() const;
  void Position(const Vec3& position);
  Vec3 LocalPosition() const;
  void LocalPosition(const Vec3& position);
  Quat Rotation() const;
  void Rotation(const Quat& rotation);
  Quat LocalRotation() const;
  void LocalRotation(const Quat& rotation);
  Vec3 Euler() const { return host::ToEuler(Rotation()); }
  void Euler(const Vec3& degrees) { Rotation(host::FromEuler(degrees)); }
  Vec3 Scale() const;
  void Scale(const Vec3& scale);
  bool Visible() const { return _render && _render->Visible(); }
  void Visible(bool visible);
  bool RenderVisible() const { return _render && _render->RenderVisible(); }
  void RenderVisible(bool visible);
  int Layer() const { return _render ? _render->Layer() : 0; }
  void Layer(int layer);
  host::GameObject* TryGetGameObject() const;
  IBindingPoint* GetBindingPoint(const std::string& name) const;
  void AttachTo(IGameObj& target);
  void AttachTo(IBindingPoint* target);
  void Detach();
  void SetTransparent(float alpha);
  void SetOpaque();
  void SetChildVisible(const std::string& child, bool visible);
  void SetCanOverride(bool can);
  void SetCanFall(bool can);
  void SetCanFire(bool can);
  void SetResType(int resType);
  void ChangeColor(const host::Color& color, float saturation);
  void SetZOffset(float offset);

  // These need a component of the archetype, and log where it is missing.
  void SetClickInfo(int dataType, int64_t id1, int64_t id2);
  void SetMapLodFSMParam(MapLodFSMParam* param);
  void SetMapLodFSM(bool enable);
  virtual void OnMapLodChanged(int lod);  // silent
  IAnimation* GetAnimationInterface() const;
  void PlayParticle();
  void SetParticleSpeed(float speed);
  void SetLineVisiable(bool visible);
  void SetLinePositions(LinePoints posList, bool duplicate, const std::vector<bool>& ignoreHeight,
                        const std::vector<int>& segmentIndexs, float midPathOffset);
  void SetLinePositions(RoutePoints posList, bool duplicate, bool isSegment, float midPathOffset);
  void SetLineCenterPositions(const Vec3& pos);
  void FadeIn(float duration);
  void FadeOut(float duration);  // hides it at the end

  // These add their component on first use.
  void DoMove(const Vec3& endValue, float duration, Func<void> complete);
  void DoLocalMove(const Vec3& endValue, float duration, Func<void> complete);
  void DoRotation(const Vec3& endValue, float duration, Func<void> complete);
  void DoLocalRotation(const Vec3& endValue, float duration, Func<void> complete);
  void DoScale(const Vec3& endValue, float duration, Func<void> complete);
  void DoJump(const Vec3& endValue, float jumpPower, int numJumps, float duration, Func<void> complete);
  void AddMaterialEffect(const SlgGame::MaterialEffectParameterInfo& effInfo);
  void ClearMaterialEffect(bool destroyComponent);

 private:
  IGameObjectComponent* At(int index) const { return static_cast<IGameObjectComponent*>(mListComponent[size_t(index)].get()); }
  bool Tell(void (IGameObjectComponent::*hook)());
  void CatchUp(IGameObjectComponent& added) const;
  template <class T>
  T* Require(const char* operation) const;
  template <class T>
  T* GetOrAdd();

  int _version = -1;
  Callback _onLoadResource;
  Resources::LoadPriority _loadPriority = Resources::LoadPriority::Default;
  IGameObjectRender* _render = nullptr;
  LoadState _state = LoadState::None;
  std::string _loadingRes;
  uint32_t _epoch = 0;  // goes up with each load and each destroy
  bool _componentsInited = false;
};

}  // namespace Velkin::BigSceneFx::View
