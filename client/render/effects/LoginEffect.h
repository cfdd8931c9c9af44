/*
 * Lets an owner switch a depth-of-field blur and start up to three sounds. The component keeps the
 * handles itself, so the owner need not stop anything when the screen goes.
 */
#pragma once
#include "facade/Audio.h"
#include "host/draw/post/Volume.h"

// Blur and sounds of the scene behind the login.
class LoginEffect : public host::Component {
  DESCRIBE(LoginEffect, host::Component)

 public:
  Ref<host::Volume> _ppv;                                                // none: that of its object
  int ShowActionVoiceId = -1, ShowActionSoundId = -1, IdleSoundId = -1;  // -1: none

  void CloseDOF() { SwitchDOF(false); }
  void OpenDOF() { SwitchDOF(true); }
  void PlayShowSound();
  void PlayIdleSound();

  void Fields(host::FieldList& f) override;

 protected:
  void Start() override;
  // Being shown again starts nothing; the owner has to play the sounds anew.
  void OnScreenShown(bool shown) override {
    if (!shown) StopSounds();
  }
  void OnDestroyed() override;

 private:
  void SwitchDOF(bool on);
  void StopSounds();
  host::Volume* PostProcessing();

  SlgGame::Facade::Audio::Handle voice_, sound_, idle_;
};
