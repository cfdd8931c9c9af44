/*
 * Keeps a scene's entities and carries updates, pause and teardown to them. What AddEntity and
 * DelEntity are asked during a pass waits in queues, so they leave the list alone under the loop.
 * Outside a pass a removed entity is noted in gone_ and swept out before ListEntity hands the list
 * to a reader. The extension functions reach the container through the manager's current scene.
 */
#include "scene/scenes/VlkSceneEntityContainer.h"

#include "scene/base/Services.h"
#include "scene/entities/Entity.h"

namespace Velkin::Scenes::Entities {

const std::vector<EntityPtr>& VlkSceneEntityContainer::ListEntity() {
  Sweep();
  return mListEntity;
}

void VlkSceneEntityContainer::AddEntity(EntityPtr entity) {
  if (_isUpdating) return _adding.push_back(std::move(entity));
  if (pause) entity->Pause();
  mListEntity.push_back(std::move(entity));
}

void VlkSceneEntityContainer::DelEntity(IEntity* entity) {
  if (!entity) return;
  // Callers may hold just a raw pointer; this reference keeps the entity alive until Destroy has
  // returned.
  EntityPtr held = entity->shared_from_this();
  if (_isUpdating) return _deling.push_back(std::move(held));
  gone_.push_back(held);
  // During DestroyAll the sweep waits, so that many removals don't each cost a walk through the
  // list.
  if (!sweeping_) Sweep();
  entity->Destroy();
}

// However many have gone, the list closes up once.
void VlkSceneEntityContainer::Sweep() {
  if (gone_.empty()) return;
  // Mostly they went in the order of the list, and nothing needs to be searched.
  size_t next = 0;
  // With A B C D in the list and B, D in gone_, this single walk removes both. With D, B it
  // removes only D, and the sorted search below takes B.
  std::erase_if(mListEntity, [&](const EntityPtr& entity) {
    if (next == gone_.size() || entity != gone_[next]) return false;
    ++next;
    return true;
  });
  if (next < gone_.size()) {
    std::ranges::sort(gone_);
    std::erase_if(mListEntity, [&](const EntityPtr& entity) { return std::ranges::binary_search(gone_, entity); });
  }
  gone_.clear();
}

// Each takes its attachments along.
void VlkSceneEntityContainer::DestroyAll(std::vector<EntityPtr>& entities) {
  Base::Raised sweeping(sweeping_);
  for (size_t i = 0; i < entities.size(); ++i) DelEntity(std::exchange(entities[i], nullptr).get());
  entities.clear();
  Sweep();
}

void VlkSceneEntityContainer::Pass(void (IEntity::*pass)()) {
  Sweep();
  _isUpdating = true;
  for (size_t i = 0; i < mListEntity.size(); ++i) (*mListEntity[i].*pass)();
  _isUpdating = false;
  // Additions go first: an entity added and removed in the same pass must be in the list for the
  // sweep to find, or it would stay there destroyed.
  std::ranges::move(_adding, std::back_inserter(mListEntity));
  _adding.clear();
  DestroyAll(_deling);
}

void VlkSceneEntityContainer::Pause(const std::vector<EntityPtr>& ignoreEntitys) {
  pause = true;
  // Walks a copy, so that an entity added or removed by a Pause can't upset the loop.
  for (const EntityPtr& entity : std::vector(ListEntity()))
    if (std::ranges::find(ignoreEntitys, entity) == ignoreEntitys.end()) entity->Pause();
}

void VlkSceneEntityContainer::Restart() {
  pause = false;
  for (const EntityPtr& entity : std::vector(ListEntity())) entity->Resume();
}

void VlkSceneEntityContainer::OnLeave() {
  for (const EntityPtr& entity : std::vector(ListEntity())) entity->OnLeaveScene();
}

void VlkSceneEntityContainer::OnDestroy() {
  pause = false;  // the next scene's entities move
  // Repeats until the list stays empty, since a Destroy may bring in new entities.
  while (!ListEntity().empty())
    for (const EntityPtr& entity : std::exchange(mListEntity, {})) entity->Destroy();
}

}  // namespace Velkin::Scenes::Entities

namespace Velkin::Scenes {

namespace {

// Null if the manager, its scene or the container is missing; Pause and Resume then do nothing,
// and IsPaused is false.
Entities::VlkSceneEntityContainer* FindContainer(ISceneManager* manager) {
  Common::IVlkContainer* scene = manager ? manager->Scene() : nullptr;
  return scene ? scene->GetComponent<Entities::VlkSceneEntityContainer>() : nullptr;
}

Entities::VlkSceneEntityContainer& Container(ISceneManager* manager) {
  auto* container = FindContainer(manager);
  if (!container) throw std::logic_error("The scene has no VlkSceneEntityContainer");
  return *container;
}

}  // namespace

EntityPtr VlkSceneEntityExtensions::AddEntity(ISceneManager* manager, const std::string& name, const Common::Archetype* archetype) {
  // Looked up first, so that a missing container throws before an entity is made.
  auto& container = Container(manager);
  auto entity = std::make_shared<VelkinImpl::Entities::Entity>(archetype);
  entity->Name(name);
  entity->Scene(manager->Scene());
  entity->BuildComponents();
  container.AddEntity(entity);
  return entity;
}

void VlkSceneEntityExtensions::RemoveEntity(ISceneManager* manager, IEntity* entity) { Container(manager).DelEntity(entity); }

const std::vector<EntityPtr>& VlkSceneEntityExtensions::GetEntityList(ISceneManager* manager) {
  return Container(manager).ListEntity();
}

void VlkSceneEntityExtensions::Pause(ISceneManager* manager, const std::vector<EntityPtr>& ignoreEntitys) {
  if (auto* container = FindContainer(manager)) container->Pause(ignoreEntitys);
}

void VlkSceneEntityExtensions::Resume(ISceneManager* manager) {
  if (auto* container = FindContainer(manager)) container->Restart();
}

bool VlkSceneEntityExtensions::IsPaused(ISceneManager* manager) {
  auto* container = FindContainer(manager);
  return container && container->IsPaused();
}

}  // namespace Velkin::Scenes
