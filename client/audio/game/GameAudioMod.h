#pragma once
// Plays sounds by their id, keeps the player's volumes, and moves the listener. It fills the slots of Facade::Audio; the
// hot-update half says what an id stands for, and calls Init. What can't be played gives no handle.
#include <map>
#include <vector>

#include "engine/core/VlkModule.h"
#include "engine/core/facade/IAudioManager.h"
#include "facade/Audio.h"
#include "host/objects/DataAsset.h"

namespace SlgGame {

// A line of the table of sounds.
struct CriAudioConfig {
  int32_t id = 0;
  std::string soundName, groupName, categoryName;
  std::string ToString() const;
};

class ZarnGameAudioConfig : public host::DataAsset {
  DESCRIBE(ZarnGameAudioConfig, host::DataAsset)

 public:
  struct CategoryGroupConfig {
    std::string groupName;
    std::vector<std::string> categories;
    void Fields(host::FieldList& f) {
      f("groupName", groupName);
      f("categories", categories);
    }
  };
  std::vector<CategoryGroupConfig> categoryGroups;
  void Fields(host::FieldList& f) override { f("categoryGroups", categoryGroups); }
};

// Categories that share one volume, which outlasts the game.
class ZarnGameAudioGroup {
 public:
  explicit ZarnGameAudioGroup(ZarnGameAudioConfig::CategoryGroupConfig config);

  void SetVolume(float value);  // 0 to 1, and stored
  void ApplyVolume(float value);
  float GetVolume() const { return m_curVolume; }

 private:
  std::string StorageKey() const { return m_config.groupName + "_volume"; }

  ZarnGameAudioConfig::CategoryGroupConfig m_config;
  float m_curVolume = 1;
};

class GameAudioMod : public VlkGame::VlkModule {
 public:
  using Handle = Velkin::Criware::AudioHandle;
  using Name = const std::string&;
  static GameAudioMod& Inst();

  void Start() override;
  void Dispose() override;
  void Init();

  Facade::Audio::AssetName GetAudioCfg(int32_t soundId) const;
  Velkin::Criware::PlayAudioRequest GetAudioInfo(int32_t soundId);

  Handle AddSound(int32_t soundId, bool loop);
  Handle PlayAudio(int32_t soundId);
  Handle PlayAudioWithGameObject(int32_t soundId, host::GameObject* target, bool loop);
  Handle PlayAudioInPosition(int32_t soundId, float x, float y, float z, bool loop);
  Handle PlayAudioManual(Name groupName, Name audioName);
  Handle PlayAudioWithGameObjectManual(Name groupName, Name audioName, host::GameObject* target, bool loop);
  Handle PlayAudioInPositionManual(Name groupName, Name audioName, float x, float y, float z, bool loop);
  Handle playSoundImpl(Name groupName, Name audioName, host::GameObject* target, bool use3dPositioning, bool loop);
  Handle playSoundImpl(const CriAudioConfig& config, host::GameObject* target);
  void StopSound(const Handle& handle);
  bool PreLoadAudioFile(Name groupName);

  float GetVolume(Name groupName);
  void SetVolume(Name groupName, float volume);
  void ApplyDSPBusSnapshot(Name snapshot, int32_t milliseconds);

  host::GameObject* ObjAudioListenerBind();
  // A camera that is farther than 20 from there lifts the listener by the rest.
  void SetListenerPosition(const host::Vec3& position, float distance);
  void OnViewPosChanged(const host::Vec3&) {}  // the hot-update half moves the listener itself

 private:
  void Wire(bool on);

  std::map<std::string, ZarnGameAudioGroup> m_audioGroupMap;
  Ref<host::GameObject> _objAudioListenerBind;
};

}  // namespace SlgGame
