#pragma once
#include <string>

#include "host/canvas/PointerEvents.h"
#include "host/objects/Component.h"

namespace VkGUI {

// Plays a sound by its id. Silent while the game has no sounds.
void PlayUiSound(int id);

enum class ePlaySoundType { SHOW, CLICK };

// A sound at each click, or when the screen shows.
class CSUIControlSound : public host::Component, public host::IPointerClickHandler {
  DESCRIBE(CSUIControlSound, host::Component)

 public:
  ePlaySoundType PlaySoundType = ePlaySoundType::CLICK;
  int ClickAudioId = 1;

  void OnShow();  // for the owner
  void OnHide() {}
  void OnPointerClick(host::PointerEventData& data) override;
  void Fields(host::FieldList& f) override;
};

// Which sounds the control on the object plays.
class UIAudio : public host::Component {
  DESCRIBE(UIAudio, host::Component)

 public:
  std::string ValidAudio, InvalidAudio;  // for clicks while it reacts, and while it doesn't
  void Fields(host::FieldList& f) override;
};

}  // namespace VkGUI
