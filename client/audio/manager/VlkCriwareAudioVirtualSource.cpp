/*
 * Plays cues on pooled sources and on components. A pooled source stores the request's settings,
 * copies them to its player in Play, and in the late pass moves its place to where the provider or
 * the last SetPosition says. InternalDispose strips it of the sound's cue and controls before it
 * goes back to the pool. The wrapper forwards to its component while that exists, and throws for
 * what a component doesn't allow.
 */
#include "audio/manager/VlkCriwareAudioVirtualSource.h"

#include "audio/manager/CriwareAudioManager.h"
#include "engine/core/VlkRoot.h"
#include "host/base/Clock.h"
#include "host/base/Format.h"
#include "host/base/Log.h"
#include "host/objects/GameObject.h"
#include "host/sound/SoundSource.h"

using host::Playback;

namespace Velkin::Criware {

// typeid of a polymorphic object gives its dynamic type, so this names the derived provider.
std::string VirtualSourcePositionProviderBase::ToString() const { return host::FullName(typeid(*this)); }

GameObjectPositionProvider::GameObjectPositionProvider(host::GameObject* target) : transform_(target->transform()) {}

bool GameObjectPositionProvider::GetPosition(float& x, float& y, float& z) {
  host::Vec3 position = transform_ ? transform_->Position() : host::Vec3(0);
  x = position.x;
  y = position.y;
  z = position.z;
  return bool(transform_);
}

std::string GameObjectPositionProvider::ToString() const { return transform_ ? transform_->Name() : "null"; }

void VlkCriwareAudioVirtualSource::OverrideInitialParameters(bool loop, bool use3dPositioning, float volume, float pitch) {
  _loop = loop;
  _use3dPositioning = use3dPositioning;
  _volume = volume;
  _pitch = pitch;
}

void VlkCriwareAudioVirtualSource::SetInitialParameters() {
  if (!_source) return Vlk::Root()->LogError("[VlkCriwareAudioVirtualSource][SetInitialParameters] source is null.");
  // A provider whose target is gone writes the origin into _current, and the sound begins there.
  if (m_positionProvider) m_positionProvider->GetPosition(_current.x, _current.y, _current.z);
  _source->position = _current;
  _source->velocity = host::Vec3(0);
  _source->Update();
}

void VlkCriwareAudioVirtualSource::use3dPositioning(bool use) {
  _use3dPositioning = use;
  _player.place = use ? _source : nullptr;
  UpdatePlayback();
}

Playback VlkCriwareAudioVirtualSource::Play(const std::shared_ptr<const host::SoundBank>& bank, const std::string& cueName) {
  // _pb can track one playback, so the earlier one has to end before it is overwritten.
  Stop();
  _player.SetCue(bank, cueName);
  _player.pitch = _pitch;
  _player.volume = _volume;
  _player.loop = _loop;
  _player.place = _use3dPositioning ? _source : nullptr;
  return _pb = _player.Start();
}

// _pb is already invalid when the old playback is stopped, so a second call no longer reaches that
// one.
void VlkCriwareAudioVirtualSource::Stop() { std::exchange(_pb, {Playback::kInvalid}).Stop(); }

void VlkCriwareAudioVirtualSource::SetPosition(float x, float y, float z) {
  // A provider blocks this even after its target has gone.
  if (!m_positionProvider) return SetPositionInternal(x, y, z);
  host::Console::Write(host::LogType::Error, Format("Position已经绑定至 [{0}],不能指定位置", m_positionProvider->ToString()));
}

void VlkCriwareAudioVirtualSource::InternalLateUpdate() { CriInternalLateUpdate(host::Clock::DeltaTime()); }

void VlkCriwareAudioVirtualSource::CriInternalLateUpdate(float deltaTime) {
  // A place set while the sound is flat waits in _current until positioning is switched on.
  if (_use3dPositioning) UpdatePosition(deltaTime);
}

void VlkCriwareAudioVirtualSource::UpdatePosition(float deltaTime) {
  if (!_source) return;
  // The lookup fills a separate vector, because a failed one yields the origin, and _current must
  // then keep the last known place.
  if (host::Vec3 at; m_positionProvider && m_positionProvider->GetPosition(at.x, at.y, at.z)) SetPositionInternal(at.x, at.y, at.z);
  if (!m_positionDirty) return;
  _source->position = _current;
  // On the first pass after Initialize _last is stale, so the velocity stays at the zero from
  // SetInitialParameters.
  if (deltaTime > 0 && _hasValidPosition) _source->velocity = _current - _last;
  _source->Update();
  _last = _current;
  _hasValidPosition = true;
}

void VlkCriwareAudioVirtualSource::InternalDispose() {
  m_positionProvider.reset();
  Stop();
  // Nothing of this sound reaches the next one, nor the other way round: a release tail keeps the place that it had.
  _player.timeStretch = 1;
  _player.controls.clear();
  _player.selectorLabels.clear();
  _player.SetCue(nullptr, {});
  // The player's own share has to go before the count below, or a positioned sound would make it
  // at least 2.
  _player.place.reset();
  // A count of 2 means that someone else still holds the place. That holder keeps it, and this
  // source goes on with a copy that the next sound can move.
  if (_source.use_count() > 1) _source = std::make_shared<host::SoundPlace>(*_source);
  // Without a manager there is no pool to return to, and the source ends with its last owner.
  if (auto* manager = CriwareAudioManager::Instance()) manager->AudioVirtualSourcePool()->Put(shared_from_this());
}

CriAtomSourceWraper::CriAtomSourceWraper(host::CueSource* source) : source_(source) {}

host::SoundPlayer* CriAtomSourceWraper::exPlayer() { return source_ ? &source_->Player() : nullptr; }
host::SoundPlace* CriAtomSourceWraper::exSource() { throw std::logic_error("A source component keeps its place to itself"); }
void CriAtomSourceWraper::SetPosition(float, float, float) { throw std::logic_error("A source component stays on its object"); }
bool CriAtomSourceWraper::use3dPositioning() const { return source_ && source_->Use3dPositioning(); }
bool CriAtomSourceWraper::IsPaused() const { return source_ && source_->IsPaused(); }

Playback CriAtomSourceWraper::Play(const std::shared_ptr<const host::SoundBank>&, const std::string& cueName) {
  // The invalid playback equals the handle's ErrorPlayback, which keeps later calls from reaching
  // the source.
  return source_ ? source_->Play(cueName) : Playback{Playback::kInvalid};
}

void CriAtomSourceWraper::use3dPositioning(bool use) {
  if (source_) source_->Use3dPositioning(use);
}

void CriAtomSourceWraper::Stop() {
  if (source_) source_->Stop();
}

void CriAtomSourceWraper::Pause(bool pause) {
  if (source_) source_->Pause(pause);
}

}  // namespace Velkin::Criware
