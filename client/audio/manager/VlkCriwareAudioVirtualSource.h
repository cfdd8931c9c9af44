/*
 * Puts two kinds of source behind IVlkAudioSource. The pooled one owns its player and position, is
 * prepared by OverrideInitialParameters and Initialize before Play, moves in InternalLateUpdate
 * and returns to the pool in InternalDispose. The wrapper passes calls on to a component that it
 * doesn't own. A position provider, where one is set, decides where the pooled source is heard.
 */
#pragma once
// What handles play on: a source from the manager's pool, or the one that the target object has.
#include "engine/core/facade/IAudioManager.h"
#include "host/sound/SoundPlayer.h"

namespace host {
class CueSource;
class Transform;
}  // namespace host

namespace Velkin::Criware {

class VirtualSourcePositionProviderBase {
 public:
  virtual ~VirtualSourcePositionProviderBase() = default;
  // On false, UpdatePosition ignores the coordinates and keeps the last place.
  virtual bool GetPosition(float& x, float& y, float& z) = 0;
  virtual void Dispose() = 0;
  virtual std::string ToString() const;
};

class GameObjectPositionProvider : public VirtualSourcePositionProviderBase {
 public:
  explicit GameObjectPositionProvider(host::GameObject* target);
  bool GetPosition(float& x, float& y, float& z) override;  // false, and the origin, once it is gone
  void Dispose() override { transform_ = nullptr; }
  std::string ToString() const override;

 private:
  // Tested before each use, as the object can go while its sound still plays.
  Ref<host::Transform> transform_;
};

// InternalDispose hands shared_from_this() to the pool, so an instance has to be owned by a
// shared_ptr.
class VlkCriwareAudioVirtualSource : public IVlkAudioSource, public std::enable_shared_from_this<VlkCriwareAudioVirtualSource> {
 public:
  host::SoundPlayer* exPlayer() override { return &_player; }
  host::SoundPlace* exSource() override { return _source.get(); }
  bool use3dPositioning() const override { return _use3dPositioning; }
  void use3dPositioning(bool use) override;
  host::Playback Play(const std::shared_ptr<const host::SoundBank>& bank, const std::string& cueName) override;
  void Stop() override;
  bool IsPaused() const override { return _pb.IsPaused(); }
  void Pause(bool pause) override { _pb.Pause(pause); }
  // From the manager's next pass on. One that follows an object refuses.
  void SetPosition(float x, float y, float z) override;
  void InternalLateUpdate() override;
  void InternalDispose() override;  // back to the pool

  virtual void SetInitialParameters();
  virtual void UpdatePosition(float deltaTime);

  // Only notes the place; UpdatePosition passes it to _source.
  void SetPositionInternal(float x, float y, float z) {
    _current = {x, y, z};
    m_positionDirty = true;
  }
  void OverrideInitialParameters(bool loop, bool use3dPositioning, float volume, float pitch);
  // Comes after the provider is set, because SetInitialParameters asks it for the first place, and
  // before Play.
  void Initialize() {
    _hasValidPosition = false;
    SetInitialParameters();
  }
  void CriInternalLateUpdate(float deltaTime);
  void UpdatePlayback() { _player.Update(_pb); }
  host::SoundPlayer::Status playerStatus() const { return _player.GetStatus(); }
  host::Playback::Status playbackStatus() const { return _pb.GetStatus(); }
  VirtualSourcePositionProviderBase* PositionProvider() const { return m_positionProvider.get(); }
  void PositionProvider(std::unique_ptr<VirtualSourcePositionProviderBase> provider) { m_positionProvider = std::move(provider); }
  // Leaves the source without a place: UpdatePosition then returns at once, and
  // SetInitialParameters logs an error.
  void Dispose(bool /*disposing*/ = true) { _source.reset(); }

 private:
  host::SoundPlayer _player;
  // Shared with _player while the sound is positioned.
  std::shared_ptr<host::SoundPlace> _source = std::make_shared<host::SoundPlace>();
  host::Playback _pb{host::Playback::kInvalid};
  bool _loop = false, _use3dPositioning = true;
  float _volume = 1, _pitch = 0;
  std::unique_ptr<VirtualSourcePositionProviderBase> m_positionProvider;
  // _current is where the source should be, _last where the previous pass put it.
  host::Vec3 _current{0}, _last{0};
  // _hasValidPosition stays false until a pass has filled _last for the present sound.
  bool _hasValidPosition = false, m_positionDirty = false;
};

// The component plays from its own cue sheet, at its own place.
class CriAtomSourceWraper : public IVlkAudioSource {
 public:
  explicit CriAtomSourceWraper(host::CueSource* source);

  host::SoundPlayer* exPlayer() override;
  host::SoundPlace* exSource() override;  // throws
  bool use3dPositioning() const override;
  void use3dPositioning(bool use) override;
  host::Playback Play(const std::shared_ptr<const host::SoundBank>& bank, const std::string& cueName) override;
  void Stop() override;
  bool IsPaused() const override;
  void Pause(bool pause) override;
  void SetPosition(float x, float y, float z) override;  // throws
  void InternalLateUpdate() override {}
  // The component stays with its object, so no pool takes it back.
  void InternalDispose() override {}

 private:
  Ref<host::CueSource> source_;
};

}  // namespace Velkin::Criware
