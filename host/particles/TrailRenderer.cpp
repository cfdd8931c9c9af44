/*
 * Records where an object has been and hands that path to StripRenderer as the points of its band.
 * Once a frame the loop calls FollowAll, which lets each enabled trail add its place and drop what
 * is older than its time. WorldPoints reads the record from newest to oldest, with the object's
 * present place in front.
 */
#include "host/particles/TrailRenderer.h"

#include <algorithm>

#include "host/base/Clock.h"
#include "host/objects/Loop.h"
#include "host/objects/Transform.h"

namespace host {

REGISTER(TrailRenderer);

static std::vector<TrailRenderer*>& trails = *new std::vector<TrailRenderer*>;

// Initialising this hooks FollowAll into the loop before any trail exists; the value itself means
// nothing.
const bool TrailRenderer::inFrame_ = (Loop::Simulate() += &TrailRenderer::FollowAll, true);

void TrailRenderer::FollowAll() {
  for (TrailRenderer* trail : trails) trail->Follow(Clock::Time());
}

void TrailRenderer::OnEnable() {
  Renderer::OnEnable();
  trails.push_back(this);
}

void TrailRenderer::OnDisable() {
  Renderer::OnDisable();
  std::erase(trails, this);
  // Otherwise a trail enabled again elsewhere would draw a band from its old place.
  Clear();
}

void TrailRenderer::Follow(double now) {
  Vec3 here = transform()->Position();
  // While the object rests on its only point, that point's time is renewed, so it begins to age
  // when the object leaves.
  if (points_.empty() || glm::distance(points_.back().position, here) > minVertexDistance_) points_.push_back({here, now});
  else if (points_.size() == 1 && points_[0].position == here) points_[0].time = now;
  // One point older than this limit is kept, since the end of the band lies between it and the
  // next.
  double since = now - time_;
  while (points_.size() > 1 && points_[1].time <= since) points_.erase(points_.begin());
  // One that came to rest just behind its last point would keep that stub for ever.
  if (points_.size() == 1 && points_[0].time <= since) points_[0] = {here, now};
  // The end creeps after the object, rather than going piece by piece.
  if (points_.size() < 2 || points_[0].time >= since) return;
  Point &end = points_[0], &next = points_[1];
  // With times 1 and 2 and a limit of 1.25, the end moves a quarter of the way and takes 1.25 as
  // its time, so the next frame goes on from there.
  const auto part = float((since - end.time) / (next.time - end.time));
  end = {glm::mix(end.position, next.position, part), since};
}

std::span<const Vec3> TrailRenderer::WorldPoints() const {
  std::vector<Vec3>& way = EmptyScratch();
  if (!points_.empty() && points_.back().position != transform()->Position()) way.push_back(transform()->Position());
  for (auto point = points_.rbegin(); point != points_.rend(); ++point) way.push_back(point->position);
  return way;
}

void TrailRenderer::Fields(FieldList& f) {
  StripRenderer::Fields(f);
  f("time", time_);
  f("minVertexDistance", minVertexDistance_);
}

}  // namespace host
