/*
 * Starts, moves and ends the sounds of entities. A request becomes a pooled record in mSounds, and
 * the entity keeps only its key, in CSound. Each update starts new requests, then releases the
 * sounds of destroyed entities, then moves the playing ones and ends those that are over. Every
 * release goes through the pool, whose records stop their sound when cleared.
 */
#include "ecs/ambient/SSound.h"

#include "audio/game/GameAudioMod.h"
#include "ecs/ambient/Sounds.h"
#include "ecs/motion/Attachments.h"
#include "engine/core/D.h"
#include "host/entities/Transforms.h"

namespace ECS {

REGISTER_SYSTEM(SSound, .group = "EndInitSystemGroup");

void SSound::EntitySound::Clear() {
  // The handle is taken out before Stop, so clearing twice stops once.
  if (auto handle = std::exchange(AudioHandle, nullptr)) handle->Stop();
  Id = 0;
  Loop = false;
}

void SSound::OnCreate() {
  starting_ = WakeFor(QueryDesc().All<CPlaySound, Translation>());
  // CSound is a clean-up component and outlasts its entity's destruction, while the transform
  // goes. A key without a transform thus marks a sound to release.
  destroyed_ = WakeFor(QueryDesc().All<CSound>().None<Translation, LocalToWorld>());
  playing_ = WakeFor(QueryDesc().All<CSound, Translation>());
}

void SSound::OnUpdate() {
  HandlePlaySound();
  HandleReleaseSound();
  UpdateSound();
}

void SSound::OnDestroy() {
  for (auto [id, sound] : std::exchange(mSounds, {})) ReferencePool::Release(sound);
}

void SSound::PlaySound(Entity entity) {
  // The request and the position are copied, since the component is removed before they are used.
  CPlaySound request = Entities().Read<CPlaySound>(entity);
  // Nothing to hear of a figure that has gone meanwhile.
  if (const CFollow* follow = Entities().Find<CFollow>(entity); follow && follow->Target && !Entities().IsAlive(follow->Target))
    return Entities().DestroyEntity(entity);
  Vec3 at = Entities().Read<Translation>(entity).Value;
  Entities().RemoveComponent<CPlaySound>(entity);
  // An entity has one sound: nothing could stop the earlier one any more.
  if (const CSound* earlier = Entities().Find<CSound>(entity)) ReleaseSound(earlier->Id);
  auto handle = SlgGame::GameAudioMod::Inst().PlayAudioInPosition(request.ResId, at.x, at.y, at.z, request.Loop);
  if (!handle) VlkGame::D::Error("PlayAudioInPosition {0} failed", request.ResId);

  // Made even without a handle: the request is gone, so the failure is logged once, and
  // UpdateSound passes over the record until the entity is destroyed.
  auto* sound = ReferencePool::Acquire<EntitySound>();
  sound->Id = mNextId++;
  sound->Loop = request.Loop;
  sound->AudioHandle = std::move(handle);
  mSounds[sound->Id] = sound;
  Entities().AddComponentData(entity, CSound::Create(sound->Id));
}

void SSound::ReleaseSound(uint32_t id) {
  // The entry leaves the map before its record returns to the pool, so no key leads to a reused
  // record. An unknown id does nothing.
  if (auto entry = mSounds.extract(id)) ReferencePool::Release(entry.mapped());
}

SSound::EntitySound* SSound::FindSound(uint32_t id) const {
  auto found = mSounds.find(id);
  return found == mSounds.end() ? nullptr : found->second;
}

void SSound::HandlePlaySound() {
  // Listed first, because PlaySound adds and removes components and may destroy the entity.
  starting_.ToEntityArray(listed_);
  for (Entity entity : listed_) PlaySound(entity);
}

void SSound::HandleReleaseSound() {
  // The records go first: without the keys they could no longer be found.
  destroyed_.ForEach([&](const CSound& sound) { ReleaseSound(sound.Id); });
  Entities().RemoveComponent<CSound>(destroyed_);
}

void SSound::UpdateSound() {
  listed_.clear();
  playing_.ForEach([&](Entity entity, const CSound& key, const Translation& at) {
    const EntitySound* sound = FindSound(key.Id);
    if (!sound || !sound->AudioHandle) return;
    if (sound->AudioHandle->GetAudioStatus() == Velkin::Criware::eAudioStatus::Removed) {
      ReleaseSound(key.Id);
      // Only noted here, as entities must not change while the query runs over them.
      listed_.push_back(entity);
    } else if (auto* source = sound->AudioHandle->Source()) {
      source->SetPosition(at.Value.x, at.Value.y, at.Value.z);
    }
  });
  // With the key off first, the destroyed entity has no clean-up component left to linger for.
  Entities().RemoveComponent<CSound>(listed_);
  Entities().DestroyEntity(listed_);
}

}  // namespace ECS
