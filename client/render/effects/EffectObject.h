#pragma once
#include "render/effects/ResourcePool.h"
#include "resources/handles/GameObjectRes.h"
#include "util/pools/SafeHandler.h"

namespace host {
class ParticleSystem;
class TrailRenderer;
}  // namespace host

namespace Zarn::Effect {

// One instance of an effect's template. It belongs to the pool and serves the next play when this one is over: keep a handle,
// never the pointer.
class EffectObject : public SlgGame::GameObjectRes, public Utils::ISafeHandlerObject {
 public:
  using Loaded = Func<void, host::GameObject*>;

  explicit EffectObject(const std::string& name);
  ~EffectObject() override;

  // Seconds. 0: as long as its emitters last; below 0: again and again until its handle is stopped.
  float lifeTime = 0;
  float lifeTimer = 0;
  bool applyRotation = false;

  float duration() const { return duration_; }  // of its emitters; -1 where there are none, or they go on for ever
  bool loop() const { return loop_; }           // one of them does
  bool loopPlaying() const { return loopPlaying_; }

  // For this play, and everything below it.
  int layer() const { return _layer; }
  void layer(int layer);
  // On top of the template's own place, turn and size. What wakes in it finds it there.
  void Place(host::Transform& under, const Vec3& position, const Quat& rotation, float scale);

  // At once, or when it has loaded.
  void Play(Loaded loadEndCallBack = {});
  void Update();
  // Plays again where that is due.
  bool IsFinished();
  // It couldn't be loaded, has no name to load, or went with the object that it was played on.
  bool IsLost() const { return !IsLoading() && !GameObject(); }
  void StopFollow() { applyRotation = false; }
  // Leaves nothing of this play to the next.
  void Reset();

  using ISafeHandlerObject::handler;
  void handler(std::shared_ptr<Utils::SafeHandler> handler) override;

 protected:
  void OnLoadRes(const std::string& name) override;

 private:
  friend class EffectMgr;

  void InitPlay();
  void Collect(host::GameObject& object, bool belowEmitter);
  void _CheckDuration(const host::ParticleSystem& emitter, bool isRoot);
  void AddOwnPose(const host::Transform& under);
  void TakePlace();  // that which it was given while it loaded

  std::vector<Ref<host::ParticleSystem>> arrPS;
  std::vector<Ref<host::TrailRenderer>> arrTrail;
  float duration_ = -1;
  int _layer = 0, _Orilayer = 0;
  bool loop_ = false, loopPlaying_ = false;
  // What waits for the load.
  bool placed_ = false, played_ = false;
  Loaded loaded_;
  size_t listed_ = 0;  // its place among those that play
};

template <>
std::unordered_map<std::string, ResourceCach<EffectObject>>& ResourcePool<EffectObject>::mCatches();

}  // namespace Zarn::Effect
