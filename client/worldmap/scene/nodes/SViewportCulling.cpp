/*
 * Decides by ground distance from the view centre which nodes and march lines carry CVisible, and
 * tells the layers of changes. SViewportCulling runs the jobs of Culling over chunks; where the
 * outcome differs from the present state, Flip queues the component change along with a
 * CVisibleChanged entity. SVisibleProcess later collects and destroys those entities and calls
 * NodeHelper according to the state it then finds.
 */
#include "worldmap/scene/nodes/SViewportCulling.h"

#include <algorithm>

#include "host/base/Clock.h"
#include "host/base/Guarded.h"
#include "worldmap/scene/MapObjectHooks.h"
#include "worldmap/scene/nodes/CViewport.h"
#include "worldmap/scene/nodes/Cells.h"
#include "worldmap/scene/nodes/NodeHelper.h"
#include "worldmap/scene/nodes/NodeWorldySystem.h"

namespace Velkin::BigSceneFx {
namespace {

using namespace host::entities;

// A node takes a few nanoseconds.
constexpr int kParallelFrom = 30'000;

// One update's work on chunks.
struct Culling {
  // CVisible belongs to the chunk as a whole, so the chunk alone tells which way to flip. A node
  // may be flipped only once in a pass, since the chunk does not change until the commands are
  // played back.
  void Flip(const Chunk& chunk, int index, int row) const {
    CommandWriter writer = commands.Writer(index);
    Entity node = chunk.Entities()[row];
    if (chunk.Has<CVisible>()) writer.RemoveComponent<CVisible>(node);
    else writer.AddComponent<CVisible>(node);
    writer.SetComponentData(writer.CreateEntity(eventArchetype), CVisibleChanged{node});
  }

  // Says whether the chunk's wait is over, and if so starts the next one. Because of that it may
  // be asked only once per chunk and pass: a second call would usually say no.
  bool IsDue(Chunk& chunk, float interval, bool moved) const {
    float& last = chunk.ChunkValue<CChunkCullingInterval>()->LastUpdateTime;
    if (!moved && !viewportChanged && now - last < interval) return false;
    last = host::Clock::Coarse(now);
    return true;
  }

  bool Admits(const CObjInfo& info, const CDataSerial* serials, int row) const {
    // A LayerFilter of 0 admits every layer; otherwise bit LayerID & 63 must be set, so a filter
    // of 8 admits layer 3, and also 67. Chunks without serials skip the serial test.
    return (!view.LayerFilter || view.LayerFilter >> (info.LayerID & 63) & 1) &&
           (!serials || serials[row].Value >= lastCompleteDataSerial);
  }

  void Forced(Chunk& chunk, int index) const {
    for (int row = 0; row < chunk.Count(); ++row) Flip(chunk, index, row);
  }

  void Nodes(Chunk& chunk, int index) const {
    // Chunks with CCullingPerframe are looked at in each pass and never touch the time stamp.
    if (!chunk.Has<CCullingPerframe>() &&
        !IsDue(chunk, SViewportCulling::CullingInterval, chunk.DidChange<CPos>(lastSystemVersion)))
      return;
    const CPos* positions = chunk.Read<CPos>();
    const CCullingInfo* circles = chunk.Read<CCullingInfo>();
    const CObjInfo* infos = chunk.Read<CObjInfo>();
    const CDataSerial* serials = chunk.Read<CDataSerial>();
    const CTag* tags = view.TagMaskFilter ? chunk.Read<CTag>() : nullptr;
    const CViewLodMask* levels = view.ViewLodFilter ? chunk.Read<CViewLodMask>() : nullptr;
    CViewportPosition* places = chunk.Write<CViewportPosition>();
    bool wasVisible = chunk.Has<CVisible>();
    for (int row = 0; row < chunk.Count(); ++row) {
      float distance = GroundDistanceSqr(positions[row].Value, view.ViewCenter);
      float load = circles[row].EnterRadius + view.ViewRadius, unload = circles[row].EnterRadius + view.ReleaseRadius;
      // With EnterRadius 2, ViewRadius 50 and ReleaseRadius 60 the limits are 52 and 62: a node 51
      // away is in, one 55 away in the middle, one 62 away out. The negated test also puts a
      // distance that is not a number outside.
      int place = !(distance < unload * unload) ? Const::VPOS_OUT : distance < load * load ? Const::VPOS_IN : Const::VPOS_MID;
      places[row].Value = place;
      // Only VPOS_IN can be visible; the middle place is recorded but hides the node. A tag of 0
      // passes the tag filter, whereas a level mask of 0 fails the view level filter.
      bool visible = place == Const::VPOS_IN && Admits(infos[row], serials, row) &&
                     (!tags || !tags[row].Value || tags[row].Value & view.TagMaskFilter) &&
                     (!levels || levels[row].Value & view.ViewLodFilter);
      if (visible != wasVisible) Flip(chunk, index, row);
    }
  }

  void MarchLines(Chunk& chunk, int index) const {
    // Changed points do not shorten the wait here; only a forced pass or a change of the visible
    // cells does.
    if (!IsDue(chunk, SViewportCulling::MarchLineCullingInterval, false)) return;
    auto lines = chunk.ReadBuffers<CPosArray>();
    for (int row = 0; row < chunk.Count(); ++row) {
      float reach = chunk.Read<CCullingInfo>()[row].EnterRadius + view.ViewRadius;
      // One point within reach is enough to show the whole line, and a line without points is
      // never visible.
      bool visible = Admits(chunk.Read<CObjInfo>()[row], chunk.Read<CDataSerial>(), row) &&
                     std::ranges::any_of(lines[row], [&](const CPosArray& point) {
                       return GroundDistanceSqr(point.Value, view.ViewCenter) < reach * reach;
                     });
      if (visible != chunk.Has<CVisible>()) Flip(chunk, index, row);
    }
  }

  void Run(const Query& query, void (Culling::*job)(Chunk&, int) const) const {
    query.ParallelForEachChunk([&](Chunk& chunk, int index) { (this->*job)(chunk, index); }, kParallelFrom);
  }

  const CViewport& view;
  CommandBuffer& commands;
  const host::entities::Archetype* eventArchetype;
  double now;
  uint32_t lastSystemVersion;
  bool viewportChanged;
  int32_t lastCompleteDataSerial;
};

}  // namespace

REGISTER_SYSTEM(SViewportCulling, .world = kNodeWorld, .after = {"SCellMaintain"});
REGISTER_SYSTEM(SVisibleProcess, .world = kNodeWorld, .group = "InitializationSystemGroup");

bool SViewportCulling::ForceCullingNextFrame = false;

void SViewportCulling::OnCreate() {
  eventArchetype_ = Entities().CreateArchetype<CVisibleChanged>();
  cells_ = &GetWorld().GetOrCreateSystem<SCellCulling>();
  auto placed = QueryDesc().All<CCullingInfo>().Any<CPos, CPosArray>();
  // Both forced queries match only what is still in the wrong state, so Forced can flip each row
  // without a test, and a flipped node drops out of the query.
  _forceVisibleQuery = GetEntityQuery(QueryDesc(placed).All<CForceVisible>().None<CVisible>());
  _forceInVisibleQuery = GetEntityQuery(QueryDesc(placed).All<CForceInvisible, CVisible>());

  // Leaving out forced nodes keeps the jobs below from flipping one that Forced has already
  // flipped in the same pass.
  auto unforced = QueryDesc().All<CCullingInfo, CObjInfo, CChunkCullingInterval>().None<CForceInvisible, CForceVisible>();
  auto nodes = QueryDesc(unforced).All<CPos, SCDOwnerCell, CViewportPosition>();
  _inQueryCulling = GetEntityQuery(QueryDesc(nodes).All<CVisible>());
  _outQueryCulling = GetEntityQuery(QueryDesc(nodes).None<CVisible>());
  _marchlineQueryCulling = GetEntityQuery(QueryDesc(unforced).All<CPosArray>());
}

void SViewportCulling::OnUpdate() {
  const CViewport& view = Entities().GetSingleton<CViewport>();
  if (!view.Enable) return;
  // Taken only once the view is enabled, so a request made before that waits for the first real
  // pass.
  bool force = std::exchange(ForceCullingNextFrame, false);
  // Nodes in a cell that has just come into view would otherwise wait out their chunk's interval.
  bool cellsChanged = std::exchange(_lastVisibleCellDataVersion, cells_->CurrentDataVersion) != cells_->CurrentDataVersion;
  Culling culling{view,
                  NodeWorldySystem::Inst().CreateCommandBuffer(),
                  eventArchetype_,
                  host::Clock::RealTime(),
                  LastSystemVersion(),
                  force || cellsChanged,
                  MapObjectHooks::Ask(MapObjectHooks::LastCompleteSerialNumInLod2)};
  culling.Run(_forceVisibleQuery, &Culling::Forced);
  culling.Run(_forceInVisibleQuery, &Culling::Forced);
  // Hidden nodes are searched only in the visible cells. Visible ones are checked whatever their
  // cell, or those whose cell has left the view would keep CVisible.
  for (Int2 cell : cells_->CurrentVisibleCells) culling.Run(_outQueryCulling.Where(SCDOwnerCell{cell}), &Culling::Nodes);
  culling.Run(_inQueryCulling, &Culling::Nodes);
  if (MapObjectHooks::Ask(MapObjectHooks::MapLod) <= Const::MAP_LOD2) culling.Run(_marchlineQueryCulling, &Culling::MarchLines);
}

void SVisibleProcess::OnCreate() { events_ = WakeFor(QueryDesc().All<CVisibleChanged>()); }

void SVisibleProcess::OnUpdate() {
  changed_.clear();
  events_.ForEach([&](const CVisibleChanged& event) { changed_.push_back(event.Target); });
  Entities().DestroyEntity(events_);
  for (Entity node : changed_) {
    const CObjInfo* info = Entities().Find<CObjInfo>(node);
    if (!info) continue;
    // No event comes twice: one that fails must not take the others with it.
    host::Guarded([&] {
      // The event does not say which way the node went, so its present state decides.
      if (Entities().HasComponent<CVisible>(node)) NodeHelper::OnNodeVisible(info->LayerID, info->ObjID);
      else NodeHelper::OnNodeInVisible(info->LayerID, info->ObjID);
    });
  }
}

}  // namespace Velkin::BigSceneFx
