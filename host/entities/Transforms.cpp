/*
 * Registers two plain groups and the system that turns each unparented entity's position, turn and
 * scales into one matrix. An update first gathers the chunks in which an input changed since the
 * system's last run, then computes them whole, on several threads when they hold enough entities.
 * The gathered list belongs to the system and is rebuilt by each update.
 */
#include "host/entities/Transforms.h"

#include "host/entities/Jobs.h"
#include "host/entities/System.h"

namespace host::entities {
namespace {

class TransformSystemGroup : public SystemGroup {};
class LateSimulationSystemGroup : public SystemGroup {};

class LocalToWorldSystem : public System {
  void OnCreate() override {
    query_ = WakeFor(QueryDesc()
                         .All<LocalToWorld>()
                         .Any<Translation, Rotation, Scale, NonUniformScale>()
                         .None<Parent>()
                         .SoleWriterOf<LocalToWorld>());
  }

  void OnUpdate() override {
    changed_.clear();
    int count = 0;
    // LocalToWorld is not asked about, so a matrix set by hand stays until one of the four inputs
    // changes.
    query_.ForEachChunk([&, since = LastSystemVersion()](Chunk& chunk, int) {
      if (chunk.DidChange<Translation>(since) || chunk.DidChange<Rotation>(since) || chunk.DidChange<Scale>(since) ||
          chunk.DidChange<NonUniformScale>(since)) {
        changed_.push_back(&chunk);
        count += chunk.Count();
      }
    });
    if (count >= 4 * Query::kParallelFrom) return Jobs::ParallelFor(int(changed_.size()), [&](int i) { Compute(*changed_[i]); });
    for (Chunk* chunk : changed_) Compute(*chunk);
  }

  static void Compute(Chunk& chunk) {
    const Translation* translations = chunk.Read<Translation>();
    const Rotation* rotations = chunk.Read<Rotation>();
    const Scale* scales = chunk.Read<Scale>();
    const NonUniformScale* stretches = chunk.Read<NonUniformScale>();
    LocalToWorld* matrices = chunk.Write<LocalToWorld>();
    for (int i = 0, count = chunk.Count(); i < count; ++i) {
      Vec3 scale(scales ? scales[i].Value : 1);
      // With Scale 2, a stretch of (3, 1, 1) gives (6, 2, 2), but an even (3, 3, 3) is ignored and
      // leaves 2.
      if (stretches && (!scales || stretches[i].AxesDiffer())) scale *= stretches[i].Value;
      matrices[i].Value =
          Compose(translations ? translations[i].Value : Vec3(0), rotations ? rotations[i].Value : Quat(1, 0, 0, 0), scale);
    }
  }

  Query query_;
  std::vector<Chunk*> changed_;
};

}  // namespace

REGISTER_SYSTEM(TransformSystemGroup);
REGISTER_SYSTEM(LateSimulationSystemGroup, .last = true);
REGISTER_SYSTEM(LocalToWorldSystem, .group = "TransformSystemGroup");

}  // namespace host::entities
