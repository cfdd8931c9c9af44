#pragma once
// The sample's map and its players' views of it. What stands on it and what happens there is up to scripts/ (see Script.h):
// they add, change and remove things, and the world tells whoever sees them. Every connection is the same player.
#include <map>
#include <memory>
#include <random>
#include <set>
#include <span>
#include <unordered_set>

#include "sample/server/game/Thing.h"

namespace sample {

class Mischief;

uint32_t IdOf(const google::protobuf::Descriptor& message);

class Viewer {
 public:
  virtual ~Viewer() = default;
  virtual bool Open() const = 0;
  virtual void Close() = 0;
  virtual void Send(const google::protobuf::Message& message) = 0;

  View view;
  std::unordered_set<int64_t> knows;  // the ids that it was told of
};

class World {
 public:
  using Edit = std::function<void(MapObject&)>;
  using Step = std::function<void()>;

  explicit World(double now);

  const Ground ground;
  std::mt19937 random{7};        // the same world every time
  Mischief* mischief = nullptr;  // while there is one, it spoils what the players are sent

  double Now() const { return now_; }  // seconds since 1970
  int32_t In(double seconds) const { return int32_t(now_ + seconds); }
  Place Home() const { return ground.Sites()[0].place; }
  static constexpr Place TrialGround{616, 411};  // where nothing may stand
  const std::map<int64_t, Thing>& Things() const { return things_; }
  const Thing* Find(int64_t id) const;
  const Thing* Nearest(Kind kind, Place to, const std::function<bool(const Thing&)>& fits = {}) const;
  // The nearest open place that is `room` away from water and rock, and a little more from all that stands.
  Place FreePlace(Place near, double room = 3) const;

  // Each tells the players. Changing, moving or removing what is gone does nothing.
  int64_t Add(Kind kind, Place place, const Edit& fill, int64_t id = 0);  // 0 takes the kind's next id
  int64_t Add(Thing thing);
  int64_t NextId(Kind kind) { return int64_t(kind) * 100'000 + ++counts_[kind] % 100'000; }
  void Change(int64_t id, const Edit& edit, SyncMapObjReasonType reason = eSMORT_None);
  // A march or monster walks along the points from now on, in place of any earlier walk.
  void Send(int64_t id, std::vector<Place> points, double speed, Step arrived, const Edit& edit = {},
            SyncMapObjReasonType reason = eSMORT_None);
  void Relocate(int64_t id, Place to);  // a castle moves away
  void Remove(int64_t id, SyncMapObjReasonType reason = eSMORT_Disappear);

  void Show(Viewer& viewer, const Thing& thing, SyncMapObjChangeType change, SyncMapObjReasonType reason);
  void Tell(const google::protobuf::Message& message);  // to all players
  void After(double seconds, Step step);
  void Every(double seconds, Step step);
  bool Cue(const std::string& name);  // false for one that no script knows
  bool held = false;                  // nothing happens and nobody arrives; who walks, walks on
  void TellStories();                 // from now on, over and over
  void DropConnections();

  // How far to each side a player is told of things, at the least. No less than "ServerViewportSize" promises.
  static constexpr double UsualSight = 60;
  double Sight() const { return sight_; }
  void Sight(double half);

  const std::vector<std::shared_ptr<Viewer>>& Viewers() const { return viewers_; }
  void Join(std::shared_ptr<Viewer> viewer) { viewers_.push_back(std::move(viewer)); }
  bool Handle(Viewer& viewer, uint32_t id, std::span<const uint8_t> body);  // false for a garbled request
  void Advance(double now);
  void FollowWalkers();  // tells the players who walks in and out of their views; ten times a second by itself

 private:
  void Changed(Thing& thing, SyncMapObjReasonType reason);

  double now_, followed_ = 0, sight_ = UsualSight;
  std::map<int64_t, Thing> things_;
  std::set<int64_t> walkers_;
  std::map<Kind, int64_t> counts_;
  std::multimap<double, Step> steps_;
  std::vector<std::shared_ptr<Viewer>> viewers_;
};

}  // namespace sample
