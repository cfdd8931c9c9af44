/*
 * Turns a route from the server into the timed points that MarchPath walks. Plain points and
 * segments are timed from where the object is now, by distance and speed; timed points bring their
 * times along or have them worked out back from the sync position. Either way SetRouteList stores
 * the sync position, UpdateRoutePosList rebuilds the points and picks the current index, and
 * StartPath hands the result to MarchPath. RouteVersion marks a new move, which the next refresh
 * reports once.
 */
#include "worldmap/objects/components/moving/MapObjRoutePathComponent.h"

#include "engine/core/D.h"
#include "game/TimeMod.h"
#include "host/base/Numbers.h"
#include "messages/game/basics.h"
#include "messages/game/marches.h"
#include "util/CommonUtil.h"
#include "util/math/MathUtil.h"
#include "worldmap/objects/components/moving/MapObjMarchStateComponent.h"
#include "worldmap/objects/model/ObjectDataBase.h"

using ECS::Zarn::BPVector3;
using host::Vec3;
using Utils::MathUtil;

namespace SlgGame {

namespace {
int64_t Now() { return TimeMod::Inst().GetServerTimeMS(); }
float Across(const Vec3& from, const Vec3& to) { return MathUtil::DistanceTo(from, to, true); }
// Fractions of a millisecond are cut off, so 0.0625 seconds add 62.
int64_t Later(int64_t time, float seconds) { return host::WrapAdd(time, host::Truncate<int64_t>(seconds * 1000)); }

// A route as it was sent: points, or in their place segments with speeds of their own.
struct SentRoute {
  MapObjRoutePathComponent::Points points;
  MapObjRoutePathComponent::Segments segments;
  float speed;
  int index;
  // Members are initialised in the order of declaration, so this has to stay above `passed`, which
  // is capped by it.
  int count = int(segments.empty() ? points.size() : segments.size());
  int passed = std::min(index, count);  // the last point that lies behind

  ServerPos At(int i) const {
    auto* pos = segments.empty() ? points[size_t(i)] : segments[size_t(i)]->Pos();
    return pos ? ServerPos(*pos) : ServerPos();
  }
  float SpeedTo(int i) const {
    const int32_t own = segments.empty() ? 0 : segments[size_t(i)]->Speed();
    // A segment's own speed comes in ten-thousandths, so 25000 is 2.5; 0 means the speed of the
    // march.
    return own ? float(own) * 0.0001f : speed;
  }
  bool CanBeWalked() const {
    // Only the legs ahead are timed, so only their speeds must be positive. The negated test turns
    // away NaN as well.
    for (int i = passed + 1; i < count; ++i)
      if (!(SpeedTo(i) > 0)) return false;
    return count > 0;
  }
  // From there along the points that lie ahead.
  int64_t Milliseconds(Vec3 from) const {
    int64_t sum = 0;
    float length = 0;
    for (int i = passed + 1; i < count; ++i) {
      const Vec3 next = WorldPosition(At(i));
      const float leg = Across(std::exchange(from, next), next);
      sum = Later(sum, leg / SpeedTo(i));
      length += leg;
    }
    // With one speed the whole length is divided once and cut once; segments are cut leg by leg.
    // Two legs of 62.5 ms make 125 here for points, but 124 for segments.
    return segments.empty() ? Later(0, length / speed) : sum;
  }
};
}  // namespace

void MapObjRoutePathComponent::SetRouteList(ObjectDataBase& obj, Points routePosList, Segments routeList, const Vec3& syncPos,
                                            int64_t state) {
  syncPos_ = syncPos;
  int64_t reach = 0, total = 0;
  UpdateRoutePosList(obj, state, routePosList, routeList, reach, total);
  totalTimeMS_ = MarchPath.TotalTimeMs = total;
  serverReachTimeMS_ = reach;
  StartPath(reach);
  MarchPath.IsStay = false;
}

void MapObjRoutePathComponent::SetRouteList(ObjectDataBase& obj, TimedPoints routeList, const Vec3& syncPos, int64_t state,
                                            bool isRecalcReachTime) {
  syncPos_ = syncPos;
  int64_t reach = 0;
  UpdateRoutePosList(obj, state, isRecalcReachTime, routeList, reach);
  // With the server's times ReachTimeMS keeps what its setter was given, and only the path takes
  // the time of the last point.
  if (isRecalcReachTime) serverReachTimeMS_ = reach;
  StartPath(reach);
  MarchPath.IsStay = !MapObjMarchStateComponent::IsMovingState(Owner->ObjType(), state);
}

void MapObjRoutePathComponent::StartPath(int64_t reachTime) {
  MarchPath.SyncPos = syncPos_;
  MarchPath.SyncPosTimeMS = syncPosTimeMS_;
  MarchPath.ReachTimeMs = reachTime;
  MarchPath.Speed = speed_;
  const auto& route = MarchPath.RoutePosList();
  // An index equal to the size passes, which lets an empty route stand still at index 0.
  if (size_t(syncRouteIndex_) <= route.size()) {
    MarchPath.CurRouteIndex = syncRouteIndex_;
    return;
  }
  // Otherwise the first point due after the sync time is taken, and if there is none the path
  // keeps the index it had.
  auto ahead = std::ranges::find_if(route, [&](const BPVector3& point) { return point.reachTime > syncPosTimeMS_; });
  if (ahead != route.end()) MarchPath.CurRouteIndex = int(ahead - route.begin());
  VlkGame::D::Error(" RoutePosList invalid. routeIndex: {0}, pointCount: {1}  容错处理以后 CurRouteIndex={2}", syncRouteIndex_,
                    route.size(), MarchPath.CurRouteIndex);
}

// Without points the path answers with the sync position.
int64_t MapObjRoutePathComponent::StandStill() {
  ClearRoutePosList();
  syncRouteIndex_ = 0;
  return Now();
}

Vec3 MapObjRoutePathComponent::OnBattleField(ServerPos offset) const {
  // Scaling happens in whole server units before the turn: with scale 0.5 and centre 100, an
  // offset of -3 becomes -1 and gives 99.
  auto scaled = [&](int32_t centre, int32_t by) { return host::WrapAdd(centre, host::Truncate(BattleScale * float(by))); };
  return TurnedWithField(WorldPosition({scaled(BattlePosition.x, offset.x), scaled(BattlePosition.y, offset.y)}));
}

void MapObjRoutePathComponent::UpdateRoutePosList(ObjectDataBase& obj, int64_t, Points routeListMsg, Segments routeList,
                                                  int64_t& reachTimeMs, int64_t& totalTimeMs) {
  ClearRoutePosList();
  // A null list only clears the path: index, times and ServerRouteList stay. An empty one goes on
  // and ends in StandStill.
  if (!routeListMsg) return;
  serverRoute_.clear();
  for (auto* point : routeListMsg) serverRoute_.emplace_back(*point);

  const SentRoute sent{routeListMsg, routeList, speed_, syncRouteIndex_};
  if (!sent.CanBeWalked()) {
    reachTimeMs = StandStill();
    return;
  }
  const Vec3 here = obj.Position();
  totalTimeMs = sent.Milliseconds(here);

  auto& route = MarchPath.RoutePosList();
  const int64_t now = Now();
  int64_t time = now;
  int inserted = 0;
  Vec3 previous = syncPos_;
  syncRouteIndex_ = 0;
  for (int i = 0; i < sent.count; ++i) {
    BPVector3& point = route.emplace_back();
    point.speed = sent.SpeedTo(i);
    point.pos = IsBattlePath ? OnBattleField(sent.At(i)) : WorldPosition(sent.At(i));
    if (i > sent.passed) {
      point.duration = Across(previous, point.pos) / point.speed;
      point.reachTime = time = Later(time, point.duration);
    } else if (i == sent.passed && MathUtil::SqrDistanceTo(point.pos, here) > 0.1f) {
      // The object is more than about 0.32 units (the root of 0.1) off the last passed point, so
      // its own place becomes a point and the legs ahead start there. push_back may move the
      // storage, so `point` must not be used after it.
      route.push_back({.pos = here, .reachTime = now});
      inserted = 1;
    } else {
      // A second in the past, so that the point counts as reached.
      point.reachTime = now - 1000;
    }
    previous = route.back().pos;
    // The last point reached, moved on by one for an inserted place. With four points, index 1
    // passed and a place inserted, i = 1 gives 2, which is that place in the new list.
    if (now >= route.back().reachTime) syncRouteIndex_ = std::min(i + inserted, sent.count - 1);
  }
  reachTimeMs = route.back().reachTime;
}

Vec3 MapObjRoutePathComponent::PlaceOf(ServerPos pos) const {
  return IsRtsPath ? CommonUtil::HomeGrid2WorldPosition(pos.x, pos.y, HomePosition) : WorldPosition(pos);
}

// When it must have left the first point, to be at the sync position at the sync time.
int64_t MapObjRoutePathComponent::StartTime(TimedPoints points) const {
  if (syncRouteIndex_ == 0) return syncPosTimeMS_;
  // Needs at least one point, or the subtraction wraps; the caller has turned away empty lists and
  // speeds that are not positive.
  size_t last = std::min(size_t(syncRouteIndex_), points.size() - 1);
  float walked = 0;
  Vec3 previous(0);
  for (size_t i = 0; i <= last; ++i) {
    if (!points[i]->RoutePos()) continue;
    Vec3 next = PlaceOf(*points[i]->RoutePos());
    // The last leg ends at the sync position, not at the point. For points at 0, 10 and 20, index
    // 2, sync position 14 and speed 2, it has walked 10 + 4 and started 7000 ms before the sync
    // time.
    if (i == last) walked += Across(syncPos_, previous);
    else if (i >= 1) walked += Across(next, previous);
    previous = next;
  }
  return Later(syncPosTimeMS_, -walked / speed_);
}

void MapObjRoutePathComponent::UpdateRoutePosList(ObjectDataBase&, int64_t, bool reCalcReachTime, TimedPoints routeListMsg,
                                                  int64_t& reachTimeMs) {
  ClearRoutePosList();
  if (!routeListMsg) return;
  if (routeListMsg.empty() || (reCalcReachTime && speed_ <= 0)) {
    reachTimeMs = StandStill();
    return;
  }
  auto& route = MarchPath.RoutePosList();
  const int count = int(routeListMsg.size());
  const int64_t now = Now();
  // StartTime reads the index that was sent, so it must come before the reset below.
  int64_t time = reCalcReachTime ? StartTime(routeListMsg) : 0;
  Vec3 previous = syncPos_;
  syncRouteIndex_ = 0;
  for (int i = 0; i < count; ++i) {
    const auto& sent = *routeListMsg[size_t(i)];
    if (!sent.RoutePos()) {
      VlkGame::D::Error("[UpdateRoutePosList]下发路点数据非法: HasFlyPoinId=false && HasFlyPoin=false");
      continue;
    }
    BPVector3& point = route.emplace_back();
    point.pos = PlaceOf(*sent.RoutePos());
    if (reCalcReachTime && i >= 1) point.duration = Across(previous, point.pos) / speed_;
    point.reachTime = time = reCalcReachTime ? Later(time, point.duration) : sent.ReachTime();
    // Here the index names the next point to reach, not the last one reached: times 100, 200 and
    // 300 at 250 give 2. After the end it stays on the last.
    if (now >= time) syncRouteIndex_ = std::min(i + 1, count - 1);
    previous = point.pos;
  }
  reachTimeMs = route.empty() ? StandStill() : route.back().reachTime;
}

void MapObjRoutePathComponent::RouteVersion(int64_t version) {
  // Store runs first, so the version is kept in either case. After a route from points or segments
  // both times are equal, and the same version is a new move only once one of them has changed.
  if (!Store(routeVersion_, version) && serverReachTimeMS_ == MarchPath.ReachTimeMs) return;
  newMove_ = true;
  moveVersion_ = host::WrapAdd(moveVersion_, 1);
}

void MapObjRoutePathComponent::SyncPosTimeMS(int64_t time) { syncPosTimeMS_ = time ? time : Now(); }

std::string MapObjRoutePathComponent::GetRouteListDebugString(std::span<const BPVector3> vlist) {
  std::string text;
  for (size_t i = 0; i < vlist.size(); ++i) text += host::Format("{0}={1}; ", i, MathUtil::Vector3ToString(vlist[i].pos));
  return text;
}

void MapObjRoutePathComponent::Clear() {
  newMove_ = false;
  _dirty = 0;
  syncPosTimeMS_ = serverReachTimeMS_ = 0;
  syncRouteIndex_ = 0;
  // Lets version 0 count as new after a Clear. moveVersion_ is left alone, so the next move still
  // gets a new number.
  routeVersion_ = -1;
  speed_ = BattleScale = 0;
  syncPos_ = Vec3(0);
  MarchPath.Clear();
}

void MapObjRoutePathComponent::OnRefreshEvent(uint64_t& mask) {
  if (std::exchange(newMove_, false)) mask |= Bit::RoutePathChanged;
  IMapObjDataComponent::OnRefreshEvent(mask);
}

}  // namespace SlgGame
