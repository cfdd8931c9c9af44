#pragma once
#include "host/skeleton/SkeletonGraphic.h"

namespace Chess::Common {

// Plays the skeleton on its own canvas object.
class SpineGraphicInstance : public host::Component {
  DESCRIBE_AS("Chess.Common.SpineGraphicInstance", SpineGraphicInstance, host::Component)

 public:
  // Before its first frame the animation is kept for then, and plays once.
  void Play(const std::string& animName, bool loop, Func<void> onComplete = nullptr,
            Func<void, const std::string&> onEvent = nullptr);

  Func<void> OnCompelete;
  Func<void, const std::string&> OnEvent;

  void Fields(host::FieldList& f) override;

 protected:
  void Start() override;

 private:
  std::string animation_;
  Ref<host::SkeletonGraphic> graphic_;
};

}  // namespace Chess::Common
