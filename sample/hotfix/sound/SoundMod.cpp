/*
 * Turns sound ids into pairs of asset names and ties the audio to the client's life. Start hands
 * NamesOf to Audio before Init, then listens to the UI's clicks; Dispose takes both back and stops
 * the music. The music waits for the LOGIN state, and its handle is kept so that it isn't started
 * over itself.
 */
#include "sample/hotfix/sound/SoundMod.h"

#include <map>

#include "game/GameState.h"
#include "ui/framework/facade/UI.h"

using SlgGame::Facade::Audio;

namespace SlgGame::Hotfix {
namespace {

Audio::AssetName NamesOf(int32_t id) {
  static const std::map<int32_t, std::pair<const char*, const char*>> sounds{
      {SoundMod::Click, {"Screens", "Click"}},
      {SoundMod::TownMusic, {"Music", "Town"}},
      {SoundMod::Herald, {"Screens", "Herald"}},
      {SoundMod::March, {"Crowd", "March"}},
      {SoundMod::Clash, {"Crowd", "Clash"}},
      {2101, {"Skills", "Blast"}},
      {2102, {"Skills", "Zap"}},
      {2103, {"Skills", "Hooves"}},
      {2104, {"Skills", "Swell"}},
      {2105, {"Skills", "Cannon"}},
      {2106, {"Skills", "Thud"}},
      {810006, {"Puzzle", "First"}},
      {810007, {"Puzzle", "Next"}},
      {810010, {"Puzzle", "Land"}},
      {1072, {"Puzzle", "Open"}},
  };
  // An id without an entry gives a default AssetName; a known one starts with true, so 2101 gives
  // true, "Skills", "Blast".
  auto found = sounds.find(id);
  return found == sounds.end() ? Audio::AssetName() : Audio::AssetName{true, found->second.first, found->second.second};
}

}  // namespace

SoundMod& SoundMod::Inst() {
  static SoundMod inst;
  return inst;
}

void SoundMod::Start() {
  Audio::GetAudioAssetName = &NamesOf;
  Audio::Init();
  VlkGame::Facade::UI::OnClick += {this, &SoundMod::Clicked};
}

void SoundMod::Dispose() {
  VlkGame::Facade::UI::OnClick -= {this, &SoundMod::Clicked};
  Audio::GetAudioAssetName = nullptr;
  // The exchange empties music_, so a later LOGIN can start the music again.
  Audio::StopSound(std::exchange(music_, nullptr));
}

void SoundMod::OnStateChange() {
  VlkModule::OnStateChange();
  if (GameState::CurrentState() == GameState::LOGIN && !music_ && Audio::PlayAudio) music_ = Audio::PlayAudio(TownMusic);
}

void SoundMod::Clicked(host::GameObject*) {
  if (Audio::PlayAudio) Audio::PlayAudio(Click);
}

}  // namespace SlgGame::Hotfix
