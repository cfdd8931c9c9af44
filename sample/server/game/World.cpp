/*
 * Keeps all that is on the map in one table by id and tells the viewers of additions, changes and
 * removals through Show, which picks the message. Advance drives it: it runs the timed steps that
 * are due, drops closed viewers, then has FollowWalkers compare the walkers with each view and set
 * off arrivals. A viewer's `knows` decides whether it hears of later changes and of a removal, so
 * whatever adds or takes away a thing must keep that set right. There are no locks: all calls
 * belong on one thread.
 */
#include "sample/server/game/World.h"

#include <algorithm>
#include <numbers>

#include "game/march_commands.pb.h"
#include "options.pb.h"
#include "sample/server/game/Script.h"

namespace sample {

uint32_t IdOf(const google::protobuf::Descriptor& message) { return message.options().GetExtension(wire::msg).id(); }

// Made at the first call, so it is there for whoever asks first, even before main.
Scripts& Scripts::All() {
  static Scripts all;
  return all;
}

World::World(double now) : now_(now) {
  for (auto& [order, start] : Scripts::All().starts) start(*this);
}

const Thing* World::Find(int64_t id) const {
  auto found = things_.find(id);
  return found == things_.end() ? nullptr : &found->second;
}

// `fits` is asked only about things nearer than the best so far, and a misfit doesn't displace
// that one. At equal distances the lower id wins.
const Thing* World::Nearest(Kind kind, Place to, const std::function<bool(const Thing&)>& fits) const {
  const Thing* nearest = nullptr;
  for (auto& [id, thing] : things_)
    if (thing.kind == kind && (!nearest || Distance(thing.At(now_), to) < Distance(nearest->At(now_), to)) &&
        (!fits || fits(thing)))
      nearest = &thing;
  return nearest;
}

Place World::FreePlace(Place near, double room) const {
  constexpr double Reach = 60, ThingsRoom = 2;
  std::vector<Place> taken;
  for (auto& [id, thing] : things_)
    if (thing.kind != Kind::March && thing.kind != Kind::Line && Distance(thing.At(now_), near) < Reach + room + ThingsRoom)
      taken.push_back(thing.At(now_));
  // Rings one unit apart, with tries about one unit apart on each. At 0 the step is 10, more than
  // a full turn, so the centre is tried once; at 10 there are 64 tries. With nothing free within
  // 60 units, `near` itself comes back, taken or not.
  for (double far = 0; far < Reach; ++far)
    for (double turn = 0; turn < 2 * std::numbers::pi; turn += 1 / (far + 0.1)) {
      Place place{std::round(near.x + far * std::cos(turn)), std::round(near.y + far * std::sin(turn))};
      auto close = [&](Place other) { return Distance(place, other) < room + ThingsRoom; };
      if (ground.Room(place) >= room && !ground.Wooded(place) && std::ranges::none_of(taken, close)) return place;
    }
  return near;
}

int64_t World::Add(Kind kind, Place place, const Edit& fill, int64_t id) {
  Thing thing{.id = id ? id : NextId(kind), .kind = kind, .place = place};
  fill(thing.record);
  return Add(std::move(thing));
}

int64_t World::Add(Thing added) {
  // A new id gets a blank thing here, whose version is FirstVersion(), so counting up from it
  // works for new and replaced things alike.
  Thing& thing = things_[added.id];
  added.version = thing.version + 1;  // above that of a thing that it replaces
  thing = std::move(added);
  if (!thing.walk.points.empty()) walkers_.insert(thing.id);
  for (auto& viewer : viewers_)
    if (thing.IsOwnMarch() || viewer->view.Has(thing, now_)) Show(*viewer, thing, eSMOCT_Add, eSMORT_Create);
  return thing.id;
}

void World::Change(int64_t id, const Edit& edit, SyncMapObjReasonType reason) {
  auto found = things_.find(id);
  if (found == things_.end()) return;
  edit(found->second.record);
  Changed(found->second, reason);
}

void World::Send(int64_t id, std::vector<Place> points, double speed, Step arrived, const Edit& edit, SyncMapObjReasonType reason) {
  auto found = things_.find(id);
  if (found == things_.end()) return;
  Thing& thing = found->second;
  // This drops the earlier walk's `arrived` too, so that one won't run any more.
  thing.walk = {std::move(points), now_, speed, std::move(arrived)};
  walkers_.insert(id);
  if (edit) edit(thing.record);
  Changed(thing, reason);
}

void World::Changed(Thing& thing, SyncMapObjReasonType reason) {
  ++thing.version;
  // Who has looked away learns of it from the version, when he looks again.
  for (auto& viewer : viewers_)
    if (thing.IsOwnMarch() || thing.id == PlayerId || (viewer->knows.contains(thing.id) && viewer->view.Has(thing, now_)))
      Show(*viewer, thing, eSMOCT_Update, reason);
}

void World::Relocate(int64_t id, Place to) {
  auto found = things_.find(id);
  if (found == things_.end()) return;
  Thing& thing = found->second;
  // Show describes the thing as it is now, so the removal must go out before the place changes. It
  // leaves `knows` alone, so the second loop still finds those who knew the thing at its old
  // place.
  for (auto& viewer : viewers_)
    if (viewer->knows.contains(id)) Show(*viewer, thing, eSMOCT_Del, eSMORT_Move);
  thing.place = to;
  ++thing.version;
  for (auto& viewer : viewers_)
    if (viewer->knows.contains(id) || viewer->view.Has(to)) Show(*viewer, thing, eSMOCT_Add, eSMORT_Move);
}

void World::Remove(int64_t id, SyncMapObjReasonType reason) {
  // Taken out but kept alive, since Show still has to describe it to those who knew it.
  auto gone = things_.extract(id);
  if (!gone) return;
  walkers_.erase(id);
  for (auto& viewer : viewers_)
    if (viewer->knows.erase(id) || gone.mapped().IsOwnMarch()) Show(*viewer, gone.mapped(), eSMOCT_Del, reason);
}

// The player's own marches have messages of their own and never enter `knows`; for them a removal
// is checked before the reason.
void World::Show(Viewer& viewer, const Thing& thing, SyncMapObjChangeType change, SyncMapObjReasonType reason) {
  if (!thing.IsOwnMarch()) {
    if (change != eSMOCT_Del) viewer.knows.insert(thing.id);
    SCMapObjChanged message;
    message.set_changetype(change);
    message.set_reason(reason);
    thing.Describe(now_, message.mutable_mapobj());
    viewer.Send(message);
  } else if (change == eSMOCT_Del) {
    SCHMarchRemove message;
    message.set_objid(thing.id);
    message.set_reason(reason);
    viewer.Send(message);
  } else if (reason == eSMORT_Addspeed) {
    SCHMarchAddSpeed message;
    message.set_objid(thing.id);
    message.set_code(Success);
    thing.Describe(now_, message.mutable_march());
    viewer.Send(message);
  } else {
    SCHMarchCreateOrUpdate message;
    thing.Describe(now_, message.mutable_march());
    viewer.Send(message);
  }
}

void World::Tell(const google::protobuf::Message& message) {
  for (auto& viewer : viewers_) viewer->Send(message);
}

void World::After(double seconds, Step step) { steps_.emplace(now_ + seconds, std::move(step)); }

void World::Every(double seconds, Step step) {
  // The next turn is booked before the step runs. Advance sets the clock to the time a step was
  // due, so the turns don't drift apart when the world moves late.
  After(seconds, [=, this] {
    Every(seconds, step);
    step();
  });
}

bool World::Cue(const std::string& name) {
  auto found = Scripts::All().cues.find(name);
  if (found == Scripts::All().cues.end()) {
    std::fprintf(stderr, "game server: no script knows the cue %s\n", name.c_str());
    return false;
  }
  found->second(*this);
  return true;
}

void World::TellStories() {
  for (const Scripts::Story& story : Scripts::All().stories) {
    // Keeps a reference to the story, which lives in the static Scripts; the cue names are copied
    // into their steps.
    auto tell = [this, &story] {
      for (auto [second, cue] : story.cues) After(second, [this, cue] { Cue(cue); });
    };
    tell();
    Every(story.seconds, tell);
  }
}

void World::DropConnections() {
  for (auto& viewer : viewers_) viewer->Close();
}

void World::Sight(double half) {
  sight_ = half;
  // Only widens: a view that already reaches farther stays as it is.
  for (auto& viewer : viewers_) viewer->view.half = std::max(viewer->view.half, half);
}

bool World::Handle(Viewer& viewer, uint32_t id, std::span<const uint8_t> body) {
  for (auto [request, answer] : Scripts::All().answers)
    if (IdOf(*request()) == id) return answer(*this, viewer, body);
  return true;  // this world knows no more
}

void World::Advance(double now) {
  // Each step runs at its own time, so that what it sets off doesn't depend on how often the world moves.
  while (!held && !steps_.empty() && steps_.begin()->first <= now) {
    // Out of the queue before it runs, so it can add steps itself. When moving to 10.0, a step due
    // at 9.2 that calls After(0.5) has its follower run at 9.7 in this same loop.
    auto due = steps_.extract(steps_.begin());
    // Steps put off while the world was held are older than the clock, which must not run back.
    now_ = std::max(now_, due.key());
    due.mapped()();
  }
  now_ = now;
  if (now < followed_ + 0.1) return;
  followed_ = now;
  std::erase_if(viewers_, [](auto& viewer) { return !viewer->Open(); });
  FollowWalkers();
}

void World::FollowWalkers() {
  // A copy, because an arrival can send or remove walkers while this loop runs; the check below
  // skips those that went meanwhile.
  for (int64_t id : std::vector(walkers_.begin(), walkers_.end())) {
    if (!walkers_.contains(id)) continue;
    Thing& thing = things_.at(id);
    for (auto& viewer : viewers_) {
      if (thing.IsOwnMarch()) break;
      bool seen = viewer->view.Has(thing, now_);
      if (seen && !viewer->knows.contains(id)) Show(*viewer, thing, eSMOCT_Add, eSMORT_ChangeView);
      if (!seen && viewer->knows.erase(id)) Show(*viewer, thing, eSMOCT_Del, eSMORT_ChangeView);
    }
    // `arrived` is emptied before it is called, so it runs once, and it can give the thing a new
    // walk or remove it. The thing mustn't be touched after this.
    if (!held && thing.walk.arrived && thing.walk.Reach() <= now_) std::exchange(thing.walk.arrived, {})();
  }
}

}  // namespace sample
