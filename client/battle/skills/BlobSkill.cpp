/*
 * Maps an early warning's range shape to the mesh that draws it and scales that mesh's parameters.
 * Both methods switch on RangeType, so a new shape needs a case in each or it falls to the
 * default.
 */
#include "battle/skills/BlobSkill.h"

#include "ecs/rendering/RenderComponents.h"

namespace ECS::Zarn {

int32_t BlobSEEarlyWarning::GetMeshType() const {
  using Mesh = CCreateMesh::EMeshType;
  switch (RangeType) {
    case ESkillRange::Rect: return int32_t(Mesh::V3Grid);
    case ESkillRange::Circle: return int32_t(Mesh::Circle);
    case ESkillRange::Ring: return int32_t(Mesh::Ring);
    default: return int32_t(Mesh::Rect);
  }
}

Vec4 BlobSEEarlyWarning::GetRangeParams(float scale) const {
  switch (RangeType) {
    // With a scale of 2, (3, 5, z, w) becomes (6, 10, z, w).
    case ESkillRange::Rect: return RangeParams * Vec4(scale, scale, 1, 1);
    case ESkillRange::Circle: return RangeParams * Vec4(scale, 1, 1, 1);
    case ESkillRange::Ring: return RangeParams * Vec4(scale, 1, scale, 1);
    default: return RangeParams;
  }
}

}  // namespace ECS::Zarn
