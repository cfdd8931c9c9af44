#include "worldmap/view/visuals/IGameObj.h"

#include "engine/core/D.h"

namespace Velkin::BigSceneFx::View {

int32_t IGameObjectArchetype::GetArchetypeHash() const {
  if (_typehash) return *_typehash;
  std::string names;
  for (const Type* type : compList) names += type->Name();
  return _typehash.emplace(int32_t(std::hash<std::string>()(names)));
}

void IGameObj::Init(int64_t key) {
  Key = key;
  BuildComponents();
}

void IGameObj::BuildComponents() {
  if (std::exchange(_componentsInited, true)) return;
  archetype.InitializeContainer(*this);
  for (int i = 0; i < ComponentCount(); ++i) {
    NeedUpdate |= At(i)->NeedUpdate();
    auto* render = dynamic_cast<IGameObjectRender*>(At(i));
    if (!render) continue;
    if (_render)
      VlkGame::D::Error("IGameObject发现多个IGameObjectRender: " + host::FullName(typeid(*_render)) + ", " +
                        host::FullName(typeid(*render)));
    _render = render;
  }
}

// False where a component or a callback has started another load, or ended the visual: the rest then hears nothing.
bool IGameObj::Tell(void (IGameObjectComponent::*hook)()) {
  uint32_t epoch = _epoch;
  for (int i = 0, count = ComponentCount(); i < std::min(count, ComponentCount()) && epoch == _epoch; ++i) (At(i)->*hook)();
  return epoch == _epoch;
}

// All hear of it, also where a map level that was missed in the cache starts a load: the render would stay hidden otherwise.
void IGameObj::ExitCacheState() {
  for (int i = 0; i < ComponentCount(); ++i) At(i)->OnExitCacheState();
}

void IGameObj::Load(bool reload, Callback callback) {
  EndsOnceLoaded = false;
  if (_state == LoadState::Loading && ResName() == _loadingRes) {
    if (!_onLoadResource) _onLoadResource = std::move(callback);
    return;
  }
  if (_state == LoadState::Loaded) {
    if (!reload && !NeedReload) {
      if (callback) callback(Handle);
      return;
    }
    // The render last, as ever: the others undo what they did to its object before it goes back.
    for (int i = 0; i < ComponentCount(); ++i)
      if (At(i) != _render) At(i)->OnDestroy(true);
    if (_render) _render->OnDestroy(true);
  }
  ++_epoch;
  _state = LoadState::Loading;
  _loadingRes = ResName();
  _onLoadResource = std::move(callback);
  NeedReload = false;
  std::shared_ptr<IGameObj> hold = weak_from_this().lock();
  Tell(&IGameObjectComponent::OnLoad);
}

void IGameObj::CompleteLoadResource() {
  if (Tell(&IGameObjectComponent::OnLoadRes)) OnPostLoad();
}

void IGameObj::OnPostLoad() {
  if (!Tell(&IGameObjectComponent::OnPostLoad)) return;
  _state = LoadState::Loaded;
  if (Callback callback = _onLoadResource) callback(Handle);
}

void IGameObj::Destroy() {
  ++_epoch;
  for (int i = ComponentCount() - 1; i >= archetype.Count(); --i) At(i)->OnDestroy(false);
  RemoveDynamicComponents();
  for (int i = 0; i < ComponentCount(); ++i)
    if (At(i) != _render) At(i)->OnDestroy(false);
  if (_render) _render->OnDestroy(false);
  _state = LoadState::Destroyed;
}

void IGameObj::CatchUp(IGameObjectComponent& added) const {
  added.Start();
  if (!IsLoaded()) return;
  added.OnLoadRes();
  added.OnPostLoad();
}

void IGameObj::RemoveComponent(IGameObjectComponent* com) {
  for (int i = archetype.Count(); i < ComponentCount(); ++i) {
    if (At(i) != com) continue;
    com->OnDestroy(false);
    return DelComponent(com);
  }
}

}  // namespace Velkin::BigSceneFx::View
