/*
 * Ties an entity to a scene object that comes later, through go. The setters store each value and
 * pass it on only while the object is there; OnLoadRes replays what was stored, lists the
 * renderers and settles the layers. OnDestroy goes the other way: it saves the place, gives back
 * layers and materials, releases the bind points and only then lets go of the object. Material
 * copies are made on demand, with the originals kept beside them so that the renderers can get
 * them back.
 */
#include "scene/entities/VlkEntityGameObject.h"

#include "host/animation/SkinnedMeshRenderer.h"
#include "host/draw/MeshRenderer.h"
#include "host/particles/TrailRenderer.h"
#include "scene/base/GameObjectUtils.h"
#include "scene/base/Services.h"

using Velkin::Scene::Utils::GameObjectUtils;

namespace Velkin::Entities {

namespace {

// A null material gives a null copy, so the slots keep their numbers.
VlkEntityGameObject::MaterialList CopiesOf(const VlkEntityGameObject::MaterialList& materials) {
  VlkEntityGameObject::MaterialList copies;
  for (const auto& material : materials) copies.emplace_back(material ? material->Clone() : nullptr);
  return copies;
}

}  // namespace

// A null renderer gives false.
bool IsMeshOrSkin(const host::Renderer* renderer) {
  return dynamic_cast<const host::MeshRenderer*>(renderer) || dynamic_cast<const host::SkinnedMeshRenderer*>(renderer);
}

void ClearTrails(host::GameObject* object) {
  if (!object) return;
  for (auto* trail : object->GetComponentsInChildren<host::TrailRenderer>(true)) trail->Clear();
}

void VlkEntityGameObject::GameObjectBindingPoint::Release() {
  // Both places are read before Transform is cleared, because the getters switch to the stored
  // values as soon as it is null.
  lastPosition_ = Position();
  lastRotation_ = Rotation();
  Transform = nullptr;
}

void VlkEntityGameObject::GameObjectBindingPoint::OnAttachEntity(IEntity* entity) {
  OnDetachEntity(entity);
  attachedEntites.emplace_back(entity);
}

void VlkEntityGameObject::GameObjectBindingPoint::OnDetachEntity(IEntity* entity) {
  std::erase_if(attachedEntites, [&](const Ref<IEntity>& one) { return !one || one.get() == entity; });
}

host::GameObject* VlkEntityGameObject::Of(const IEntity* entity) {
  auto* component = ComponentOf<VlkEntityGameObject>(entity);
  return component ? component->GameObject() : nullptr;
}

void VlkEntityGameObject::Start() {
  // Has to stand before OnLoad, as this is how go reports that the object has come.
  go.OnResLoaded = {Entity(), &IEntity::CompleteLoadResource};
  Enable(true);
}

void VlkEntityGameObject::OnLoad() {
  const std::string name = Entity()->Name();
  go.Name(name);
  go.Priority = Entity()->LoadPriority();
  if (go.ResStatus() == Resources::ResStatus::ERROR) go.Reload();  // it may have come meanwhile
  else go.Load();
  // No name is never answered, and neither is one that no bundle has, which is logged.
  if (!name.empty() && (go.ResStatus() != Resources::ResStatus::WAIT || Scenes::Base::TheResources()->HasAsset(name))) return;
  go.SetGameObject(nullptr);
  Entity()->CompleteLoadResource();
}

void VlkEntityGameObject::OnLoadRes() {
  renderers.clear();
  mOriLayers.clear();
  host::GameObject* object = GameObject();
  if (!object) return;
  // Placed before it wakes: its particles and trails start where it stands.
  if (parentBP) {
    // Takes the local position and rotation, where the other branch takes those in the world.
    AttachTo(parentBP);
  } else {
    SetRotation(mRotation);
    SetPos(mPos);
    SetScale(mScale);
  }
  SetVisible(mVisible);
  resLayer = object->Layer();
  // A layer given through InitLayer wins over the object's own.
  if (!isSetInitLayer) initLayer = resLayer;
  for (auto* renderer : object->GetComponentsInChildren<host::Renderer>(true)) {
    renderer->Enabled(renderVisible);
    renderers.emplace_back(renderer);
    // Has the same index as in renderers, which ResetLayer relies on. Read before InitializeLayer
    // may put the whole tree on another layer.
    mOriLayers.push_back(renderer->gameObject()->Layer());
  }
  ClearRendererMaterials();  // somebody may have asked while there were no renderers
  InitializeLayer();
}

void VlkEntityGameObject::InitializeLayer() {
  // If no layer was asked for, the object's own is adopted and the tree stays as it is. After
  // Layer(8) before the load, the whole tree goes to 8 here.
  if (!std::exchange(isLayerSet, true)) layer = GameObject()->Layer();
  else if (layer >= 0) GameObjectUtils::SetLayer(GameObject(), layer);
}

void VlkEntityGameObject::OnDestroy() {
  // The entity still answers with its last place, and a reload goes on there.
  mPos = GetPos();
  mRotation = GetRotation();
  mScale = GetScale();
  // Turns the renderers on again, so that the object doesn't go back with hidden ones.
  RenderVisible(true);
  // Makes ResetLayer give each renderer the layer it came with, instead of initLayer.
  isSetInitLayer = false;
  ResetLayer();
  // ResetLayer has just put the root on initLayer, which may have been asked for, so the root's
  // own layer has to follow it.
  if (IsLoaded()) GameObject()->Layer(resLayer);
  ClearRendererMaterials();
  // The object may be somebody else's next.
  for (auto& [name, point] : cachedBindPoints) point->Release();
  renderers.clear();
  mOriLayers.clear();
  go.Destroy();
  cachedBindPoints.clear();
}

void VlkEntityGameObject::Update() {
  for (auto& [name, point] : cachedBindPoints) {
    if (!point->Transform) continue;
    for (IEntity* entity : point->attachedEntites) {
      if (!entity) continue;
      entity->Position(point->Position());
      entity->Rotation(point->Rotation());
      // These entities don't hang below the transform, so they get its scale in the world, and
      // their own is overwritten each frame.
      entity->Scale(point->Transform->LossyScale());
    }
  }
}

void VlkEntityGameObject::SetPos(const Vec3& position) {
  mPos = position;
  if (IsLoaded()) go.Transform()->Position(position);
}

void VlkEntityGameObject::SetLocalPos(const Vec3& position) {
  mLocalPos = position;
  if (IsLoaded()) go.Transform()->LocalPosition(position);
}

void VlkEntityGameObject::SetRotation(const Quat& rotation) {
  mRotation = rotation;
  if (IsLoaded()) go.Transform()->Rotation(rotation);
}

void VlkEntityGameObject::SetLocalRotation(const Quat& rotation) {
  mLocalRotation = rotation;
  if (IsLoaded()) go.Transform()->LocalRotation(rotation);
}

void VlkEntityGameObject::SetScale(const Vec3& scale) {
  mScale = scale;
  if (IsLoaded()) go.Transform()->LocalScale(scale);
}

void VlkEntityGameObject::SetVisible(bool visible) {
  mVisible = visible;
  if (IsLoaded()) GameObject()->SetActive(visible);
}

void VlkEntityGameObject::RenderVisible(bool visible) {
  // Before the load there are no renderers to switch; the flag is kept and OnLoadRes applies it.
  if (std::exchange(renderVisible, visible) == visible) return;
  for (host::Renderer* renderer : renderers)
    if (renderer) renderer->Enabled(visible);
}

void VlkEntityGameObject::Layer(int value) {
  if (value == layer) return;
  for (host::Renderer* renderer : renderers)
    if (renderer) renderer->gameObject()->Layer(value);
  layer = value;
  isLayerSet = true;
}

void VlkEntityGameObject::ResetLayer() {
  // A renderer that came on layer 5 and was moved to 8 returns to 5, or goes to 3 if InitLayer(3)
  // was called.
  for (size_t i = 0; i < renderers.size(); ++i)
    if (renderers[i]) renderers[i]->gameObject()->Layer(isSetInitLayer ? initLayer : mOriLayers[i]);
  if (IsLoaded()) GameObject()->Layer(initLayer);
  layer = 0;
  isLayerSet = false;
}

Scenes::BindingPointPtr VlkEntityGameObject::GetBindingPoint(const std::string& name) {
  if (!IsLoaded()) return nullptr;
  auto known = std::ranges::find(cachedBindPoints, name, [](const auto& entry) -> const std::string& { return entry.first; });
  bool cached = known != cachedBindPoints.end();
  // It may have been part of an attachment, which has left since.
  if (cached && known->second->Transform && known->second->Transform->IsChildOf(go.Transform())) return known->second;
  host::Transform* found = GameObjectUtils::GetBindPoint(GameObject(), name);
  if (!found) return nullptr;
  if (!cached) return cachedBindPoints.emplace_back(name, std::make_shared<GameObjectBindingPoint>(found)).second;
  // The same point gets the new transform, so whoever holds it, and the entities it carries, need
  // not attach again.
  known->second->Transform = found;
  return known->second;
}

void VlkEntityGameObject::AttachTo(Scenes::BindingPointPtr bindPoint) {
  if (!bindPoint) throw std::logic_error("绑点为空");
  // Kept even when there is no object yet, since OnLoadRes attaches to it again.
  parentBP = std::move(bindPoint);
  auto* point = dynamic_cast<GameObjectBindingPoint*>(parentBP.get());
  // A point of another kind has no transform to hang below, so it has to carry the entity itself.
  if (!point) parentBP->OnAttachEntity(Entity());
  if (!IsLoaded()) return;
  if (point) go.Transform()->Parent(point->Transform, false);
  go.Transform()->LocalPose(point ? mLocalPos : parentBP->Position(), mLocalRotation, mScale);
}

void VlkEntityGameObject::Detach() {
  // Cleared as well as left, or a later load would attach to it again.
  if (auto point = std::exchange(parentBP, nullptr)) point->OnDetachEntity(Entity());
  if (IsLoaded()) go.Transform()->Parent(nullptr);
}

ByRenderer<VlkEntityGameObject::MaterialList>& VlkEntityGameObject::RendererMaterials() {
  if (!mInstanceMatDic) InitializeSharedMaterials();
  return *mInstanceMatDic;
}

void VlkEntityGameObject::InitializeSharedMaterials() {
  // Gives the renderers their originals back before these are read. Otherwise the old copies would
  // be recorded as the originals.
  ClearRendererMaterials();
  mInstanceMatDic.emplace();
  for (const auto& renderer : renderers) {
    if (!IsMeshOrSkin(renderer)) continue;
    (*mInstanceMatDic)[renderer] = CopiesOf(renderer->SharedMaterials());
    // The renderers still show these. The copies appear only with UpdateRendererMaterials.
    mOriMatDic[renderer] = renderer->SharedMaterials();
  }
}

void VlkEntityGameObject::UpdateRendererMaterials() {
  if (!mInstanceMatDic) return;
  for (auto& [renderer, copies] : *mInstanceMatDic)
    if (renderer) renderer->SharedMaterials(copies);
}

void VlkEntityGameObject::UpdateRendererMaterials(host::Renderer* renderer, const MaterialList& newMaterials) {
  if (!mInstanceMatDic) return;
  // Throws std::out_of_range for a renderer without copies, such as one that is neither mesh nor
  // skin.
  MaterialList& copies = mInstanceMatDic->at(renderer);
  // With two copies and a list of three, three new copies are made and the old two destroyed;
  // another list of two changes nothing. The new copies are made before the old go, so the list
  // may contain some of the old ones.
  if (copies.size() != newMaterials.size())
    for (const auto& old : std::exchange(copies, CopiesOf(newMaterials))) host::DestroyNow(old);
  renderer->SharedMaterials(copies);
}

void VlkEntityGameObject::ClearRendererMaterials() {
  if (!mInstanceMatDic) return;
  for (auto& [renderer, copies] : *mInstanceMatDic)
    for (const auto& copy : copies) host::DestroyNow(copy);
  // A renderer that has gone is passed over, though its copies were destroyed above like the
  // others.
  for (auto& [renderer, shared] : mOriMatDic)
    if (renderer) renderer->SharedMaterials(shared);
  // Emptied rather than left with destroyed materials, so the next RendererMaterials makes fresh
  // copies.
  mInstanceMatDic.reset();
  mOriMatDic.clear();
}

}  // namespace Velkin::Entities
