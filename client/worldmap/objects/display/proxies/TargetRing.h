/*
 * Plays one effect below a given root in a given colour, and destroys it after a second where it
 * is only passing. Play stores the colour before anything else, since Tint reads it either at once
 * or when the load ends. The destructor takes the timer out, which would otherwise call End on a
 * ring that is gone.
 */
#pragma once
#include "game/TimerModPasueBack.h"
#include "resources/handles/GameObjectRes.h"
#include "util/CommonUtil.h"

namespace SlgGame {

// One of the effects around the object that a march is aimed at.
class TargetRing : public GameObjectRes {
 public:
  static constexpr const char *kBegin = "ep_public_anniu_begin.prefab", *kLoop = "ep_public_anniu_loop.prefab",
                              *kEnd = "ep_public_anniu_end.prefab", *kYes = "ep_public_anniu_xuanzhong.prefab";

  explicit TargetRing(const std::string& name) : GameObjectRes(name) { OnResLoaded += {this, &TargetRing::Tint}; }
  ~TargetRing() override { TimerModPasueBack::RemoveTimeaction({this, &TargetRing::End}); }

  // `passing`: it ends by itself after a second.
  void Play(host::Transform* root, const Vec3& offset, float volume, const host::Color& color, bool tintRenderers, bool passing) {
    color_ = color;
    tintRenderers_ = tintRenderers;
    parent(root);
    localPosition(offset);
    localScale(Vec3(volume));
    Active(true);
    // A ring played again may be loaded already, so the new colour can't wait for OnResLoaded.
    if (IsLoaded()) Tint();
    Load();
    if (passing) TimerModPasueBack::SetTimeout({this, &TargetRing::End}, 1);
  }

 private:
  void Tint() {
    if (!GameObject()) return;
    CommonUtil::SetParticleSystemColors(GameObject(), color_);
    if (tintRenderers_) CommonUtil::SetGameObjectColor(GameObject(), color_);
  }
  void End() { Destroy(); }

  host::Color color_;
  bool tintRenderers_ = false;
};

}  // namespace SlgGame
