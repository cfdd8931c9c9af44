/*
 * Starts an animation on track 0 of a canvas skeleton and passes its complete and event signals on
 * to two replaceable callbacks. Play needs the graphic that Start looks up; called earlier, it
 * keeps just the latest name and the callbacks, and Start calls it again.
 */
#include "puzzle/spine/SpineGraphicInstance.h"

#include "host/objects/Fields.h"
#include "host/objects/GameObject.h"

namespace Chess::Common {

REGISTER(SpineGraphicInstance);

void SpineGraphicInstance::Play(const std::string& animName, bool loop, Func<void> onComplete,
                                Func<void, const std::string&> onEvent) {
  OnCompelete = std::move(onComplete);
  OnEvent = std::move(onEvent);
  if (!graphic_) {
    animation_ = animName;
    return;
  }
  auto entry = graphic_->Player().SetAnimation(0, graphic_->Data() ? graphic_->Data()->FindAnimation(animName) : nullptr, loop);
  // No entry, no signal: onComplete isn't called for an animation that couldn't be set.
  if (!entry) return;
  // Copies: a callback may play the next one.
  entry->Complete += {this, [this](host::SkeletonEntry*) {
                        if (auto call = OnCompelete) call();
                      }};
  entry->Event += {this, [this](host::SkeletonEntry*, const std::string& name) {
                     if (auto call = OnEvent) call(name);
                   }};
}

void SpineGraphicInstance::Start() {
  graphic_ = GetComponent<host::SkeletonGraphic>();
  if (!animation_.empty()) Play(std::exchange(animation_, {}), false, OnCompelete, OnEvent);
}

void SpineGraphicInstance::Fields(host::FieldList& f) { f("animation", animation_); }

}  // namespace Chess::Common
