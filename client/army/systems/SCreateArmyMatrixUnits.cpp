/*
 * Turns the troop counts of an army into a limited number of models, placed in blocks on the
 * points of a matrix. For each army with a request, the job shares out blocks and models among the
 * formation positions, lists the models wanted and collects those that exist. Only if the blocks
 * are out of place or the counts by unit differ does it rebuild, with new blocks but the old
 * models where they fit. Changes to entities go through queued commands, and the lists are scratch
 * space shared by the steps for one army.
 */
#include <atomic>

#include "army/components/ArmyParts.h"
#include "army/components/ArmyUnitInfo.h"
#include "army/data/ArmyMatrixData.h"
#include "army/managers/ArmyMatrixManager.h"
#include "army/systems/UnitJob.h"
#include "engine/core/D.h"
#include "host/base/Numbers.h"

namespace ECS::Zarn {
namespace {

using Infos = std::span<ArmyMatrixUnitInfo>;

// What one formation position gets of the matrix.
struct FormationInfo {
  // Troops are summed first; from them come the blocks, then the models to show. The last field
  // counts the models already handed out.
  int64_t ArmCount = 0;
  int32_t UnitTypeCount = 0, ShowArmCount = 0, SubMatrixCount = 0, CurShowArmIndex = 0;
};
using Formations = std::array<FormationInfo, size_t(EFormationPosition::Num)>;

// A model to show. They are listed by sub-matrix, and within it by point.
struct Model {
  // Points into the army's sorted buffer and is compared by address, so the list is valid only
  // while that army is served.
  const ArmyMatrixUnitInfo* info;
  int32_t subMatrix, point;
};

struct Existing {
  int32_t unitId;
  Entity entity;  // none once it has its new place
};

// One pair for each worker thread, which keeps its memory from army to army. Assign and
// FindExisting clear them before filling them.
thread_local std::vector<Model> wanted;
thread_local std::vector<Existing> existing;

class CreateMatrixUnitsJob : UnitJob {
 public:
  using UnitJob::UnitJob;

  // False where there are troops, but no data to show them by.
  bool Serve(Entity army, Infos infos, const host::Color& color, const Vec3& position, const Quat& rotation) {
    army_ = army;
    color_ = color;
    position_ = position;
    rotation_ = rotation;
    // Assign continues a block only from the model just before, so this order decides which units
    // share one.
    std::ranges::sort(infos, [](const auto& a, const auto& b) { return a.CompareTo(b) < 0; });
    Formations formations;
    int64_t sum = 0;
    for (const ArmyMatrixUnitInfo& info : infos) {
      FormationInfo& formation = formations.at(size_t(info.FormationPosition));
      formation.ArmCount += info.Count;
      formation.UnitTypeCount += info.Count > 0;
      sum += info.Count;
    }
    if (sum < 1) {
      // An army without troops loses its blocks and models. That needs no matrix data, so it comes
      // before the check for it.
      DestroySubMatrixs(true);
      return true;
    }
    if (matrix_.SubMatrixs.empty()) return false;

    ShareOut(formations, sum);
    Assign(infos, formations);
    // Fills the list of existing models as well, so it must run before the counts are compared,
    // and even where the blocks will be found out of place.
    const bool inPlace = FindExisting();
    if (!inPlace || IsUnitCountChanged(infos)) Rebuild();
    return true;
  }

 private:
  int32_t PointsOf(size_t position) const { return int32_t(matrix_.SubMatrixs[position].Points.size()); }
  Vec3 SubMatrixPosition(size_t index) const { return position_ + rotation_ * matrix_.Points[index].Position; }

  void ShareOut(Formations& formations, int64_t sum) const {
    const auto points = int32_t(matrix_.Points.size());
    int64_t total = 0;
    for (FormationInfo& formation : formations) {
      if (formation.ArmCount <= 0) continue;
      const auto troops = float(formation.ArmCount);
      // The lesser of the blocks needed for the troops and the share of all points, both rounded
      // up. With 300 of 400 troops, 0.01 per troop and 8 points, these are 3 and 6, so 3.
      formation.SubMatrixCount = host::Truncate(
          std::min(std::ceil(troops * matrix_.InvRealArmyCountPerPoint), std::ceil(troops / float(sum) * float(points))));
      total += formation.SubMatrixCount;
    }
    // Rounding up can ask for too many: with 4 points, shares of 55 and 45 percent can take 3 and
    // 2. The position with the most blocks gives one up until they fit. The model counts follow
    // after this, as they are capped by the blocks left.
    for (; total > points; --total) RemoveOverflowSubMatrix(formations);
    for (size_t position = 0; position < formations.size(); ++position) CalcShowArmyCount(formations[position], PointsOf(position));
  }

  static void RemoveOverflowSubMatrix(Formations& formations) {
    --std::ranges::max_element(formations, {}, &FormationInfo::SubMatrixCount)->SubMatrixCount;
  }

  void CalcShowArmyCount(FormationInfo& formation, int32_t points) const {
    // With 0.01 per troop, 9 points and 250 troops, 22.5 is cut to 22. Each kind of unit present
    // raises the minimum by one, and the points of the position's blocks are the maximum, 27 for
    // three blocks.
    const int32_t due = host::Truncate(matrix_.InvRealArmyCountPerPoint * float(points * formation.ArmCount));
    formation.ShowArmCount = std::min(std::max(due, formation.UnitTypeCount), formation.SubMatrixCount * points);
  }

  // A full sub-matrix, or another position, opens the next.
  void Assign(Infos infos, Formations& formations) const {
    wanted.clear();
    for (const ArmyMatrixUnitInfo& info : infos) {
      FormationInfo& formation = formations[size_t(info.FormationPosition)];
      if (formation.ArmCount <= 0) continue;
      // 100 of 250 troops get 8 of 22 models, cut down from 8.8. At least one keeps a small group
      // in sight.
      const int32_t share =
          std::max(host::Truncate(float(info.Count) / float(formation.ArmCount) * float(formation.ShowArmCount)), 1);
      // Never more models than troops, nor more than the position has left. A count of 0 therefore
      // yields none, despite the minimum above.
      const int32_t models = std::min({info.Count, share, formation.ShowArmCount - formation.CurShowArmIndex});
      for (int32_t i = 0; i < models; ++i, ++formation.CurShowArmIndex) {
        // A copy, since push_back may move the list. The -1 makes the first block number 0.
        const Model last = wanted.empty() ? Model{nullptr, -1, 0} : wanted.back();
        const bool fits = last.info && last.info->FormationPosition == info.FormationPosition &&
                          last.point + 1 < PointsOf(size_t(info.FormationPosition));
        // The block number runs on across positions, as it is the index of a point of the whole
        // matrix, while the point starts anew in each block.
        wanted.push_back(fits ? Model{&info, last.subMatrix, last.point + 1} : Model{&info, last.subMatrix + 1, 0});
      }
    }
  }

  // False where the army has moved away from its sub-matrices.
  bool FindExisting() const {
    existing.clear();
    bool inPlace = true;
    size_t index = 0;
    for (const ChildEntity& block : entities.FindBuffer<ChildEntity>(army_)) {
      if (!entities.HasComponent<CArmySubMatrix>(block.Value)) continue;
      // The blocks are expected in the order of the matrix's points. After the first that is off,
      // the others are no longer compared, but their models are still collected for use again.
      inPlace = inPlace && index < matrix_.Points.size() && entities.Read<Rotation>(block.Value).Value == rotation_ &&
                Math::Distance(entities.Read<Translation>(block.Value).Value, SubMatrixPosition(index++)) < 0.001f;
      for (const ChildEntity& model : entities.FindBuffer<ChildEntity>(block.Value))
        if (const auto* unit = entities.Find<CArmyMatrixUnit>(model.Value)) existing.push_back({unit->UnitId, model.Value});
    }
    return inPlace;
  }

  static bool IsUnitCountChanged(Infos infos) {
    // Equal totals could hide an exchange of one kind for another, so each kind is counted too.
    return wanted.size() != existing.size() || std::ranges::any_of(infos, [](const ArmyMatrixUnitInfo& info) {
             return std::ranges::count(wanted, &info, &Model::info) != std::ranges::count(existing, info.UnitId, &Existing::unitId);
           });
  }

  // All sub-matrices are new; the models serve again.
  void Rebuild() {
    DestroySubMatrixs(false);
    Entity block;
    for (const Model& model : wanted) {
      const BlobArmySubMatrix& shape = matrix_.SubMatrixs[size_t(model.info->FormationPosition)];
      const Vec3 origin = SubMatrixPosition(size_t(model.subMatrix));
      // Each block's first model has point 0, so a block is made before any model needs it.
      if (model.point == 0) block = CreateSubMatrix(shape, origin);
      // Taking a model clears its entry, so it can't be given out twice. Those still set at the
      // end are surplus and are destroyed.
      auto spare =
          std::ranges::find_if(existing, [&](const Existing& one) { return one.entity && one.unitId == model.info->UnitId; });
      const Entity unit = spare != existing.end() ? std::exchange(spare->entity, {}) : CreateUnit(*model.info);
      RefreshUnit(unit, block, *model.info, origin + rotation_ * shape.Points[size_t(model.point)].Position);
    }
    for (const Existing& unused : existing)
      if (unused.entity) Out().DestroyEntity(unused.entity);
  }

  void DestroySubMatrixs(bool withModels) const {
    for (const ChildEntity& block : entities.FindBuffer<ChildEntity>(army_)) {
      if (!entities.HasComponent<CArmySubMatrix>(block.Value)) continue;
      // A block takes its children with it when it is destroyed. To spare the models, its list is
      // first cut down to the other children.
      if (!withModels) {
        Out().SetBuffer<ChildEntity>(block.Value, {});
        for (const ChildEntity& child : entities.FindBuffer<ChildEntity>(block.Value))
          if (!entities.HasComponent<CArmyMatrixUnit>(child.Value)) Out().AppendToBuffer(block.Value, child);
      }
      Out().DestroyEntity(block.Value);
    }
  }

  // Links parent and child in both directions, which must agree. The position is in world space,
  // not relative to the parent.
  void Adopt(Entity parent, Entity child, const Vec3& position) const {
    Out().AppendToBuffer(parent, ChildEntity{child});
    Out().SetComponentData(child, CParentEntity{parent});
    Out().SetComponentData(child, CColor{color_});
    Out().SetComponentData(child, Rotation{rotation_});
    Out().SetComponentData(child, Translation{position});
  }

  Entity CreateSubMatrix(const BlobArmySubMatrix& shape, const Vec3& position) const {
    // The entity comes into being only when the commands are played back, so until then it may be
    // used in further commands but not read.
    const Entity block = Out().CreateEntity(ArmyMatrixManager::Inst().SubMatrixArchetype());
    Out().SetComponentData(block, CArmySubMatrix::Create(shape.Bounds));
    Out().SetComponentData(block, CVisible{true});
    Adopt(army_, block, position);
    return block;
  }

  Entity CreateUnit(const ArmyMatrixUnitInfo& info) const {
    const Entity unit = Out().CreateEntity(ArmyMatrixManager::Inst().UnitArchetype());
    Out().SetComponentData(unit, CVisible{true});
    Out().SetComponentData(unit, Scale{info.Scale});
    Out().AppendToBuffer(unit, AssetRequest::Create(EAssetType::Renderer, info.ResName, true, info.Layer, false));
    if (!tuning.FakeShadowMaterialResName.IsEmpty())
      EntityHelper::CreateMesh(world.MeshArchetype(), commands, jobIndex,
                               {.Entity = unit,
                                .LocalPosition = {0, tuning.FakeShadowHeightInHome, 0},
                                .MeshType = CCreateMesh::EMeshType::Rect,
                                .MeshParams = {tuning.FakeShadowSizeInHome, tuning.FakeShadowSizeInHome, 0, 0},
                                .ResName = tuning.FakeShadowMaterialResName.View(),
                                .Color = tuning.FakeShadowColorInHome,
                                .Layer = info.Layer,
                                .Follow = true});
    return unit;
  }

  // Serves new and reused models alike, so everything that depends on the block or the army's
  // place is set here and not in CreateUnit.
  void RefreshUnit(Entity unit, Entity block, const ArmyMatrixUnitInfo& info, const Vec3& position) const {
    Out().SetComponentData(unit, CArmyMatrixUnit{block, info.UnitId});
    Adopt(block, unit, position + Vec3(0, info.UnitOffsetY, 0));
  }

  const BlobArmyMatrix& matrix_ = ArmyMatrixData::Value();
  Entity army_;
  host::Color color_;
  Vec3 position_{0};
  Quat rotation_ = kNoRotation;
};

}  // namespace

// Shows a great many troops as blocks of models: matrix, sub-matrices and models are parent, children and grandchildren.
class SCreateArmyMatrixUnits : public System {
  void OnCreate() override {
    query_ =
        WakeFor(QueryDesc().All<CArmyMatrix, ArmyMatrixUnitInfo, CCreateArmyUnits, CColor, Translation, Rotation, ChildEntity>());
  }

  void OnUpdate() override {
    const BattleJob first(Entities());
    // Atomic because several workers may set it during the walk.
    std::atomic<bool> lackedData = false;
    query_.ParallelForEach([&](Entity army, SortKey key, Buffer<ArmyMatrixUnitInfo> infos, const CColor& color,
                               const Translation& at, const Rotation& turn) {
      if (!CreateMatrixUnitsJob(first.ForBatch(key)).Serve(army, infos, color.Value, at.Value, turn.Value)) lackedData = true;
    });
    // At once, so that a request made before the playback isn't lost with this one.
    Entities().RemoveComponent<CCreateArmyUnits>(query_);
    // The flag is set only when data was lacking, so the error is logged once, on the first such
    // update.
    if (lackedData && !std::exchange(complained_, true))
      VlkGame::D::Error("{0} is missing or lacks sub-matrices: matrices get no units", ArmyMatrixData::ResName);
  }

  Query query_;
  bool complained_ = false;
};
REGISTER_SYSTEM(SCreateArmyMatrixUnits, .group = "SimulateSystemGroup");

}  // namespace ECS::Zarn
