/*
 * Draws a column of buttons that play, loop, pause and stop one sound by its id and apply a
 * snapshot by its name. Presses that start a sound keep its handle in a member, and the later
 * buttons and the two labels work on that.
 */
#include "diagnostics/debug/AudioTester.h"

#include "audio/game/GameAudioMod.h"
#include "audio/manager/VlkCriWarePlaybackHandle.h"
#include "host/base/Format.h"
#include "host/gui/Gui.h"
#include "host/objects/Fields.h"

using host::Gui;

REGISTER(AudioTester);

void AudioTester::Fields(host::FieldList& f) {
  f("bgmVolume", bgmVolume);
  f("audioId", audioId);
  f("snapShotName", snapShotName);
}

void AudioTester::OnGUI() {
  constexpr float kFontSize = 24;
  constexpr const char* kStatus[] = {"Prep", "Playing", "Removed"};
  // The count lives in the closure and starts anew with each pass, so the third call gives y = 80.
  auto row = [rows = 0]() mutable { return host::Rect{0, kRowHeight * float(rows++), 220, kRowHeight - 4}; };
  auto pressed = [&](const char* caption) { return Gui::Button(row(), caption, kFontSize); };
  auto& audio = SlgGame::GameAudioMod::Inst();

  if (pressed("Play")) handle = audio.PlayAudio(audioId);
  if (pressed("Play Loop")) handle = audio.AddSound(audioId, true);
  // The button is tested before the handle, so it is drawn and takes its row even with no sound.
  if (pressed("Stop") && handle) std::exchange(handle, nullptr)->Stop();
  if (pressed("Pause") && handle) handle->Pause(true);
  if (pressed("Resume") && handle) handle->Pause(false);
  if (handle) {
    auto* playing = dynamic_cast<Velkin::Criware::VlkCriWarePlaybackHandle*>(handle.get());
    Gui::Label(row(), kStatus[int(handle->GetAudioStatus()) - 1], {}, kFontSize);
    // Shows -1 for a handle of another kind.
    Gui::Label(row(), ToText(playing ? playing->ExPlayback().TimeMs() : -1), {}, kFontSize);
  }
  if (pressed("Play&Pause")) {
    handle = audio.AddSound(audioId, true);
    if (handle) handle->Pause(true);
  }
  if (pressed("Play&Stop")) {
    handle = audio.AddSound(audioId, true);
    if (handle) handle->Stop();
  }
  if (pressed("ApplySnapshot")) audio.ApplyDSPBusSnapshot(snapShotName, 500);
}
