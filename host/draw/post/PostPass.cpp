/*
 * Turns a camera's blended volume settings into passes over its picture. Run asks HasEffects
 * whether there is anything to draw; PrepareEffects then loads the settings into a single material
 * and has Blur make the small copies that it reads. The effects share one pass over the whole
 * picture, and smoothing follows as another. The small copies have to be there before the large
 * pass starts.
 */
#include "host/draw/post/PostPass.h"

#include "host/draw/BuiltIn.h"
#include "host/draw/Camera.h"
#include "host/draw/Material.h"
#include "host/draw/pipeline/CameraFrame.h"
#include "host/draw/pipeline/PipelineAsset.h"
#include "host/draw/post/PostEffects.h"

namespace host {

REGISTER(ColorGrading);
REGISTER(ToneMapping);
REGISTER(Bloom);
REGISTER(DepthOfField);
REGISTER(TemporalBlur);

namespace {

struct PostNames {
  PropertyId glow = "_Glow", blurred = "_Blurred", spare = "_PostSpare", step = "_Step", threshold = "_Threshold";
  PropertyId glowColor = "_GlowColor", blurRange = "_BlurRange", filter = "_Filter", grade = "_Grade";
  PropertyId glows = "_GLOW", blurs = "_FAR_BLUR", before = "_GRADE_FIRST", after = "_GRADE_LAST";
  PropertyId neutral = "_NEUTRAL", filmic = "_FILMIC";
  PropertyId backdrop = "_Backdrop", backdropMask = "_BackdropMask", backdropShare = "_BackdropShare", backdrops = "_BACKDROP";
};
// Built on the first call and kept, so that the names are turned into ids once.
const PostNames& Post() {
  static const PostNames names;
  return names;
}

bool HasEffects(VolumeStack& volumes) {
  return volumes.Get<ColorGrading>().IsOn() || volumes.Get<ToneMapping>().mode.Value() ||
         volumes.Get<Bloom>().intensity.Value() > 0 || volumes.Get<TemporalBlur>().Intensity.Value() > 0 ||
         PostPass::NeedsDepth(volumes);
}

// A copy of the picture in a part of its size, of what is brighter than the threshold, blurred in steps of so many of
// its pixels; once more where there is a second step. Shaders read it by that name.
void Blur(PassContext& context, PropertyId name, int divisor, float threshold, float first, float second = 0) {
  // A picture of 1080 by 1920 with divisor 4 gives 270 by 480. The lower bound keeps a tiny
  // picture from shrinking to nothing.
  TargetDescription small = context.Description();
  small.width = std::max(small.width / divisor, 1);
  small.height = std::max(small.height / divisor, 1);
  RenderTexture *result = context.Temporary(name, small), *spare = context.Temporary(Post().spare, small);
  Vec2 pixel = 1.0f / Vec2(small.width, small.height);
  Material &shrink = *BuiltInMaterial("post/shrink"), &blur = *BuiltInMaterial("post/blur");
  shrink.SetVector(Post().step, Vec4(pixel / 4.0f, 0, 0));
  shrink.SetFloat(Post().threshold, threshold);
  context.Blit(nullptr, result, &shrink);
  // Each round blurs across into the spare and down again into the result, so the outcome lies in
  // `result` after two rounds, one or none.
  for (float step : {first, second}) {
    if (step <= 0) continue;
    blur.SetVector(Post().step, {pixel.x * step, 0, 0, 0});
    context.Blit(result, spare, &blur);
    blur.SetVector(Post().step, {0, pixel.y * step, 0, 0});
    context.Blit(spare, result, &blur);
  }
  // Given back so that the next call can ask for the same name in another size. `result` is kept,
  // because the large pass still has to read it.
  context.ReleaseTemporary(Post().spare);
}

Material& PrepareEffects(PassContext& context) {
  Material& material = *BuiltInMaterial("post/effects");
  VolumeStack& volumes = context.Volumes();

  const Bloom& bloom = volumes.Get<Bloom>();
  bool glows = bloom.intensity.Value() > 0;
  // Keywords are set both ways, so that an effect switched off since the last run does not stay
  // on.
  material.Keyword(Post().glows, glows);
  material.SetVector(Post().glowColor, bloom.tint.Value().Vector() * bloom.intensity.Value());
  // The first scatter of 0.7 gives steps of 1.375 small pixels.
  if (glows) Blur(context, Post().glow, 4, bloom.threshold.Value(), 0.5f + 1.25f * bloom.scatter.Value());

  const DepthOfField& focus = volumes.Get<DepthOfField>();
  bool blurs = PostPass::NeedsDepth(volumes) && context.Frame().NeedsDepthTexture();
  material.Keyword(Post().blurs, blurs);
  // A range from 10 to 30 gives 10 and 0.05. The lower bound avoids a division by zero, or a
  // negative slope, where `end` is not beyond `start`.
  material.SetVector(Post().blurRange, {focus.start.Value(), 1 / std::max(focus.end.Value() - focus.start.Value(), 1e-4f), 0, 0});
  if (blurs) Blur(context, Post().blurred, 2, 0, focus.radius.Value() * 0.75f);

  const TemporalBlur& backdrop = volumes.Get<TemporalBlur>();
  material.Keyword(Post().backdrops, backdrop.Intensity.Value() > 0);
  if (backdrop.Intensity.Value() > 0) {
    Rect picture = context.Camera().PixelRect();
    Vec2 across = Vec2(picture.width, picture.height) / Vec2(backdrop.MaskDesignWidth.Value(), backdrop.MaskDesignHeight.Value());
    material.SetTexture(Post().backdropMask, backdrop.Mask.Value());
    material.SetVector(Post().backdropShare, Vec4(across, std::min(backdrop.Intensity.Value(), 1.0f), 0));
    float range = backdrop.BluredRange.Value();
    // DownSampleTimes from 0 to 4 gives divisors from 4 to 64. A range of 1 with a MixeDegree of
    // 0.5 gives steps of 1 and 5; a degree of 0 leaves the second round out.
    Blur(context, Post().backdrop, 4 << backdrop.DownSampleTimes.Value(), 0, range, range * backdrop.MixeDegree.Value() * 10);
  }

  const ColorGrading& grading = volumes.Get<ColorGrading>();
  // Decides which of the two grading keywords may be on; they are never on together.
  bool first = PipelineAsset::Current().colorGradingMode == ColorGradingMode::HighDynamicRange;
  material.Keyword(Post().before, grading.IsOn() && first);
  material.Keyword(Post().after, grading.IsOn() && !first);
  material.SetColor(Post().filter, grading.filter.Value());
  // Twice the light is less than twice the number.
  material.SetVector(Post().grade,
                     {std::exp2(grading.exposure.Value() / 2.2f), 1 + grading.contrast.Value(), 1 + grading.saturation.Value(), 0});

  int mode = volumes.Get<ToneMapping>().mode.Value();
  material.Keyword(Post().neutral, mode == ToneMapping::kNeutral);
  material.Keyword(Post().filmic, mode == ToneMapping::kFilmic);
  return material;
}

}  // namespace

bool PostPass::IsNeeded(const Camera& camera, VolumeStack& volumes) {
  return camera.Antialiasing() != AntialiasingMode::None || HasEffects(volumes);
}
bool PostPass::NeedsDepth(VolumeStack& volumes) { return volumes.Get<DepthOfField>().radius.Value() > 0; }

void PostPass::Run(PassContext& context) {
  CameraFrame& frame = context.Frame();
  if (!frame.HasPostEffects()) return;
  Material* last = HasEffects(context.Volumes()) ? &PrepareEffects(context) : nullptr;
  if (frame.Camera().Antialiasing() != AntialiasingMode::None) {
    // Smoothing works on the picture with its effects, so these have to be drawn first. Without
    // smoothing they wait for the last pass below.
    if (last) context.Blit(nullptr, nullptr, last);
    last = BuiltInMaterial("post/smooth");
  }
  // On its way to the screen where nothing else follows: that saves two passes over the whole picture.
  if (frame.Picture().Own() && frame.IsLastPass()) frame.Picture().Finish(last);
  else context.Blit(nullptr, nullptr, last);
}

}  // namespace host
