#pragma once
// Curves are samples at even steps from 0 to 1: as files hold them, and as blobs for jobs.
#include <vector>

#include "ecs/Ecs.h"

namespace ECS {

// Not-a-number counts as 1. Without samples it gives 0.
template <class T>
T EvaluateSamples(const std::vector<T>& samples, float t) {
  if (samples.size() < 2) return samples.empty() ? T(0) : samples[0];
  int last = int(samples.size()) - 1;
  float x = (t < 1 ? (t > 0 ? t : 0) : 1) * float(last);
  int i = int(x);
  return i >= last ? samples[last] : samples[i] + (samples[i + 1] - samples[i]) * (x - float(i));
}

struct BlobCurve {
  std::vector<float> Frames;
  float Evaluate(float t) const { return EvaluateSamples(Frames, t); }
};
struct BlobFloat4Curve {
  std::vector<Vec4> Frames;
  Vec4 Evaluate(float t) const { return EvaluateSamples(Frames, t); }
};
struct BlobMotionCurve {
  std::vector<Vec3> Points;
  Vec3 Evaluate(float t) const { return EvaluateSamples(Points, t); }
};

struct CurveData {
  std::vector<float> Frames;
  void BuildBlob(BlobCurve& root) const { root.Frames = Frames; }
  void Fields(host::FieldList& f);
};
struct Float4CurveData {
  std::vector<Vec4> Frames;
  void BuildBlob(BlobFloat4Curve& root) const { root.Frames = Frames; }
  void Fields(host::FieldList& f);
};
struct MotionCurveData {
  std::vector<Vec3> Points;
  void BuildBlob(BlobMotionCurve& root) const { root.Points = Points; }
  void Fields(host::FieldList& f);
};

}  // namespace ECS
