/*
 * Plays timeline prefabs on the map and reports through a callback when one ends or fails. Play
 * lists an animation under a handle and starts loading it; once loaded, it is activated, started
 * and watched until its director stops. The callback doesn't remove the entry: it stays listed
 * until Stop or Clear. The module also supplies the player's race and colour to timelines, and
 * moves running animations to another layer as the camera's level changes.
 */
#include "worldmap/objects/timelines/TimelineAnimationMod.h"

#include "audio/timeline/TimelineEntityControlMgr.h"
#include "audio/timeline/tracks/PlaybackTracks.h"
#include "engine/core/ClearMode.h"
#include "facade/BigScene.h"
#include "facade/Story.h"
#include "facade/Wiring.h"
#include "game/LayerConst.h"
#include "resources/handles/GameObjectRes.h"
#include "ui/framework/media/SimpleGameTimeline.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/kinds/castle/MapCastle.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"

namespace SlgGame {
namespace {

using MapSlots = Velkin::BigSceneFx::Facade::Common;

// Levels 0 to 2 use the default layer, 3 and up the undrawn one.
constexpr int kFirstFarLod = 3;

int32_t PlayerRace() { return int32_t(PlayerBaseDataMain::Inst().RaceType); }

host::Color PlayerColor() {
  const MapCastle* castle = PlayerBaseDataMain::Inst().MyCastle;
  // White while the player has no castle on the map.
  return castle ? castle->GetColor() : host::Color{1, 1, 1, 1};
}

}  // namespace

// Its handlers hold it while they run: whoever is called back may stop it.
class TimelineAnimationMod::TimelineAnimation : public std::enable_shared_from_this<TimelineAnimation> {
 public:
  // 0 means stopped: a load or stop that comes in after that is ignored.
  int32_t Handle = 0;

  void Play(const std::string& assetName, Action<int32_t> finishCallBack, const host::Vec3& pos, const host::Quat& rot) {
    _finishCallBack = std::move(finishCallBack);
    _objectRes.setLayerRecursion = true;
    _objectRes.OnResLoaded += {shared_from_this(), &TimelineAnimation::OnLoaded};
    _objectRes.position(pos);
    _objectRes.rotation(rot);
    // Hidden until OnLoaded has the object and is about to start it.
    _objectRes.Active(false);
    _objectRes.Name(assetName);
    // The failure is then reported at once, so the callback can run before the caller has the
    // handle that Play returns. It gets the handle as its argument.
    if (assetName.empty()) OnLoaded();  // nothing would ever answer
    else _objectRes.Load();
  }

  void ResumeIntelligenceRescue() {
    // While loading there is no clip to resume, so the wish is kept and OnLoaded calls this again
    // once the director plays.
    _resumeIntelligenceRescue = !_objectRes.IsLoadComplete();
    if (timeline_.Director())
      TimelineExt::TimeMachineUtil::ResumeTimeMachine(timeline_.GetClip(IntelligenceRescueTrackName, 1), timeline_.Director());
  }

  void Layer(int layer) { _objectRes.layer(layer); }

  void Clear() {
    // The handle and callback go first, so that stopping the timeline below can't report an end to
    // the caller.
    Handle = 0;
    _finishCallBack = nullptr;
    if (timeline_.Director()) timeline_.Director()->stopped -= {shared_from_this(), &TimelineAnimation::OnStopped};
    timeline_.Stop();
    timeline_.Dispose();
    // Undoes what OnLodChanged may have set, before the object is given up.
    Layer(LayerConst::Layer_Default);
    _objectRes.Destroy();
  }

 private:
  void OnLoaded() {
    if (Handle == 0) return;
    if (!_objectRes.IsSuccessLoaded()) return Fail(" load failure !");
    if (!_objectRes.GameObject()) return Fail(" not gameObject !");
    _objectRes.Active(true);
    if (!timeline_.Init(_objectRes.GameObject())) return Fail(" init error !");
    timeline_.PlayOnAwake(false);
    timeline_.Play();
    host::PlayableDirector* director = timeline_.Director();
    // A director that is already stopped here would raise no later event, so it counts as a
    // failure instead of leaving the caller waiting.
    if (!director || director->GetState() == host::PlayableDirector::State::Stopped) return Fail(" init error !");
    director->stopped += {shared_from_this(), &TimelineAnimation::OnStopped};
    if (_resumeIntelligenceRescue) ResumeIntelligenceRescue();
  }

  // A failure ends like a finished timeline, with the same callback, so callers need one path for
  // both.
  void Fail(const char* reason) {
    VlkGame::D::Error("[TimelineAnimation] asset:" + _objectRes.Name() + reason);
    OnStopped(nullptr);
  }

  void OnStopped(host::PlayableDirector*) {
    if (Handle != 0) _finishCallBack(Handle);
  }

  GameObjectRes _objectRes;
  VlkGame::SimpleGameTimeline timeline_;
  Action<int32_t> _finishCallBack;
  bool _resumeIntelligenceRescue = false;
};

TimelineAnimationMod& TimelineAnimationMod::Inst() {
  static auto* inst = new TimelineAnimationMod;
  return *inst;
}

int32_t TimelineAnimationMod::Play(const std::string& assetName, Action<int32_t> finishCallBack, const host::Vec3& pos,
                                   const host::Quat& rot) {
  auto animation = std::make_shared<TimelineAnimation>();
  // The handle must be set before Play, since OnLoaded does nothing while it is 0.
  int32_t handle = animation->Handle = _animList.Add(animation);
  animation->Play(assetName, std::move(finishCallBack), pos, rot);
  return handle;
}

void TimelineAnimationMod::Stop(int32_t& handle) {
  if (std::shared_ptr<TimelineAnimation> animation = _animList[handle]) {
    // The entry found belongs to another handle: it plays on, and the caller's handle stays as it
    // is.
    if (animation->Handle != handle) return;
    _animList.Remove(std::exchange(handle, 0));  // first: the handle may live in what the callback holds
    return animation->Clear();
  }
  // Nothing is listed under it, as after Clear, so the stale handle is just reset.
  handle = 0;
}

void TimelineAnimationMod::ResumeIntelligenceRescue(int32_t handle) {
  if (_animList[handle]) _animList[handle]->ResumeIntelligenceRescue();
}

void TimelineAnimationMod::OnLodChanged(int lod) {
  for (int slot = 0; slot < _animList.Count(); ++slot)
    if (_animList[slot]) _animList[slot]->Layer(lod < kFirstFarLod ? LayerConst::Layer_Default : LayerConst::Layer_NoDrawUI);
}

void TimelineAnimationMod::Start() {
  VlkModule::Start();
  Wire(true);
}

// Start and Dispose share this list, so what is connected is also what gets disconnected.
void TimelineAnimationMod::Wire(bool on) {
  const Wiring wire{on};
  wire(Facade::Story::GetPlayerRace, &PlayerRace);
  wire(MapSlots::GetPlayerRace, &PlayerRace);
  wire(MapSlots::GetPlayerColor, &PlayerColor);
  wire(MapModMain::Inst().Event_OnLodChanged, {this, &TimelineAnimationMod::OnLodChanged});
}

void TimelineAnimationMod::Update() { TimelineExt::TimelineEntityControlMgr::Inst().Update(); }

void TimelineAnimationMod::Clear(int mode) {
  // A reconnect leaves running timelines alone. Other modes stop them without calling their
  // callbacks.
  if (mode == ClearMode::ForReconnect) return;
  for (int slot = 0; slot < _animList.Count(); ++slot)
    if (std::shared_ptr<TimelineAnimation> animation = _animList[slot]) animation->Clear();
  _animList.Clear();
}

void TimelineAnimationMod::Dispose() {
  VlkModule::Dispose();
  // Any mode but ForReconnect would do; that one would keep the animations.
  Clear(ClearMode::ForLogin);
  Wire(false);
}

}  // namespace SlgGame
