/*
 * Picks one march out of many by its id and follows it until it and its army are gone; also counts
 * drawn lines and cuts a march out of several frames. It relies on new marches having higher ids
 * than those before.
 */
#include "sample/tour/objects/MarchWatch.h"

#include "army/MapObjEx.h"
#include "worldmap/objects/kinds/march/MapCommonMarchContent.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"

using namespace SlgGame;

namespace sample {

namespace {
// The lowest above `id`, or with `newest` the highest.
int64_t MarchAfter(int64_t id, bool newest) {
  // Sorted, so both ends are at hand. With marches 5, 8 and 9, after 5 comes 8, or 9 with
  // `newest`; 0 means none.
  std::set<int64_t> later;
  if (auto* marches = MapObjMgrMod::Inst().GetAllMapObjByType<MapCommonMarch>())
    for (MapObjBase* march : *marches)
      if (march->id > id) later.insert(march->id);
  return later.empty() ? 0 : newest ? *later.rbegin() : *later.begin();
}
}  // namespace

// Must be made before the march is caused: one that is already there counts as known, and Find
// would pass it over.
MarchWatch::MarchWatch(Tour& tour) : tour_(tour), known_(MarchAfter(0, true)) {}

void MarchWatch::Find() {
  tour_.Until("a march sets off", [&] { return (id = MarchAfter(known_, false)) != 0; });
}

// Looked up at each call, since the object may go between two frames.
MapCommonMarch* MarchWatch::March() const { return MapObjMgrMod::Inst().GetMapObj<MapCommonMarch>(id); }

int MarchWatch::Models() const {
  return March() && March()->ecsState == eObjECSState::Show ? MapObjEx::GetArmyTotalMembers(id) : 0;
}

void MarchWatch::UntilIn(Message::HMarchState state) {
  tour_.Until("the march is in state " + std::to_string(state), [&] { return March() && March()->HMarchState() == state; });
}

void MarchWatch::UntilGone() {
  tour_.Until("the march is gone", [&] { return !March(); });
  // The army may outlast its march on the map, so it has 2 more seconds.
  tour_.Until("and so is its army", [&] { return !MapObjEx::ContainsArmy(id); }, 2);
}

int LinesOf(const std::string& color) {
  using Velkin::BigSceneFx::View::VF;
  int lines = 0;
  // Handles are simply tried, 1 to 1999; a line with a higher one isn't counted.
  for (int handle = 1; handle < 2000; ++handle)
    if (host::GameObject* line = VF::TryGetGameObject(handle))
      lines += line->ActiveInHierarchy() && VF::GetResName(handle) == "marchline_" + color + ".prefab";
  return lines;
}

void Strip(Tour& tour, const std::string& name, const MarchWatch& march, float secondsApart) {
  constexpr int kPictures = 4, kSide = 320;
  host::Picture strip(kPictures * kSide, kSide);
  for (int i = 0; i < kPictures; ++i, tour.Wait(secondsApart)) {
    const host::Picture whole = tour.Look();
    // The square stays within the picture. At 1280 x 720, a march at (100, 700) gives (-60, 540),
    // clamped to (0, 400).
    const glm::ivec2 corner =
        glm::clamp(glm::ivec2(Tour::PointOf(march->Position())) - kSide / 2, {0, 0}, {whole.width - kSide, whole.height - kSide});
    // Starting at 2 leaves a narrow gap before each picture.
    for (int y = 0; y < kSide; ++y)
      for (int x = 2; x < kSide; ++x) strip.At(i * kSide + x, y) = whole.At(corner.x + x, corner.y + y);
  }
  tour.Check(strip.SavePng(tour.File(name + ".png")), "the strip " + name + " can be written");
}

}  // namespace sample
