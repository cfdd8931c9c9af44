/*
 * Checks one rendered frame against what the world is wanted to hold, and keeps the first mismatch
 * as text in wrong. Look places the camera; then Watch turns the recorded draws into drawn_ and
 * compares them with the beings, their horses and riders, while the other Watch methods check
 * walks, residents, fishes, songs and beacons by the same list or by live positions. Draws are
 * told apart by two marks: the blue channel gives the number of the owner, the triangle count
 * gives the kind of thing. Since culling, loading and movement take some frames, many checks wait
 * for settled_ or excuse whoever has just moved. So Watch must have filled drawn_ before the
 * methods that read it run.
 */
#pragma once
// Looks at the zoo in every frame: whoever is out must show, once and with all that he bears, and of the others nothing.
#include "army/managers/GameEntityManager.h"
#include "ecs/EcsTest.h"
#include "ecs/particles/ParticleComponents.h"
#include "ecs/rendering/CMeshRenderer.h"
#include "fuzz/Seeds.h"
#include "fuzz/Speakers.h"
#include "fuzz/beings/Zoo.h"
#include "host/base/Strings.h"
#include "host/draw/ColorSpace.h"
#include "host/draw/RecordingGpu.h"
#include "host/draw/Renderer.h"
#include "host/objects/Transform.h"
#include "host/particles/ParticleSystem.h"
#include "host/particles/TrailRenderer.h"

namespace Beings {

using ECS::Zarn::GameEntityManager;

class ZooWatch : public EcsTest, public RandomHistory, protected Wanted {
 public:
  std::string wrong;

 protected:
  // One instance of a draw, not one draw: a call with three worlds gives three of these, each with
  // the triangle count of the shared mesh.
  struct Drawn {
    size_t triangles;
    Mat4 at;
    Vec4 color;
    float frame;
    bool flashes;
  };

  // The height is kept because InView and WatchFishes derive from it how much of the ground the
  // camera must be showing.
  void Look(const Vec3& at, float height) {
    height_ = height;
    camera->transform()->Position(at + Vec3(0, height, 0));
  }
  // Goes up the chain of bearers: one hidden bearer hides everybody it carries, however deep. A
  // bearer number that isn't found counts as no bearer.
  bool Shows(const Being& being) {
    const Being* bearer = Numbered(being.bearer);
    return being.visible && (!bearer || Shows(*bearer));
  }
  // 1 where it surely is, -1 where it surely isn't.
  int InView(const Being& being) {
    // A move of the being or of anybody who bears it makes the answer 0 for the next frames, even
    // with the camera off, as the picture may still lag behind.
    for (const Being* one = &being; one; one = Numbered(one->bearer))
      if (one->moved >= host::Clock::FrameCount() - 3) return 0;
    const Vec3 at = Position(being.entity);
    const Vec3 way = glm::abs(at - camera->transform()->Position());
    const float far = std::max(way.x, way.z);
    // Between the two limits lies a band where neither answer is certain. At a height of 50, a
    // being up to 42 away along both axes is surely seen, one beyond 65 on either axis surely
    // isn't, and one at 50 gives 0.
    return !camera->Enabled() ? -1 : far < height_ - 8 ? 1 : far > height_ + 15 ? -1 : 0;
  }
  // The result points into beings, so it must not be kept across a change of that container. Null
  // means that nobody has this number.
  Being* Numbered(int number) {
    const auto found = std::ranges::find(beings, number, &Being::number);
    return found == beings.end() ? nullptr : &*found;
  }
  // Only the first complaint is kept and told, as later ones often follow from it. The order of
  // the checks therefore decides which one is reported.
  void Complain(const std::string& what) {
    if (wrong.empty()) {
      wrong = "  " + what + "\n";
      Tell("--- {0}", what);
    }
  }
  // Takes the log first, so that each call judges only what was logged since the last one. Any
  // line left after the expected ones are cut out is a complaint.
  void Watch(float seconds) {
    std::string logged = log.Take();
    // Cuts from the match through the end of its line. Without a newline, npos + 1 wraps to 0 and
    // the count becomes huge, so erase simply goes to the end of the text.
    for (size_t at; (at = logged.find("[EntityAsset.Load] Absent.prefab")) != logged.npos;)
      logged.erase(at, logged.find('\n', at) + 1 - at);
    logged = host::ReplaceAll(logged, "FindRendererFeature: MapOutline not exist\n", "");  // there is none
    if (!logged.empty()) Complain("logged " + logged);

    drawn_.clear();
    for (const auto& draw : gpu_.draws) {
      // Only draws that give each instance a color can be traced to an owner; the others are left
      // out of all checks.
      if (!draw.instanceValues.contains("_Color")) continue;
      for (size_t i = 0; i < draw.worlds.size(); ++i)
        drawn_.push_back({draw.count / 3, draw.worlds[i], draw.instanceValues.at("_Color")[i],
                          draw.instanceValues.at("_FrameIndex")[i].x, std::ranges::count(draw.keywords, "FLASH") > 0});
    }
    // The fourth column of the matrix is the place. Meshes whose triangle count ends in 5 are the
    // fishes.
    for (const Drawn& one : drawn_)
      if (!IsInZoo(one.at[3]) && one.triangles % 10 != 5)  // fishes may lose their way for a while
        Complain(Format("{0} triangles are drawn at {1}", one.triangles, Round(one.at[3])));
    for (const GameObject* object : Objects())
      if (!IsInZoo(object->transform()->Position())) Complain("astray: " + Look(*object));
    WatchShots(seconds);

    for (Being& being : beings) {
      // Ends the whole check, not just this being's turn, since everything below reads the
      // position and components of a live entity.
      if (!EntityHelper::IsLive(being.entity)) return Complain(Format("{0} is gone", being.number));
      const bool shows = Shows(being);
      // The number is stored as a gamma value in tenths, so being 3 is looked for at the linear
      // value of 0.3. Numbers must stay distinct by more than the tolerance of 0.001.
      const float blue = host::GammaToLinear(float(being.number) / 10);
      int figures = 0, torches = 0, marks = 0;
      for (const Drawn& one : drawn_) {
        if (std::fabs(one.color.b - blue) > 0.001f) continue;
        if (!shows) Complain(Format("{0} triangles of {1} show", one.triangles, being.number));
        // A figure has 1 or 11 triangles, or 3 or 13 for kFigures[2]. The limit of 20 keeps larger
        // meshes with the same last digit, such as the 72 of a mark, from being counted as figures
        // in future.
        figures += one.triangles < 20 && one.triangles % 10 == (being.figure == kFigures[2] ? 3 : 1);
        torches += one.triangles == 2 || one.triangles == 12;
        marks += one.triangles == 72;
        // After a move, old draws may still be at the former place, so the position is judged only
        // once three frames have passed.
        if (being.moved < host::Clock::FrameCount() - 3 && !IsNear(being, one.at[3]))
          Complain(Format("{0} triangles of {1} are at {2}", one.triangles, being.number, Round(one.at[3])));
        // The end of a flash gets a grace of two frames of the present length and the one before.
        // With frames of 0.1 and an end at 10.0, it is late only after 10.3.
        if (one.flashes && time_ - 2 * seconds - last_ > being.flashes) Complain(Format("{0} still flashes", being.number));
      }
      // An empty buffer leaves the horse found earlier in place, so WatchHorse goes on checking
      // it.
      if (const auto parts = entities.FindBuffer<CSkinEntityReference>(being.entity); !parts.IsEmpty())
        being.horse = parts[0].targetEntity;
      if (being.horse) WatchHorse(being, shows, blue);
      const int inView = InView(being);
      // Out of view the figure must be drawn zero times, in view exactly once. Until the renderer
      // component has arrived, zero is right in view too. An uncertain view of 0 skips the check.
      if (shows && inView && figures != int(inView > 0 && entities.HasComponent<CMeshRenderer>(being.entity)))
        Complain(Format("{0} shows {1} times", being.number, figures));
      // Torches and marks load on their own, later than the figure, so they are compared only
      // after more than 8 settled frames. Torches are the arms plus one for kFigures[1]: two arms
      // on that figure make three.
      if (shows && inView > 0 && settled_ > 8) {
        if (const int all = being.arms + (being.figure == kFigures[1]); all != torches)
          Complain(Format("{0} has {1} torches, but {2} show", being.number, all, torches));
        const auto all = std::ranges::count_if(being.riders, [](const Rider& rider) {
          return rider.visible && rider.asset == std::string_view("Paint.mat") && EntityHelper::IsLive(rider.entity);
        });
        if (all != marks) Complain(Format("{0} has {1} marks, but {2} show", being.number, all, marks));
      }
      for (Rider& rider : being.riders) WatchRider(being, rider, shows);
      // Must follow WatchRider, which first judges whether the end came too early. A dead rider
      // with until 0 stays in the list, as it was never allowed to end.
      std::erase_if(being.riders, [](const Rider& rider) { return rider.until && !EntityHelper::IsLive(rider.entity); });
    }
  }
  // Each clip takes five frames in the order of kClips, so frame 12 gives 12 / 5 = 2 and must
  // belong to kClips[2].
  void WatchClip(const Being& being) {
    const float blue = host::GammaToLinear(float(being.number) / 10);
    for (const Drawn& one : drawn_)
      if (std::fabs(one.color.b - blue) < 0.001f && (one.triangles == 1 || one.triangles == 11) &&
          kClips[int(one.frame) / 5] != being.clip)
        Complain(Format("{0} is in frame {1}, not in clip {2}", being.number, one.frame, being.clip));
  }
  // It stands below its rider, in the same frame of the same clip.
  void WatchHorse(Being& being, bool shows, float blue) {
    const Drawn *rider = nullptr, *horse = nullptr;
    for (const Drawn& one : drawn_) {
      if (std::fabs(one.color.b - blue) > 0.001f) continue;
      if (one.triangles == 1 || one.triangles == 11) rider = &one;
      if (one.triangles == 4 || one.triangles == 14) horse = &one;
    }
    const int inView = InView(being);
    const bool loaded = entities.HasComponent<CAnimationState>(being.horse) && entities.HasComponent<CAnimationState>(being.entity);
    // Counts the frames in a row in which both have their animation state; one frame without it
    // starts the count anew. Only from the third on are the two expected to agree.
    being.paired = loaded ? being.paired + 1 : 0;
    // A hidden horse is wrong at once, while a missing one is excused until the pair has been
    // loaded for three frames.
    if (inView && (being.paired > 2 || !shows) && bool(horse) != (shows && inView > 0))
      Complain(Format("{0}'s horse {1}", being.number, horse ? "shows" : "doesn't show"));
    if (!rider || !horse || being.paired < 3) return;
    // Places are compared only for a rider whom nobody bears; the frames below must agree in
    // either case.
    if (!being.bearer && glm::distance(Vec3(rider->at[3]), Vec3(horse->at[3])) > 0.01f)
      Complain(Format("{0} rides at {1}, but his horse is at {2}", being.number, Round(rider->at[3]), Round(horse->at[3])));
    if (std::fabs(rider->frame - horse->frame) > 0.01f)
      Complain(Format("{0} is in frame {1}, but his horse in {2}", being.number, rider->frame, horse->frame));
  }
  // The sign of until sets the rule: 0 must live on, a positive value is the time of its end, and
  // a negative one may end whenever it likes. Living on too long is excused for two frames and
  // reported in the third.
  void WatchRider(const Being& being, Rider& rider, bool shows) {
    const bool lives = EntityHelper::IsLive(rider.entity);
    if (!lives && (rider.until == 0 || time_ < rider.until)) Complain(Format("{0}'s {1} ends early", being.number, rider.asset));
    if (lives && rider.until > 0 && time_ > rider.until + 0.001 && ++rider.overdue > 2)
      Complain(Format("{0}'s {1} doesn't end", being.number, rider.asset));
    if (!lives) return;
    if (rider.follows && !rider.links && !being.track.empty()) WatchParticles(being, rider.entity, shows && rider.visible);
    const auto* object = entities.GetComponentObject<host::Transform>(rider.entity);
    if (object && rider.follows && !being.track.empty()) WatchObject(being, *object->gameObject());
    // The object must be active exactly when both the being and the rider itself show. It is asked
    // in the hierarchy, so an inactive parent counts as hidden.
    if (object && rider.follows && object->gameObject()->ActiveInHierarchy() != (shows && rider.visible))
      Complain(Format("{0}'s {1} {2}", being.number, rider.asset, shows ? "doesn't show" : "shows"));
  }
  // Also records the track that IsNear and WatchObject rely on, which is why the place is added
  // before the early return for those who are borne or have just moved.
  void WatchWalk(Being& being, float seconds) {
    const Vec3 at = Position(being.entity), before = being.track.empty() ? at : being.track.back().second;
    being.track.emplace_back(seen_, at);
    while (being.track.front().first < seen_ - 2.5 * double(beings.size())) being.track.pop_front();
    if (being.bearer || being.moved >= host::Clock::FrameCount() - 1) return;
    // Allows one percent and 0.01 for rounding: at speed 5 and a frame of 0.1, a step of up to
    // 0.515 passes. Without speed, the being must stand at its place.
    if (glm::distance(at, before) > being.speed * seconds * 1.01f + 0.01f && being.speed)
      Complain(Format("{0} leaps from {1} to {2}", being.number, Round(before), Round(at)));
    if (!being.speed && glm::distance(at, being.place) > 0.01f)
      Complain(Format("{0} is at {1} instead of {2}", being.number, Round(at), Round(being.place)));
  }
  void WatchResident(const Resident& resident, const Vec3& before, float seconds) {
    const Vec3 at = resident.agent->Position();
    // The limit is 40 a second for all residents, so a frame of 0.1 allows a step of 4.05.
    if (glm::distance(at, before) > 40 * seconds * 1.01f + 0.01f)
      Complain(Format("{0} leaps from {1} to {2}", resident.number, Round(before), Round(at)));
  }
  // Each resident shows once, with a shadow.
  void WatchResidents() {
    int shadows = 0, out = 0;
    // Shadows share the blue of 0.95, so they can only be counted together, not matched to single
    // residents.
    for (const Drawn& one : drawn_) shadows += std::fabs(one.color.b - host::GammaToLinear(0.95f)) < 0.001f;
    for (const Resident& resident : residents) {
      const float blue = host::GammaToLinear(float(resident.number) / 10);
      int figures = 0;
      for (const Drawn& one : drawn_) figures += std::fabs(one.color.b - blue) < 0.001f;
      out += resident.visible;
      if (resident.visible ? figures != 1 && settled_ > 4 : figures)
        Complain(Format("{0} shows {1} times", resident.number, figures));
    }
    if (shadows != out && settled_ > 4) Complain(Format("{0} residents are out with {1} shadows", out, shadows));
  }
  // The counts hold only if the whole zoo is in view, hence the height of 95 at least. The
  // residents are checked here for the same reason.
  void WatchFishes() {
    if (height_ < 95 || !camera->Enabled()) return;
    WatchResidents();
    int all = 0;
    for (const Drawn& one : drawn_) all += one.triangles == 5 || one.triangles == 15;
    // When no fish is wanted, one settled frame is enough; otherwise more than four must pass.
    if (const int wanted = pondShows ? int(fishes * 10) : 0; all != wanted && (settled_ > 4 || wanted == 0) && settled_)
      Complain(Format("{0} fishes of {1}", all, wanted));
  }
  void WatchSongs() {
    const std::vector<Vec3> places = Speakers::Inst().Places();
    for (const Vec3& place : places)
      if (!IsInZoo(place)) Complain(Format("a song from {0}", Round(place)));
    int endless = 0;
    for (const Being& being : beings) endless += being.songs;
    // Only too few is wrong: other songs that do end may be playing as well.
    if (int(places.size()) < endless && settled_ > 4) Complain(Format("{0} songs instead of {1}", places.size(), endless));
  }
  void WatchBeacons() {
    for (const Beacon& beacon : beacons) {
      const auto* object = entities.GetComponentObject<host::Transform>(GameEntityManager::Inst().Find(beacon.number));
      if (object && object->gameObject()->ActiveSelf() != beacon.visible)
        Complain(Format("beacon {0} {1}", beacon.number, beacon.visible ? "doesn't show" : "shows"));
      if (object && glm::distance(object->Position(), beacon.place) > 0.01f)
        Complain(Format("beacon {0} is at {1} instead of {2}", beacon.number, Round(object->Position()), Round(beacon.place)));
    }
  }
  // A shot follows its target, so it may leap when the target or anybody bearing it has just
  // moved. Otherwise two frames of flight plus 6 are allowed: speed 30 and frames of 0.1 give 12.
  void WatchShots(float seconds) {
    for (Shot& shot : shots_) {
      if (!EntityHelper::IsLive(shot.entity)) continue;
      const Vec3 at = Position(shot.entity);
      bool excused = false;
      for (const Being* target = Numbered(shot.target); target; target = Numbered(target->bearer))
        excused |= target->moved >= host::Clock::FrameCount() - 4;
      if (!excused && glm::distance(at, shot.at) > shot.speed * (seconds + last_) + 6)
        Complain(Format("a shot leaps from {0} to {1}", Round(shot.at), Round(at)));
      // Updated even after an excused leap, or the next frame would measure from the old place and
      // complain then.
      shot.at = at;
    }
    std::erase_if(shots_, [](const Shot& shot) { return !EntityHelper::IsLive(shot.entity); });
  }
  // That is where it has been lately.
  bool IsNear(const Being& being, const Vec3& at) const {
    return glm::distance(Position(being.entity), at) < 20 ||
           std::ranges::any_of(being.track, [&](const auto& place) { return glm::distance(place.second, at) < 20; });
  }
  // Uses one box around all places of the track, widened by 20, rather than IsNear, since a trail
  // or particle may lie between two recorded places.
  void WatchObject(const Being& being, const GameObject& object) {
    Vec3 low = Position(being.entity), high = low;
    for (const auto& [time, place] : being.track) {
      low = glm::min(low, place);
      high = glm::max(high, place);
    }
    auto isNear = [&](const Vec3& at) {
      return glm::all(glm::greaterThan(at, low - 20.0f)) && glm::all(glm::lessThan(at, high + 20.0f));
    };
    if (!isNear(object.transform()->Position())) Complain(Format("{0} is far from {1}", Look(object), being.number));
    for (const auto* particles : object.GetComponentsInChildren<host::ParticleSystem>()) {
      std::vector<host::ParticleSystem::Particle> all(size_t(particles->ParticleCount()));
      particles->GetParticles(all);
      for (const auto& one : all)
        if (!isNear(one.position)) Complain(Format("{0} has a particle at {1}", Look(object), Round(one.position)));
    }
    for (const auto* trail : object.GetComponentsInChildren<host::TrailRenderer>())
      if (const host::Bounds bounds = trail->Bounds();
          trail->PositionCount() > 1 && !(isNear(bounds.center - bounds.extents) && isNear(bounds.center + bounds.extents)))
        Complain(Format("{0} draws a trail from {1} to {2}", Look(object), Round(bounds.center - bounds.extents),
                        Round(bounds.center + bounds.extents)));
  }
  // Those of effects that go with somebody lie where he has been.
  void WatchParticles(const Being& being, Entity entity, bool shows) {
    if (!shows && camera->Enabled() && !entities.FindBuffer<ParticleVertex>(entity).IsEmpty())
      Complain(Format("particles of {0} show", being.number));
    if (const auto* system = entities.Find<CParticleSystem>(entity)) {
      const bool inWorld = system->Data->Main.SimulationSpace == ParticleSimulationSpace::World;
      for (const ParticleElement& one : entities.FindBuffer<ParticleElement>(entity)) {
        // Particles simulated in the world already hold world positions; the others must first go
        // through the entity's matrix.
        const Vec3 at = inWorld ? one.Position : entities.Read<LocalToWorld>(entity).TransformPoint(one.Position);
        if (!IsNear(being, at)) Complain(Format("a particle of {0} is at {1}", being.number, Round(at)));
      }
    }
    for (const ChildEntity& child : entities.FindBuffer<ChildEntity>(entity)) WatchParticles(being, child.Value, shows);
  }
  static bool IsInZoo(const Vec3& at) {
    return at.x > kWest && at.x < kWest + 100 && at.z > kWest && at.z < kWest + 100 && at.y > 60 && at.y < 130;
  }
  // Those that show.
  std::vector<const GameObject*> Objects() const {
    std::vector<const GameObject*> objects;
    if (GameObject* root = GameObject::Find("ECSGameObject"))
      for (host::Transform* child : root->transform()->Children())
        if (child->gameObject()->ActiveSelf()) objects.push_back(child->gameObject());
    return objects;
  }
  static std::string Look(const GameObject& object) {
    const host::Transform& at = *object.transform();
    std::string look = Format("{0} at {1}, facing {2}, {3} large", object.Name(), Round(at.Position()), Round(at.Forward()),
                              Round(at.LossyScale().x));
    for (const auto* particles : object.GetComponentsInChildren<host::ParticleSystem>())
      look += Format(", {0}, in {1}, {2} large", particles->IsPlaying() ? "playing" : "still",
                     Round(particles->Main().startColor.Vector()), Round(particles->transform()->LossyScale().x));
    for (const auto* renderer : object.GetComponentsInChildren<host::Renderer>())
      look += renderer->Enabled() ? ", drawn" : ", not drawn";
    return look;
  }
  // Rounds to steps of 0.02, so 1.234 becomes 1.24. Adding 0 turns a negative zero into a plain
  // one, so that equal places give equal text.
  static float Round(float value) { return std::round(value * 50) / 50 + 0.0f; }
  static std::string Round(const Vec3& v) { return Format("{0} {1} {2}", Round(v.x), Round(v.y), Round(v.z)); }

  std::vector<Shot> shots_;
  std::vector<Drawn> drawn_;
  int settled_ = 0;  // for how many frames nothing has happened or been loaded
  // This class reads the clocks and frame counts here but doesn't advance them; whoever derives
  // from it must do so for each frame.
  double time_ = 0, seen_ = 0;
  float last_ = 0;    // how long the frame before took: a patrol stands still in the one in which it turns
  float height_ = 0;  // of the camera
  // Its draws must be those of the present frame alone, as one left from an earlier frame would
  // count as a second figure.
  host::RecordingGpu gpu_;
};

}  // namespace Beings
