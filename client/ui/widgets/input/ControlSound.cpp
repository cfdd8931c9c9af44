/*
 * Plays interface sounds by number. PlayUiSound asks the game's config function for a request and
 * hands it to the audio manager on the root; CSUIControlSound calls it at a click or from OnShow,
 * as PlaySoundType says. UIAudio just stores two names.
 */
#include "ui/widgets/input/ControlSound.h"

#include "engine/core/D.h"
#include "engine/core/VlkRoot.h"
#include "engine/core/facade/Audio.h"
#include "engine/core/facade/IAudioManager.h"

using VlkGame::Facade::Audio;

namespace VkGUI {

REGISTER(CSUIControlSound);
REGISTER(UIAudio);

void PlayUiSound(int id) {
  // Ids start at 1, and the config function may not be set yet.
  if (id <= 0 || !Audio::Externals::FunGetAudioConfig) return;
  Velkin::Criware::PlayAudioRequest request = Audio::Externals::FunGetAudioConfig(id);
  auto* sounds = Velkin::Vlk::Root()->GetComponent<Velkin::Criware::IAudioManager>();
  if (sounds && !request.Name.empty()) sounds->AddAudio(request);
}

void CSUIControlSound::OnShow() {
  if (PlaySoundType != ePlaySoundType::SHOW || ClickAudioId < 1) return;
  // Checked here too, because PlayUiSound would return without a word.
  if (Audio::Externals::FunGetAudioConfig) PlayUiSound(ClickAudioId);
  else VlkGame::D::Error("CSUIControlSound OnShow FunGetAudioConfig  is null!");
}
void CSUIControlSound::OnPointerClick(host::PointerEventData&) {
  if (PlaySoundType == ePlaySoundType::CLICK) PlayUiSound(ClickAudioId);
}
void CSUIControlSound::Fields(host::FieldList& f) {
  f("playSoundType", PlaySoundType);
  f("clickAudioId", ClickAudioId);
}

void UIAudio::Fields(host::FieldList& f) {
  f("validAudio", ValidAudio);
  f("invalidAudio", InvalidAudio);
}

}  // namespace VkGUI
