/*
 * Plays game sounds through the audio manager and keeps the volumes of sound groups. Start puts
 * this module's methods into the Facade::Audio slots and Dispose takes them out, so other code can
 * reach it through the slots. GetAudioCfg turns a sound id into a sheet and a cue name, and the
 * play methods meet in playSoundImpl, which gives null when names or manager are missing. Init
 * builds the groups from the config, and a group passes its volume on to its categories.
 */
#include "audio/game/GameAudioMod.h"

#include "audio/manager/CriwareAudioManager.h"
#include "engine/core/D.h"
#include "engine/core/VlkRoot.h"
#include "engine/core/facade/Audio.h"
#include "facade/BigScene.h"
#include "facade/Wiring.h"
#include "host/base/Format.h"
#include "host/device/Preferences.h"
#include "host/objects/GameObject.h"
#include "host/objects/Scene.h"
#include "host/sound/SoundSource.h"
#include "resources/TheResources.h"

using namespace Velkin::Criware;

namespace SlgGame {
namespace {

constexpr float kLiftFrom = 20;

// Looked up at each use, and null while there is no manager, so callers check it.
IAudioManager* Manager() { return AudioManagerExtensions::GetAudioManager(Velkin::Vlk::Root()); }

}  // namespace

REGISTER(ZarnGameAudioConfig);

std::string CriAudioConfig::ToString() const {
  return Format("id='{0}' soundName='{1}' groupName={2} categoryName='{3}'", id, soundName, groupName, categoryName);
}

ZarnGameAudioGroup::ZarnGameAudioGroup(ZarnGameAudioConfig::CategoryGroupConfig config) : m_config(std::move(config)) {
  // Applied without limiting or saving it; SetVolume does both. With nothing stored the volume is
  // 1.
  ApplyVolume(host::Preferences::GetFloat(StorageKey(), 1));
}

void ZarnGameAudioGroup::SetVolume(float value) {
  // Written so that NaN, which fails the comparison, becomes 0 just as negative values do.
  value = value > 0 ? std::min(value, 1.0f) : 0;
  // The first term scales with the volumes: near 1 it is about 1e-6, so going from 1 to 0.5 is a
  // change. With both at 0 it vanishes, and the second term keeps the tolerance above 0, so that 0
  // after 0 still counts as no change.
  float tolerance = std::max(1e-6f * std::max(value, std::abs(m_curVolume)), 8 * std::numeric_limits<float>::denorm_min());
  if (std::abs(value - m_curVolume) < tolerance) return;
  host::Preferences::SetFloat(StorageKey(), value);
  ApplyVolume(value);
}

void ZarnGameAudioGroup::ApplyVolume(float value) {
  m_curVolume = value;
  // The value is kept even then, for GetVolume.
  if (!Manager()) return;
  for (const std::string& category : m_config.categories) Manager()->SetVolume(category, value);
}

GameAudioMod& GameAudioMod::Inst() {
  static auto* inst = new GameAudioMod;
  return *inst;
}

void GameAudioMod::Wire(bool on) {
  // One list serves both directions, so a slot added here is also emptied by Dispose.
  const Wiring wire{on};
  using Slots = Facade::Audio;
  using Self = GameAudioMod;
  wire(Slots::Init, {this, &Self::Init});
  wire(Slots::SetListenerPosition, {this, &Self::SetListenerPosition});
  wire(Slots::AddSound, {this, &Self::AddSound});
  wire(Slots::PlayAudio, {this, &Self::PlayAudio});
  wire(Slots::StopSound, {this, &Self::StopSound});
  wire(Slots::PlayAudioWithGameObject, {this, &Self::PlayAudioWithGameObject});
  wire(Slots::PlayAudioInPosition, {this, &Self::PlayAudioInPosition});
  wire(Slots::SetVolume, {this, &Self::SetVolume});
  wire(Slots::GetVolume, {this, &Self::GetVolume});
  wire(Slots::PlayAudioManual, {this, &Self::PlayAudioManual});
  wire(Slots::PlayAudioWithGameObjectManual, {this, &Self::PlayAudioWithGameObjectManual});
  wire(Slots::PlayAudioInPositionManual, {this, &Self::PlayAudioInPositionManual});
  wire(Slots::SetDspSnapshot, {this, &Self::ApplyDSPBusSnapshot});
  wire(Velkin::BigSceneFx::Facade::Common::OnViewPosChanged, {this, &Self::OnViewPosChanged});
}

void GameAudioMod::Start() {
  VlkModule::Start();
  VlkGame::Facade::Audio::Externals::FunGetAudioConfig = {this, &GameAudioMod::GetAudioInfo};
  Wire(true);
  ObjAudioListenerBind();
}

void GameAudioMod::Dispose() {
  Wire(false);
  VlkModule::Dispose();
}

void GameAudioMod::Init() {
  static const std::string name = "ZarnGameAudioConfig.asset";
  auto* resources = Velkin::Resources::TheResources();
  bool known = resources && resources->HasAsset(name);
  auto* config = known ? resources->GetAssetSync<ZarnGameAudioConfig>(name) : nullptr;
  // The old groups go even if loading fails; GetVolume then gives 0 and SetVolume does nothing. Of
  // two groups with the same name, the first stays.
  m_audioGroupMap.clear();
  if (!config) VlkGame::D::Error("[GameAudioMod.Init] {0} can't be loaded", name);
  else
    for (auto& group : config->categoryGroups) m_audioGroupMap.try_emplace(group.groupName, group);
  // The groups hold copies of their configs, so the asset isn't needed any more.
  if (known) resources->ReleaseAsset(name);
}

Facade::Audio::AssetName GameAudioMod::GetAudioCfg(int32_t soundId) const {
  if (!Facade::Audio::GetAudioAssetName) return {};
  auto names = Facade::Audio::GetAudioAssetName(soundId);
  // An entry with an empty name counts as not found, so callers need just one test.
  names.found = names.found && !names.cueSheet.empty() && !names.cue.empty();
  return names;
}

PlayAudioRequest GameAudioMod::GetAudioInfo(int32_t soundId) {
  auto names = GetAudioCfg(soundId);
  return {names.cueSheet, names.cue};
}

GameAudioMod::Handle GameAudioMod::playSoundImpl(Name groupName, Name audioName, host::GameObject* target, bool use3dPositioning,
                                                 bool loop) {
  // The sheet name ERROR is turned down like an empty one, before the manager is asked.
  if (groupName.empty() || audioName.empty() || groupName == "ERROR" || !Manager()) return nullptr;
  return Manager()->AddAudio({groupName, audioName, target, loop, use3dPositioning});
}

GameAudioMod::Handle GameAudioMod::playSoundImpl(const CriAudioConfig& config, host::GameObject* target) {
  return playSoundImpl(config.groupName, config.soundName, target, false, false);
}

GameAudioMod::Handle GameAudioMod::AddSound(int32_t soundId, bool loop) {
  auto names = GetAudioCfg(soundId);
  return names.found ? playSoundImpl(names.cueSheet, names.cue, nullptr, false, loop) : nullptr;
}

// 0 stands for no sound and isn't looked up.
GameAudioMod::Handle GameAudioMod::PlayAudio(int32_t soundId) { return soundId == 0 ? nullptr : AddSound(soundId, false); }

GameAudioMod::Handle GameAudioMod::PlayAudioWithGameObject(int32_t soundId, host::GameObject* target, bool loop) {
  auto names = GetAudioCfg(soundId);
  return names.found ? PlayAudioWithGameObjectManual(names.cueSheet, names.cue, target, loop) : nullptr;
}

GameAudioMod::Handle GameAudioMod::PlayAudioInPosition(int32_t soundId, float x, float y, float z, bool loop) {
  auto names = GetAudioCfg(soundId);
  return names.found ? PlayAudioInPositionManual(names.cueSheet, names.cue, x, y, z, loop) : nullptr;
}

GameAudioMod::Handle GameAudioMod::PlayAudioManual(Name groupName, Name audioName) {
  return playSoundImpl(groupName, audioName, nullptr, false, false);
}

GameAudioMod::Handle GameAudioMod::PlayAudioWithGameObjectManual(Name groupName, Name audioName, host::GameObject* target,
                                                                 bool loop) {
  return playSoundImpl(groupName, audioName, target, true, loop);
}

GameAudioMod::Handle GameAudioMod::PlayAudioInPositionManual(Name groupName, Name audioName, float x, float y, float z, bool loop) {
  Handle handle = playSoundImpl(groupName, audioName, nullptr, true, loop);
  // There is no target to take the place from, so it is set on the source once the sound has been
  // added.
  if (handle) handle->Source()->SetPosition(x, y, z);
  return handle;
}

void GameAudioMod::StopSound(const Handle& handle) {
  if (Manager()) Manager()->StopAudio(handle);
}

bool GameAudioMod::PreLoadAudioFile(Name groupName) {
  return Manager() && AudioManagerExtensions::PreLoadAcbAwbAudioFile(Manager(), groupName);
}

float GameAudioMod::GetVolume(Name groupName) {
  auto group = m_audioGroupMap.find(groupName);
  // An unknown group reads as 0, the same as a muted one.
  return group == m_audioGroupMap.end() ? 0 : group->second.GetVolume();
}

void GameAudioMod::SetVolume(Name groupName, float volume) {
  if (auto group = m_audioGroupMap.find(groupName); group != m_audioGroupMap.end()) group->second.SetVolume(volume);
}

void GameAudioMod::ApplyDSPBusSnapshot(Name snapshot, int32_t milliseconds) {
  if (Manager()) CriwareAudioManagerExtensions::ApplyDSPBusSnapshot(Manager(), snapshot, milliseconds);
}

host::GameObject* GameAudioMod::ObjAudioListenerBind() {
  if (!_objAudioListenerBind) {
    _objAudioListenerBind = host::GameObject::Create("ObjAudioListenerBind");
    _objAudioListenerBind->AddComponent<host::SoundListener>();
    // It is made once and its pointer is kept, so unloading a scene mustn't destroy it.
    host::Scene::DontDestroyOnLoad(_objAudioListenerBind);
  }
  return _objAudioListenerBind;
}

void GameAudioMod::SetListenerPosition(const host::Vec3& position, float distance) {
  // Only what goes beyond 20 lifts the listener: a distance of 29 raises it by 9, and 12 not at
  // all.
  host::Vec3 lifted = position + host::Vec3(0, distance > kLiftFrom ? distance - kLiftFrom : 0, 0);
  ObjAudioListenerBind()->transform()->Position(lifted);
  if (Manager()) AudioManagerExtensions::UpdateListenerPosition(Manager(), lifted);
}

}  // namespace SlgGame
