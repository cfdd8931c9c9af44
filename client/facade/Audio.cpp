/*
 * Holds the slots through which the game plays sounds without including the audio module. Playing,
 * by id or by names, yields a shared handle, and StopSound takes that handle to end the one sound.
 * Volume and snapshot go by name instead, without a handle.
 */
#include "facade/Audio.h"

namespace SlgGame::Facade {

Action<> Audio::Init;
// found starts as false, so an AssetName left at its defaults already says that the id has no
// sound.
Func<Audio::AssetName, int32_t> Audio::GetAudioAssetName;
Action<const host::Vec3&, float> Audio::SetListenerPosition;
// Has no flag for going on until stopped; a caller who must choose uses AddSound.
Func<Audio::Handle, int32_t> Audio::PlayAudio;
Func<Audio::Handle, int32_t, bool> Audio::AddSound;
Func<Audio::Handle, int32_t, host::GameObject*, bool> Audio::PlayAudioWithGameObject;
Func<Audio::Handle, int32_t, float, float, float, bool> Audio::PlayAudioInPosition;
Func<Audio::Handle, Audio::Name, Audio::Name> Audio::PlayAudioManual;
Func<Audio::Handle, Audio::Name, Audio::Name, host::GameObject*, bool> Audio::PlayAudioWithGameObjectManual;
Func<Audio::Handle, Audio::Name, Audio::Name, float, float, float, bool> Audio::PlayAudioInPositionManual;
Action<const Audio::Handle&> Audio::StopSound;
Action<Audio::Name, float> Audio::SetVolume;
Func<float, Audio::Name> Audio::GetVolume;
Action<Audio::Name, int32_t> Audio::SetDspSnapshot;

}  // namespace SlgGame::Facade
