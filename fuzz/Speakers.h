/*
 * Takes the place of a real audio player: a request becomes an entry with an end time on the host
 * clock, and nothing is loaded or played. The list and the caller's handle share that entry, so a
 * stop, a pause or a new position given through the handle shows up at once in the counts and
 * places that are read back. Ended entries stay in the list until it is reset.
 */
#pragma once
#include "engine/core/EngineModule.h"
#include "engine/core/VlkRoot.h"
#include "engine/core/facade/IAudioManager.h"
#include "host/base/Clock.h"
#include "host/sound/SoundSource.h"

// Nothing is heard, but each sound lasts for a second, or until it is stopped.
class Speakers : public Velkin::EngineModule, public Velkin::Criware::IAudioManager {
  DESCRIBE(Speakers, Velkin::EngineModule, Velkin::Criware::IAudioManager)

 public:
  using Handle = Velkin::Criware::AudioHandle;
  using Request = Velkin::Criware::PlayAudioRequest;

  Handle AddAudio(const Request& request) override {
    sounds_.push_back(std::make_shared<Sound>());
    // Asked for at time 5, a plain sound ends at 6; a loop gets an end that the clock won't reach,
    // so it lasts until Stop.
    sounds_.back()->end = request.Loop ? std::numeric_limits<double>::max() : host::Clock::Time() + 1;
    return sounds_.back();
  }
  void StopAudio(const Handle& handle) override { handle->Stop(); }
  void PauseAudio(const Handle& handle, bool pause) override { handle->Pause(pause); }
  void PreloadAudio(const std::string&) override {}
  STTask<> PreloadAudio(std::string, Func<void>) override { co_return; }
  void SetVolume(const std::string&, float) override {}
  float GetVolume(const std::string&) override { return 1; }
  bool PreLoadAcbAwbAudioFile(const Request&) override { return false; }

  static Speakers& Inst() {
    static auto* speakers = Velkin::Vlk::Root()->AddComponent<Speakers>();
    return *speakers;
  }

  int64_t Playing() const { return std::ranges::count_if(sounds_, &Sound::IsHeard); }
  std::vector<host::Vec3> Places() const {
    std::vector<host::Vec3> places;
    for (const auto& sound : sounds_)
      if (sound->IsHeard()) places.push_back(sound->place);
    return places;
  }
  // Handles given out earlier keep their entries alive, but these no longer count.
  void Reset() { sounds_.clear(); }

 private:
  struct Sound final : Velkin::Criware::IAudioPlaybackHandle, Velkin::Criware::IVlkAudioSource {
    bool IsValid() const override { return host::Clock::Time() < end; }
    bool IsHeard() const { return IsValid() && !paused; }
    Velkin::Criware::eAudioStatus GetAudioStatus() const override {
      return IsValid() ? Velkin::Criware::eAudioStatus::Playing : Velkin::Criware::eAudioStatus::Removed;
    }
    void Stop() override { end = 0; }
    // Handle and source are one object, so a position set through the source is what Places gives
    // back.
    IVlkAudioSource* Source() const override { return const_cast<Sound*>(this); }
    host::SoundPlayer* exPlayer() override { return nullptr; }
    host::SoundPlace* exSource() override { return nullptr; }
    bool use3dPositioning() const override { return true; }
    void use3dPositioning(bool) override {}
    host::Playback Play(const std::shared_ptr<const host::SoundBank>&, const std::string&) override { return {}; }
    bool IsPaused() const override { return paused; }
    // The end time stays as it is, so a paused sound runs out too; until then it is valid, but not
    // heard.
    void Pause(bool pause) override { paused = pause; }
    void SetPosition(float x, float y, float z) override { place = {x, y, z}; }
    void InternalLateUpdate() override {}
    void InternalDispose() override {}

    double end = 0;
    host::Vec3 place{0};
    bool paused = false;
  };

  void OnInitialize() override { initialized = true; }

  std::vector<std::shared_ptr<Sound>> sounds_;
};
