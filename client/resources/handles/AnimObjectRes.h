#pragma once
#include <string>
#include <vector>

#include "resources/handles/GameObjectRes.h"

namespace host {
class Animation;
class AnimationClip;
}  // namespace host

namespace SlgGame {

// An instance that moves. Clips are named for short: "idle" of "Knight.prefab" is the model's "Knight@idle". What was asked
// for is played again on every later instance.
class AnimObjectRes : public GameObjectRes {
 public:
  explicit AnimObjectRes(const std::string& name = {}) : GameObjectRes(name) {}
  ~AnimObjectRes() override { AnimObjectRes::DestroyImpl(); }

  // With `useClipAsAnimName` the clip is named in full. With `checkClipExist` nothing happens where there is none.
  void PlayAnimation(const std::string& clip, bool checkClipExist = true, bool useClipAsAnimName = false);
  void PlayAutoAnimation(const std::string& clip, bool checkClipExist = true);  // the model's own from now on
  void CrossFade(const std::string& clip, float fade, bool checkClipExist = true, bool useClipAsAnimName = false);
  void CrossFadeQueued(const std::string& clip, float fade, bool checkClipExist = true);  // after what is playing
  void StopAnim();

  std::string GetAnimName(const std::string& name) const;
  float GetAnimLength(const std::string& clip, bool useClipAsAnimName = false) const;  // seconds; -1 where there is none
  host::AnimationClip* GetAnimClip(const std::string& clip, bool useClipAsAnimName = false) const;

  void SetLayer(int layer);  // 0 leaves the next instance's
  // After each load; at once where the instance is there.
  void SetLoadedCallBack(Func<void> callBack);

 protected:
  void DestroyImpl() override;
  void OnLoadRes(const std::string& name) override;

 private:
  std::vector<Ref<host::Animation>> _animations;
  // The model's own automatic clips, for the next user of the instance.
  struct OwnClip {
    Ref<host::Animation> animation;
    Ref<host::AnimationClip> clip;
    bool automatic;
  };
  std::vector<OwnClip> ownClips_;
  std::string _curAnimClipName, _curAutoAnimClipName, _animPrefix;
  bool curIsFullName_ = false;
  std::vector<std::string> _crossFadeQueuedList;
  int _targetLayer = 0;
  Func<void> loadedCallBack;
};

}  // namespace SlgGame
