#pragma once
#include <optional>

#include "ecs/assets/Curves.h"
#include "ecs/assets/Records.h"

namespace ECS {

class AnimationClipData;
struct BlobAnimationClip;

// Bakes blobs, on the main thread. Nothing given, none made. It holds its curves and clips until ClearCache.
class EntityDataCache {
 public:
  static Blob<BlobCurve> BuildCurve(const std::optional<CurveData>& data);
  static Blob<BlobFloat4Curve> BuildFloat4Curve(const std::optional<Float4CurveData>& data);
  static Blob<BlobMotionCurve> BuildMotionCurve(const std::optional<MotionCurveData>& data);
  static Blob<BlobResDescArray> BuildResDescArray(const std::optional<std::vector<ResDescAndBindings>>& data);
  // One a clip name; none for a clip that isn't valid.
  static Blob<BlobAnimationClip> BuildAnimationClip(const AnimationClipData* clip);

  // Throws for a mesh of which CheckMesh complains.
  static void BuildMesh(const host::Mesh* mesh, BlobMesh& root);
  // Why it can't be baked; empty where it can.
  static std::string CheckMesh(const host::Mesh* mesh);

  static void ClearCache();
};

}  // namespace ECS
