#pragma once
#include <string>

#include "host/animation/AnimationClip.h"
#include "host/base/Action.h"
#include "host/objects/Component.h"

// Up to three more clips that a model can play, under their names. They are added when somebody wants one.
class AnimationClipEx : public host::Component {
  DESCRIBE(AnimationClipEx, host::Component)

 public:
  Ref<host::AnimationClip> ani1, ani2, ani3;
  std::string ani1Name, ani2Name, ani3Name;
  void Fields(host::FieldList& f) override;
};
