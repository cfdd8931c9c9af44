#pragma once
// A flash or a rim: for a while the entity is drawn with a shader keyword, a colour, and a value that follows a curve.
#include <optional>

#include "ecs/assets/Curves.h"

namespace ECS {

struct BlobMatEffect {
  bool Valid() const { return EffectId > 0 && Duration > 1e-10f && ParamCurve; }

  int32_t EffectId = 0;
  host::Color Color;
  Blob<BlobFloat4Curve> ParamCurve;
  float Duration = 0;
};

struct MatEffectData {
  void BuildBlob(BlobMatEffect& blob) const;
  void Fields(host::FieldList& f);

  int32_t EffectId = 0;
  host::Color Color;
  std::optional<Float4CurveData> ParamCurve;
  float Duration = 0;
};

// Add it only to an entity that has none. Who ends a lasting one removes it, and sets the renderer's MatEffectId to 0.
struct CMaterialEffect {
  static CMaterialEffect Create(float duration, int32_t effectId, const host::Color& color, Blob<BlobFloat4Curve> paramCurve,
                                bool alwaysExist);
  static CMaterialEffect Create(const BlobMatEffect& data) {
    return Create(data.Duration, data.EffectId, data.Color, data.ParamCurve, false);
  }

  bool Inited = false;
  int32_t EffectId = 0;  // from 1 on: a keyword of EntitySettings::MatEffectKeywords
  host::Color Color;     // linear
  Vec4 Param{0};
  Blob<BlobFloat4Curve> ParamCurve;
  float ElapsedTime = 0;
  int32_t TimeTrend = 1;
  float Duration = 0, InvDuration = 0;
  bool AlwayExist = false;  // swings to and fro until it is removed
};

}  // namespace ECS
