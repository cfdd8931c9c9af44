/*
 * Chooses a level for each enabled group from a camera's view and flags the renderers of its other
 * levels as hidden. The flags live in the renderers and hold until the next choice, so ChooseAll
 * has to run anew for each camera before its renderers are looked at.
 */
#include "host/draw/LodGroup.h"

#include "host/draw/RenderQuality.h"
#include "host/draw/Renderer.h"
#include "host/objects/Transform.h"

namespace host {

REGISTER(LodGroup);

namespace {
std::vector<LodGroup*> groups;
}  // namespace

void LodGroup::Levels(std::vector<Level> levels) {
  ShowAll();
  levels_ = std::move(levels);
}

int LodGroup::LevelFor(const LodParameters& view) const {
  const Mat4& world = transform()->World();
  float scale = std::max({glm::length(Vec3(world[0])), glm::length(Vec3(world[1])), glm::length(Vec3(world[2]))});
  float distance = glm::distance(Vec3(world * Vec4(point_, 1)), view.cameraPosition);
  // The height of the view at the group. At distance 10 and 60 degrees it is about 11.5, so a size
  // of 2 fails a level of 0.5 and passes one of 0.1.
  float seen = 2 * (view.isOrthographic ? view.orthoSize : distance * std::tan(glm::radians(view.fieldOfView) / 2));
  float size = size_ * scale * RenderQuality::Current().lodBias;
  for (size_t i = 0; i < levels_.size(); ++i)
    if (size >= levels_[i].screenRelativeTransitionHeight * seen) return int(i);
  return -1;
}

void LodGroup::ChooseAll(const LodParameters& view) {
  for (LodGroup* group : groups) group->Show(group->LevelFor(view));
}

// kAll hides nothing, -1 hides every level.
void LodGroup::Show(int level) {
  if (std::exchange(shown_, level) == level) return;
  auto mark = [](const Level& one, bool hidden) {
    for (Renderer* renderer : one.renderers)
      if (renderer) renderer->otherLevel_ = hidden;
  };
  // A renderer may be in several levels.
  for (const Level& one : levels_) mark(one, level != kAll);
  if (level >= 0) mark(levels_[size_t(level)], false);
}
void LodGroup::ShowAll() { Show(kAll); }

void LodGroup::OnEnable() {
  listed_ = int(groups.size());
  groups.push_back(this);
}
void LodGroup::OnDisable() {
  ShowAll();
  // The last group takes over the freed place, so the order of groups changes.
  groups.back()->listed_ = listed_;
  groups[size_t(listed_)] = groups.back();
  groups.pop_back();
}

void LodGroup::Level::Fields(FieldList& f) {
  f("height", screenRelativeTransitionHeight);
  f("renderers", renderers);
}

void LodGroup::Fields(FieldList& f) {
  ShowAll();
  f("levels", levels_);
  f("size", size_);
  f("localReferencePoint", point_);
}

}  // namespace host
