/*
 * Carries one play request from its creation to the return of its source. Create chooses the
 * source, Initialize starts the cue once its sheet has loaded, and DoDispose gives the source up.
 * Stop and Pause may come before Initialize: flags remember them, so that the cue then doesn't
 * start, or waits until it is unpaused.
 */
#include "audio/manager/VlkCriWarePlaybackHandle.h"

#include "audio/manager/CriwareAudioManager.h"
#include "engine/core/Blocks.h"
#include "host/objects/GameObject.h"
#include "host/sound/SoundSource.h"

namespace Velkin::Criware {

std::shared_ptr<VlkCriWarePlaybackHandle> VlkCriWarePlaybackHandle::Create(CriwareAudioManager& manager,
                                                                           const PlayAudioRequest& request,
                                                                           RuntimeCueSheet& cueSheet) {
  auto handle = std::allocate_shared<VlkCriWarePlaybackHandle>(Tasks::BlockAllocator<VlkCriWarePlaybackHandle>());
  // A target with its own CueSource plays on that, and the request's settings overwrite the
  // component's.
  if (auto* own = request.target ? request.target->GetComponent<host::CueSource>() : nullptr) {
    own->Loop(request.Loop);
    own->Volume(request.Volume);
    own->Pitch(request.Pitch);
    own->Use3dPositioning(request.use3dPositioning);
    own->Player().timeStretch = 1;  // that of the sound before
    handle->source = std::make_shared<CriAtomSourceWraper>(own);
  } else {
    auto pooled = manager.AudioVirtualSourcePool()->Get();
    // Has to be set before Initialize, which asks the provider for the first place.
    if (request.target) pooled->PositionProvider(std::make_unique<GameObjectPositionProvider>(request.target));
    pooled->OverrideInitialParameters(request.Loop, request.use3dPositioning, request.Volume, request.Pitch);
    pooled->Initialize();
    handle->source = std::move(pooled);
  }
  handle->m_CueName = request.Name;
  handle->runtimeCueSheet = &cueSheet;
  return handle;
}

void VlkCriWarePlaybackHandle::Initialize(RuntimeCueSheet& cueSheet) {
  m_hasInit = true;
  runtimeCueSheet = &cueSheet;
  if (!m_isStopped && !m_isPaused) Play();
}

void VlkCriWarePlaybackHandle::Play() {
  m_hasPlayed = true;
  if (source) m_ExPlayback = source->Play(runtimeCueSheet->ACB(), m_CueName);
}

void VlkCriWarePlaybackHandle::DoDispose() {
  // The member is emptied first, so a second call finds no source and returns it only once.
  if (auto held = std::move(source)) held->InternalDispose();
}

eAudioStatus VlkCriWarePlaybackHandle::GetAudioStatus() const {
  if (!source || m_isStopped) return eAudioStatus::Removed;
  if (!m_hasInit) return eAudioStatus::Prep;
  // A cue paused before its start counts as Playing, although it has no playback to ask yet.
  return m_hasPlayed && m_ExPlayback.GetStatus() == host::Playback::Status::Removed ? eAudioStatus::Removed : eAudioStatus::Playing;
}

void VlkCriWarePlaybackHandle::Stop() {
  if (m_isStopped) return;
  m_isStopped = true;
  // A handle that never started must not stop its source: a component may be playing something
  // else.
  if (source && m_ExPlayback != ErrorPlayback) source->Stop();
}

void VlkCriWarePlaybackHandle::Pause(bool pause) {
  if (m_isPaused == pause) return;
  m_isPaused = pause;
  if (!m_hasInit || m_isStopped || !source) return;
  // Paused before Initialize, the cue hasn't begun, so unpausing has to start it rather than
  // resume it.
  if (!m_hasPlayed && !pause) Play();
  else if (m_ExPlayback != ErrorPlayback) source->Pause(pause);
}

void VlkCriWarePlaybackHandle::SetDspTimeStretchRatio(float ratio) {
  // A ratio given before the cue starts is dropped, not kept for later.
  if (!IsAtomPlayerValid()) return;
  AtomPlayer()->timeStretch = ratio;
  AtomPlayer()->Update(m_ExPlayback);
}

}  // namespace Velkin::Criware
