/*
 * Collects the sun, the lamps, the fog and the shadow set-up for one view and turns them into
 * shader features and values. Gather comes first, as the other methods read what it stores. Where
 * shadows are wanted, FitShadows gives the view to draw them from and UseShadows takes the
 * finished map; Publish then sets what the whole view shares. For single things, LampsAt returns a
 * bit mask of places in lamps_, which Features and Describe take, so a mask is good until the next
 * Gather.
 */
#include "host/draw/light/SceneLight.h"

#include <algorithm>
#include <bit>
#include <numbers>

#include "host/draw/Camera.h"
#include "host/draw/Renderer.h"
#include "host/draw/ShaderVariant.h"
#include "host/draw/light/Environment.h"
#include "host/draw/light/ReflectionProbe.h"
#include "host/draw/pipeline/PipelineAsset.h"
#include "host/objects/Transform.h"

namespace host {
namespace {

// Lamps in sight are named by the bits of a uint32_t, so 32 is the upper limit.
constexpr size_t kLampsInSight = 32, kLampsOnOneThing = 8;
constexpr float kShadowFade = 0.1f;  // the last part of the shadow distance

struct LightNames {
  PropertyId sunDirection = "_SunDirection", sunColor = "_SunColor", viewDepth = "_ViewDepth";
  PropertyId ambient = "_AmbientColor", sky = "_AmbientSky", ground = "_AmbientGround";
  PropertyId fogColor = "_FogColor", fogCurve = "_FogCurve", heightFog = "_heightFog";
  PropertyId mistMask = "_ExponentialFogMask1", mistColor = "_MistColor", cheapMist = "_EXP_HEIGHT_FOG_VERTEX_LOW";
  PropertyId shadowMap = "_ShadowMap", worldToShadow = "_WorldToShadow", shadowLook = "_ShadowLook", shadowBias = "_ShadowBias";
  PropertyId lampPlaces = "_LampPlaces", lampColors = "_LampColors", lampCount = "_LampCount";
  PropertyId lightmap = "_Lightmap", direction = "_LightmapDirection", shadowMask = "_ShadowMask", channel = "_ShadowMaskChannel";
  PropertyId place = "_LightmapPlace", use = "_LightmapUse", subtractive = "_SubtractiveShadowColor", probe = "_Probe";
  PropertyId cube = "_ReflectionCube", reflection = "_ReflectionUse", reflectedSky = "_ReflectedSky", skyCube = "_Tex";
  PropertyId reflectionColor = "_EnvironmentReflectionColor";
};
const LightNames& Id() {
  // Made at the first call and not at program start, where the order between source files is
  // undefined.
  static const LightNames names;
  return names;
}

// A figure on a layer of its own brings its own sun, which must not put out that of the map.
Light* SunFor(unsigned layers) {
  // Of equally strong suns the first one found stays, since only a greater intensity replaces it.
  Light* sun = nullptr;
  for (Light* light : Light::All())
    if (light->Kind() == LightType::Directional && light->CullingMask() & layers && (!sun || light->Intensity() > sun->Intensity()))
      sun = light;
  return sun;
}

const LightmapData* LightmapOf(const Renderer& renderer) {
  const auto& all = Environment::Current().lightmaps;
  // A negative index becomes a huge number here and so fails the test against the size.
  size_t index = size_t(renderer.LightmapIndex());
  return index < all.size() && all[index].lightmapColor ? &all[index] : nullptr;
}
// An asset with no probes in it counts too: ProbeAt then makes a probe from the ambient colours.
bool HasProbe(const Renderer& renderer) { return renderer.UseLightProbes() && Environment::Current().lightProbes; }
Vec3 AnchorOf(const Renderer& renderer) {
  return renderer.ProbeAnchor() ? renderer.ProbeAnchor()->Position() : renderer.Bounds().center;
}
ReflectionProbe* ReflectionOf(const Renderer& renderer) {
  // Any() comes first, so that without reflection probes no bounds are worked out.
  return renderer.UseReflectionProbes() && ReflectionProbe::Any() ? ReflectionProbe::At(AnchorOf(renderer)) : nullptr;
}

}  // namespace

void SceneLight::Gather(const DrawList::View& view, bool transparentsReceive) {
  const PipelineAsset& pipeline = PipelineAsset::Current();
  const Environment& environment = Environment::Current();
  Light* sun = sun_ = SunFor(view.layers);
  sunDirection_ = sun ? sun->transform()->Forward() : Vec3(0, -1, 0);
  sunColor_ = sun ? Vec3(sun->Color().Vector()) * sun->Intensity() : Vec3(0);
  // Layers outside the view count as lit. With view layers 0110 and a sun mask of 0010 the low
  // bits become 1011, and FitShadows, which masks the view's layers with them, is left with 0010.
  sunLayers_ = sun ? sun->CullingMask() | ~view.layers : ~0u;
  // The third row of the view matrix: its dot product with a world position (x, y, z, 1) is the
  // depth in the view.
  viewDepth_ = glm::transpose(view.view)[2];

  // The shadow distance must lie beyond the near plane, or FitShadows would have no slice of the
  // view to enclose.
  wantsShadows_ = sun && sun->Shadows() != LightShadows::None && sun->ShadowStrength() > 0 && pipeline.supportsMainLightShadows &&
                  pipeline.shadowDistance > view.camera->NearClip();
  soft_ = wantsShadows_ && sun->Shadows() == LightShadows::Soft && pipeline.supportsSoftShadows;
  transparentsReceive_ = transparentsReceive;
  // Drops the map of the view before; until UseShadows brings a new one, Features leaves sun
  // shadows off.
  shadowMap_ = nullptr;

  auto [sky, equator, ground] = environment.AmbientColors();
  features_ = sky != equator || ground != equator ? uint32_t(kAmbientGradient) : 0;
  if (environment.fog) features_ |= environment.fogMode == FogMode::Linear ? kLinearFog : kExponentialFog;
  if (environment.fog && Shader::Globals().GetVector(Id().heightFog).y > 0) features_ |= kHeightFog;
  if (Shader::Globals().GetTexture(Id().mistMask) && Shader::Globals().GetVector(Id().mistColor).w > 0)
    features_ |= Shader::GlobalKeywords().IsKeywordEnabled(Id().cheapMist) ? kMist | kVertexMist : kMist;
  // These two flags let HasOwnLight skip its lookups in scenes without probes or lightmaps.
  probed_ = environment.lightProbes || ReflectionProbe::Any();
  lightmaps_ = !environment.lightmaps.empty();
  GatherLamps(view);
}

void SceneLight::GatherLamps(const DrawList::View& view) {
  const PipelineAsset& pipeline = PipelineAsset::Current();
  // Cleared before the early return, so that no lamps of the last view remain when lamps are
  // turned off.
  lamps_.clear();
  // Describe has room for kLampsOnOneThing lamps, so a larger number in the pipeline's settings is
  // cut to that.
  mostLamps_ = std::min(pipeline.maxAdditionalLightsCount, int(kLampsOnOneThing));
  if (mostLamps_ <= 0 || pipeline.additionalLightsRenderingMode == AdditionalLightsMode::Disabled) return;
  lampFeature_ = pipeline.additionalLightsRenderingMode == AdditionalLightsMode::PerVertex ? kVertexLamps : kLamps;
  Sight sight(view.view, view.projection);
  for (Light* light : Light::All()) {
    // Written as !(range > 0) to leave out NaN too. LampsAt and Describe divide by the square of
    // the range.
    if (light->Kind() != LightType::Point || !(light->Range() > 0) || !(light->CullingMask() & view.layers)) continue;
    Vec3 position = light->transform()->Position(), color = Vec3(light->Color().Vector()) * light->Intensity();
    float distance = glm::distance(position, view.lod.cameraPosition);
    // A distance that isn't finite would upset the sort below, as NaN has no place in an order.
    if (color != Vec3(0) && std::isfinite(distance) && sight.Sees({position, Vec3(light->Range())}))
      lamps_.push_back({position, color, light->Range(), distance, light->CullingMask()});
  }
  // Keeps the lamps nearest to the camera, so that an index fits into the 32 bits of a mask.
  if (lamps_.size() <= kLampsInSight) return;
  std::ranges::sort(lamps_, {}, &Lamp::distance);
  lamps_.resize(kLampsInSight);
}

// Needs a sun, so call it after a Gather that found shadows wanted. It encloses the visible slice
// of the view, from the near plane to the shadow distance, in a box seen along the sun's
// direction.
DrawList::View SceneLight::FitShadows(const DrawList::View& view, int resolution) {
  const PipelineAsset& pipeline = PipelineAsset::Current();
  float distance = std::min(pipeline.shadowDistance, view.camera->FarClip());
  DrawList::View sun = view;
  sun.forShadows = true;
  sun.layers &= sunLayers_;
  // Has the sun's rotation but no position, so this space stays fixed to the world while the
  // camera moves; the rounding to whole pixels below depends on that.
  sun.view = glm::mat4_cast(glm::inverse(sun_->transform()->Rotation()));

  const Mat4 &lens = view.projection, toSun = sun.view * view.cameraToWorld;
  Vec3 min(INFINITY), max(-INFINITY);
  for (int corner = 0; corner < 8; ++corner) {
    // The three bits of corner choose right, top and far. At depth z, w is what the lens divides
    // by: z itself for a usual perspective lens, 1 for an orthographic one.
    float z = corner & 4 ? distance : view.camera->NearClip(), w = lens[2].w * z + lens[3].w;
    Vec2 clip(corner & 1 ? w : -w, corner & 2 ? w : -w);
    // Solves the projection for x and y at a known z. With a lens scale of 1 and no offset, z = 10
    // gives w = 10 and corners at -10 and 10.
    Vec3 point = toSun * Vec4((clip - Vec2(lens[2]) * z - Vec2(lens[3])) / Vec2(lens[0].x, lens[1].y), z, 1);
    min = glm::min(min, point);
    max = glm::max(max, point);
  }
  // The size changes in steps and the place by whole pixels, or edges would crawl while the camera moves.
  Vec2 size = glm::exp2(glm::ceil(glm::log2(Vec2(max - min) * (1 + 4.0f / float(resolution))) * 8.0f) / 8.0f);
  // Starts on a whole pixel and one further out: with pixels of 0.1, a least x of 3.27 becomes 32
  // pixels, then 31, so 3.1. The four spare pixels in size make up for this shift at the other
  // edge.
  Vec2 pixel = size / float(resolution), from = (glm::floor(Vec2(min) / pixel) - 1.0f) * pixel;
  // Moves the near side towards the sun by the depth of the box, to take in casters that stand
  // outside the view. From 5 to 25 with a near plane of 0.2, the lid is at 5 - 20 - 0.2 = -15.2.
  float lid = min.z - (max.z - min.z) - std::max(sun_->ShadowNearPlane(), 0.0f);
  sun.projection = glm::orthoLH_NO(from.x, from.x + size.x, from.y, from.y + size.y, lid, max.z);

  // Clip space runs from -1 to 1; half of it plus a half gives the 0 to 1 of texture coordinates
  // and depth.
  worldToShadow_ = Compose(Vec3(0.5f), Quat(1, 0, 0, 0), Vec3(0.5f)) * sun.projection * sun.view;
  // Grows with the pixels of the map, as a larger pixel covers more depth on a slanted surface.
  shadowBias_ = Vec4(pipeline.shadowDepthBias, pipeline.shadowNormalBias, 0, 0) * std::max(pixel.x, pixel.y);
  // The last two make a line, depth * z + w. For a distance of 100 they are -0.1 and 10, which
  // gives 1 at 90, 0.5 at 95 and 0 at 100.
  shadowLook_ = {std::min(sun_->ShadowStrength(), 1.0f), 0.9f / float(resolution), -1 / (kShadowFade * distance), 1 / kShadowFade};
  return sun;
}

// Call it after Gather, which forgets the map, and before Publish, which hands it to the shaders.
void SceneLight::UseShadows(RenderTexture* map) { shadowMap_ = map; }

void SceneLight::Publish() const {
  PropertyBlock& globals = Shader::Globals();
  globals.SetVector(Id().sunDirection, Vec4(sunDirection_, 0));
  globals.SetVector(Id().sunColor, Vec4(sunColor_, 1));
  globals.SetVector(Id().viewDepth, viewDepth_);
  auto [sky, equator, ground] = Environment::Current().AmbientColors();
  globals.SetColor(Id().sky, sky);
  globals.SetColor(Id().ambient, equator);
  globals.SetColor(Id().ground, ground);
  // Without shadows this is null and the three values below may be those of an earlier view;
  // Features then leaves kSunShadows out.
  globals.SetTexture(Id().shadowMap, shadowMap_);
  globals.SetMatrix(Id().worldToShadow, worldToShadow_);
  globals.SetVector(Id().shadowLook, shadowLook_);
  globals.SetVector(Id().shadowBias, shadowBias_);
  PublishFog();
  PublishReflection();
}

void SceneLight::PublishFog() const {
  const Environment& environment = Environment::Current();
  // The least span keeps the division below finite when the fog ends where it starts, or before.
  float span = std::max(environment.fogEndDistance - environment.fogStartDistance, 1e-4f);
  float density = std::max(environment.fogDensity, 0.0f);
  // Distance * x + y runs from 0 to 1 between start and end: for 50 and 300 it is 0.004 and -0.2,
  // so 0.5 at 175.
  Vec2 curve(1 / span, -environment.fogStartDistance / span);
  // The factor log2(e) turns a power of e into a power of 2: exp(-d) equals exp2(-d * log2(e)).
  // Here x goes with the distance and, in the next mode, y with its square.
  if (environment.fogMode == FogMode::Exponential) curve = Vec2(density, 0) * std::numbers::log2e_v<float>;
  if (environment.fogMode == FogMode::ExponentialSquared) curve = Vec2(0, density * density) * std::numbers::log2e_v<float>;
  Shader::Globals().SetVector(Id().fogCurve, Vec4(curve, 0, 0));
  Shader::Globals().SetColor(Id().fogColor, environment.fogColor);
}

void SceneLight::PublishReflection() const {
  const Environment& environment = Environment::Current();
  bool custom = environment.defaultReflectionMode == ReflectionMode::Custom;
  Texture* cube = environment.skybox ? environment.skybox->GetTexture(Id().skyCube) : nullptr;
  // Replaces the sky's cube even where the custom one is none; the colours then serve.
  if (custom) cube = environment.customReflection.get();
  float intensity = environment.reflectionIntensity;
  auto [sky, horizon, ground] = environment.SkyColors().value_or(environment.AmbientColors());
  Shader::Globals().SetTexture(Id().cube, cube);
  bool tinted = custom && Shader::Globals().HasProperty(Id().reflectionColor);
  // The intensity goes into x for a cube and into y for the three colours, so one of the two is
  // zero.
  Shader::Globals().SetVector(Id().reflection, cube ? Vec4(intensity, 0, tinted, 0) : Vec4(0, intensity, 0, 0));
  Shader::Globals().SetVectorArray(Id().reflectedSky, std::array{sky.Vector(), horizon.Vector(), ground.Vector()});
}

uint32_t SceneLight::LampsAt(const Bounds& box, int layer) const {
  float brightness[kLampsInSight];
  uint32_t chosen = 0;
  for (size_t i = 0; i < lamps_.size(); ++i) {
    const Lamp& lamp = lamps_[i];
    // The gap from the box to the lamp on each axis, zero where the lamp lies within. With a range
    // of 10 and a gap of 5, reach is 1 - 25 / 100 = 0.75.
    Vec3 gap = glm::max(Abs(lamp.position - box.center) - box.extents, 0.0f);
    float reach = 1 - glm::dot(gap, gap) / (lamp.range * lamp.range);
    if (!(reach > 0) || !(lamp.layers >> layer & 1)) continue;
    // Of lamps inside the box, those near the camera matter more.
    brightness[i] = reach * (lamp.color.r + lamp.color.g + lamp.color.b) * lamp.range / (lamp.range + lamp.distance);
    chosen |= 1u << i;
  }
  while (std::popcount(chosen) > mostLamps_) {
    int dimmest = std::countr_zero(chosen);
    // rest &= rest - 1 clears the lowest bit, so this visits the chosen lamps in turn: 1100
    // becomes 1000, then 0.
    for (uint32_t rest = chosen; rest; rest &= rest - 1)
      if (int i = std::countr_zero(rest); brightness[i] < brightness[dimmest]) dimmest = i;
    chosen &= ~(1u << dimmest);
  }
  return chosen;
}

bool SceneLight::HasOwnLight(const Renderer& renderer) const {
  return (lightmaps_ && LightmapOf(renderer)) || (probed_ && (HasProbe(renderer) || ReflectionOf(renderer)));
}

uint32_t SceneLight::Features(const Renderer* own, uint32_t lamps, bool receivesShadows, bool transparent) const {
  uint32_t features = features_;
  if (receivesShadows && shadowMap_ && (!transparent || transparentsReceive_))
    features |= soft_ ? kSunShadows | kSoftShadows : kSunShadows;
  if (lamps) features |= lampFeature_;
  // A lightmap goes before a probe, in the same order as in DescribeOwn, so that the features
  // match the values set there.
  if (own && LightmapOf(*own)) features |= kLightmap;
  else if (own && HasProbe(*own)) features |= kLightProbe;
  return features;
}

// Takes a mask that LampsAt made since the last Gather; its limit on the number of bits keeps the
// two arrays from overflowing.
void SceneLight::Describe(const Renderer* own, uint32_t lamps, bool sunless, PropertyBlock& values) const {
  Vec3 sunColor = sunless ? Vec3(0) : sunColor_;
  if (own) DescribeOwn(*own, sunColor, values);
  // Sets a sun of its own just where it differs from the one that Publish made global, so
  // DescribeOwn must have run before.
  if (sunColor != sunColor_) values.SetVector(Id().sunColor, Vec4(sunColor, 1));
  if (!lamps) return;
  Vec4 places[kLampsOnOneThing] = {}, colors[kLampsOnOneThing] = {};
  int count = 0;
  for (; lamps; lamps &= lamps - 1, ++count) {
    const Lamp& lamp = lamps_[size_t(std::countr_zero(lamps))];
    // The inverse square of the range is ready for the same falloff as in LampsAt; GatherLamps let
    // in no range of zero.
    places[count] = {lamp.position, 1 / (lamp.range * lamp.range)};
    colors[count] = {lamp.color, 1};
  }
  values.SetVectorArray(Id().lampPlaces, places);
  values.SetVectorArray(Id().lampColors, colors);
  values.SetInt(Id().lampCount, count);
}

void SceneLight::DescribeOwn(const Renderer& own, Vec3& sunColor, PropertyBlock& values) const {
  const Environment& environment = Environment::Current();
  LightBakingOutput baking = sun_ && sun_->BakingOutput().isBaked ? sun_->BakingOutput() : LightBakingOutput();
  bool mixed = baking.lightmapBakeType == LightmapBakeType::Mixed;
  if (const LightmapData* maps = LightmapOf(own)) {
    bool subtractive = mixed && baking.mixedLightingMode == MixedLightingMode::Subtractive;
    // In these two cases the sun's light is in the lightmap already, and adding it again would
    // count it twice.
    bool holdsSun = subtractive || baking.lightmapBakeType == LightmapBakeType::Baked;
    Vec4 channel(0);
    // Picks one channel of the mask: 2 gives (0, 0, 1, 0). The cast makes -1 too large, so the
    // vector stays zero.
    if (mixed && baking.mixedLightingMode == MixedLightingMode::Shadowmask && unsigned(baking.occlusionMaskChannel) < 4)
      channel[baking.occlusionMaskChannel] = 1;
    values.SetTexture(Id().lightmap, maps->lightmapColor);
    values.SetTexture(Id().direction, maps->lightmapDir);
    values.SetTexture(Id().shadowMask, maps->shadowMask);
    values.SetVector(Id().channel, channel);
    values.SetVector(Id().place, own.LightmapScaleOffset());
    // In order: the strength of the lightmap, whether there is a direction map, whether the sun is
    // still to be added, and whether its shadows are subtracted.
    values.SetVector(Id().use, {mixed && !holdsSun ? sun_->BounceIntensity() : 1, bool(maps->lightmapDir), !holdsSun, subtractive});
    values.SetColor(Id().subtractive, environment.subtractiveShadowColor);
  } else if (HasProbe(own)) {
    LightProbe probe = environment.ProbeAt(AnchorOf(own));
    values.SetVectorArray(Id().probe, probe.light.ShaderVectors());
    // Changes the caller's sun color, which Describe then writes for this renderer.
    if (mixed && unsigned(baking.probeOcclusionLightIndex) < 4) sunColor *= probe.occlusion[baking.probeOcclusionLightIndex];
  }
  if (ReflectionProbe* probe = ReflectionOf(own)) {
    values.SetTexture(Id().cube, probe->CustomTexture());
    // Overrides the global cube for this renderer; the zeros turn off the sky colours and the
    // tint.
    values.SetVector(Id().reflection, {probe->Intensity(), 0, 0, 0});
  }
}

}  // namespace host
