/*
 * Moves the scene from one ambient profile to another: at once, over time, or at a factor that the
 * caller drives. SetDstAmbient makes the old destination the source, StartTransition fixes the
 * look to start from, and BlendTo and ShowBlend mix it with the destination's, while Switch sets
 * what can't be mixed. Timed changes advance in Update, driven ones through LerpAmbient. A
 * temporary profile hides the permanent state without stopping it: the blend's clock and factor go
 * on, and ClearTempAmbient shows where they have got to.
 */
#include "worldmap/view/environment/AmbientTransition.h"

#include "engine/core/D.h"
#include "facade/Cam.h"
#include "host/base/Clock.h"
#include "host/draw/ColorSpace.h"
#include "host/draw/RenderQuality.h"
#include "host/objects/GameObject.h"
#include "render/camera/RoleLight.h"
#include "render/quality/ZarnLightmapHelper.h"

namespace Velkin::BigSceneFx {

using host::Clamp01;
using host::Environment;
using host::Mix;
using host::Shader;
using VlkGame::D;

namespace {

host::PropertyId EnvReflectionColor() {
  static const host::PropertyId id("_EnvironmentReflectionColor");
  return id;
}

void SwitchSun(const AmbientProfiles& profile, host::Light* sun) {
  // A big scene or a home always has the sun on; a sub-scene turns it off only with
  // CloseBigSceneLight.
  if (sun) sun->Enabled(profile.DrivesMainLight() || !profile.CloseBigSceneLight);
}

void Share(host::Volume& volume, const AmbientProfiles& profile, host::Camera* camera) {
  volume.SharedProfile(profile.postFile);
  volume.Profile(nullptr);
  SlgGame::Facade::Cam::ChangeCameraState(camera);
}

}  // namespace

AmbientTransition::Look AmbientTransition::Look::Of(const AmbientProfiles& p) {
  return {.sunRotation = host::FromEuler(p.DirLightRotation),
          .sunColor = p.DirLightColor,
          .sunIntensity = p.DirLightIntensity,
          .shadowStrength = p.DirLightShadowStrength,
          .shadowNearPlane = p.DirLightShadowNearPlane,
          .flat = p.AmbientLight,
          .sky = p.AmbientSkyColor,
          .equator = p.AmbientEquatorColor,
          .ground = p.AmbientGroundColor,
          .reflection = p.ReflectionColorVector()};
}

AmbientTransition::Look AmbientTransition::Look::OnScreen(const host::Light* sun) {
  // Reading what is shown, and not the old profile, lets a change that breaks in halfway start
  // without a jump.
  const Environment& now = Environment::Current();
  Look look{.flat = now.ambientLight,
            .sky = now.ambientSkyColor,
            .equator = now.ambientEquatorColor,
            .ground = now.ambientGroundColor,
            .reflection = Shader::Globals().GetVector(EnvReflectionColor())};
  if (!sun) return look;
  look.sunRotation = sun->transform()->Rotation();
  look.sunColor = sun->Color();
  look.sunIntensity = sun->Intensity();
  look.shadowStrength = sun->ShadowStrength();
  look.shadowNearPlane = sun->ShadowNearPlane();
  return look;
}

AmbientTransition::Look AmbientTransition::Look::Between(const Look& from, const Look& to, float t) {
  return {.sunRotation = Mix(from.sunRotation, to.sunRotation, t),
          .sunColor = Mix(from.sunColor, to.sunColor, t),
          .sunIntensity = std::lerp(from.sunIntensity, to.sunIntensity, t),
          .shadowStrength = std::lerp(from.shadowStrength, to.shadowStrength, t),
          .shadowNearPlane = std::lerp(from.shadowNearPlane, to.shadowNearPlane, t),
          .flat = Mix(from.flat, to.flat, t),
          .sky = Mix(from.sky, to.sky, t),
          .equator = Mix(from.equator, to.equator, t),
          .ground = Mix(from.ground, to.ground, t),
          .reflection = glm::mix(from.reflection, to.reflection, t)};
}

void AmbientTransition::Look::Show(const AmbientProfiles& profile, host::Light* sun) const {
  if (sun && profile.DrivesMainLight()) {
    sun->transform()->Rotation(sunRotation);
    sun->Color(sunColor);
    sun->Intensity(sunIntensity);
    // Mixing doesn't leave the range by itself, but a profile may hold a value beyond it: 1.5 is
    // shown as 1.
    sun->ShadowStrength(Clamp01(shadowStrength));
    sun->ShadowNearPlane(shadowNearPlane);
  }
  Environment& now = Environment::Current();
  // The mode is the profile's from the first step of a blend; colours that belong to other modes
  // are left as they are.
  now.ambientMode = profile.AmbientMode;
  if (profile.AmbientMode == host::AmbientMode::Flat) now.ambientLight = flat;
  if (profile.AmbientMode == host::AmbientMode::Trilight) {
    now.ambientSkyColor = sky;
    now.ambientEquatorColor = equator;
    now.ambientGroundColor = ground;
  }
  if (profile.ReflectMode == host::ReflectionMode::Custom) Shader::Globals().SetVector(EnvReflectionColor(), reflection);
}

AmbientTransition& AmbientTransition::Inst() {
  static auto* inst = new AmbientTransition;
  return *inst;
}

void AmbientTransition::ApplyProfilesImmediately(CSAmbientProfilesUser* user, AmbientProfiles* profile) {
  // Lets ClearTempAmbient call this even when no permanent ambient was ever set.
  if (!user || !profile) return;
  Look::Of(*profile).Show(*profile, user->DefaultLight);
  if (host::Camera* camera = user->CurrentCamera) Share(*camera->gameObject()->GetOrAddComponent<host::Volume>(), *profile, camera);
  ApplyUnTransableProfilesImpl(user, profile);
}

void AmbientTransition::ApplyUnTransableProfilesImpl(CSAmbientProfilesUser* user, AmbientProfiles* profile) {
  if (!user || !profile) return;
  Environment& now = Environment::Current();
  SwitchSun(*profile, user->DefaultLight);
  const bool ownReflection = profile->ReflectMode == host::ReflectionMode::Custom;
  now.defaultReflectionMode = profile->ReflectMode;
  // Any reflection but a custom one gets intensity 1, whatever the profile's ReflectIntensity
  // says.
  now.reflectionIntensity = ownReflection ? profile->ReflectIntensity : 1;
  if (ownReflection) now.customReflection = profile->CustomReflection;
  if (user->CurrentCamera) AmbientProfiles::RequestTextures(*user->CurrentCamera, profile);
  if (user->ExpHeightFogCtrl) user->ExpHeightFogCtrl->Apply(profile, user->CurrentLight, user->CurrentCamera);
  ZarnLightmapHelper::Apply(profile);
  if (user->CurrentLight) profile->ApplyMixLightMode(*user->CurrentLight);
  RoleAmbient::Apply(*profile);
  now.skybox = profile->SkyBoxMaterial;
  // Without SetShadow the shadow values set earlier stay in force.
  if (profile->SetShadow) {
    user->ShadowDepthBias(profile->DirLightShadowBias);
    user->ShadowNormalBias(profile->DirLightShadowNormalBias);
    user->ShadowDistance(profile->ShadowDistance);
  }
  host::RenderQuality::Current().lodBias = profile->lodBias;
  ApplyFog(*profile);
}

void AmbientTransition::ApplyFog(const AmbientProfiles& profile) {
  Environment& now = Environment::Current();
  now.fog = profile.SetFog;
  if (profile.SetFog) {
    now.fogMode = profile.FogMode;
    now.fogColor = profile.FogColor;
  }
  // Written even with the fog off; only the mode and the colour wait for it.
  now.fogStartDistance = profile.FogStartDistance;
  now.fogEndDistance = profile.FogEndDistance;
  now.fogDensity = profile.fogDensity;
}

bool AmbientTransition::SetDstAmbient(CSAmbientProfilesUser* user, AmbientProfiles* dstProfile, bool forceApply) {
  if (!user || !dstProfile) {
    D::Error(user ? "Null AmbientProfiles" : "Null AmbientProfilesUser");
    return false;
  }
  mUser = user;
  // On a camera that hasn't had it, as that of the next map, even the same one is a change.
  const bool isNewCamera = std::exchange(mCamera, user->CurrentCamera).get() != user->CurrentCamera.get();
  // The user and the camera have been noted by now, even where nothing else changes. With
  // forceApply the same profile passes, and becomes source and destination alike.
  if (!forceApply && dstProfile == CurrentProfile() && !isNewCamera) return false;
  // On the first call the source comes out null, which makes SetAmbient apply the profile at once.
  mSrcProfile = std::exchange(mDstProfile, dstProfile);
  if (user->CurrentCamera) mVolume = user->CurrentCamera->gameObject()->GetOrAddComponent<host::Volume>();
  return true;
}

void AmbientTransition::SetAmbient(CSAmbientProfilesUser* user, AmbientProfiles* dstProfile, double transitionTime,
                                   bool forceApply) {
  if (!SetDstAmbient(user, dstProfile, forceApply)) return;
  // As a float, since that is how callers write 0.01.
  if (float(transitionTime) < 0.01f || !mSrcProfile) {
    // This also stops a blend that is running, timed or driven. Under a temporary ambient nothing
    // is shown yet: ClearTempAmbient finds the state None and applies the whole profile then.
    mState = EState::None;
    mSrcProfile = mDstProfile;
    if (!mTempProfile) ApplyProfilesImmediately(user, dstProfile);
    return;
  }
  mTransitionDuration = transitionTime;
  mTransitionElapsedTime = 0;
  // Fixes the start look; after it, fog, skybox and the other unblended settings take the new
  // profile's values at the beginning of the change, not at its end.
  StartTransition(EState::Transition);
  Switch(dstProfile);
}

void AmbientTransition::StartTransition(EState state) {
  mState = state;
  mLerpFactor = 0;
  // A temporary ambient has the screen, and must leave no trace when it goes.
  const AmbientProfiles* hidden = mTempProfile ? mSrcProfile.get() : nullptr;
  const host::VolumeProfile* post = hidden ? hidden->postFile.get() : mVolume ? mVolume->SharedProfile() : nullptr;
  mVolumeBlend.Begin(mVolume, post, mDstProfile->postFile);
  host::Light* sun = mUser->DefaultLight;
  if (!sun && mDstProfile->DrivesMainLight()) D::Error("[LerpApply] DefaultLight is null!");
  // A driven blend leaves the other unblended settings to ApplyUnTransableProfiles, but has its
  // sun switched from the start.
  if (!mTempProfile) SwitchSun(*mDstProfile, sun);
  mSrcLook = hidden ? Look::Of(*hidden) : Look::OnScreen(sun);
}

// Under a temporary ambient it is only noted, for the time when that is cleared.
void AmbientTransition::Switch(AmbientProfiles* profile) {
  // ClearTempAmbient applies this one if a blend is still on.
  mAppliedUnTransableProfiles = profile;
  if (!mTempProfile) ApplyUnTransableProfilesImpl(mUser, profile);
}

void AmbientTransition::SetTempAmbient(CSAmbientProfilesUser* user, AmbientProfiles* dstProfile) {
  // The next scene may have the same one, and a camera that hasn't had it.
  const bool isNewCamera = std::exchange(mTempCamera, user->CurrentCamera).get() != user->CurrentCamera.get();
  if (dstProfile == mTempProfile.get() && !isNewCamera) return;
  // The state isn't touched, so a timed change goes on counting in Update while ShowBlend holds
  // back.
  mTempProfile = dstProfile;
  mUser = user;
  ApplyProfilesImmediately(user, dstProfile);
}

void AmbientTransition::ClearTempAmbient() {
  // Must come first, since Switch and ShowBlend do nothing visible while a temporary profile is
  // set.
  mTempProfile = nullptr;
  if (mState == EState::None) return ApplyProfilesImmediately(mUser, mDstProfile);
  Switch(mAppliedUnTransableProfiles);
  // If the temporary ambient came 2 s into a change of 10 s and stayed for 4 s, the blend
  // reappears at 0.6, not at 0.2.
  ShowBlend();
}

void AmbientTransition::BeginLerpAmbient(CSAmbientProfilesUser* user, AmbientProfiles* dstProfile) {
  // Read before StartTransition changes the state. At 4 s into a change of 10 s the rest is 6 s;
  // after another driven blend it is 0.
  const double rest = mState == EState::Transition ? mTransitionDuration - mTransitionElapsedTime : 0;
  if (!SetDstAmbient(user, dstProfile, false)) return;
  mInterrupted = rest;
  StartTransition(EState::Lerp);
  // The source's unblended settings count as applied until the caller switches them.
  mAppliedUnTransableProfiles = mSrcProfile;
}

void AmbientTransition::LerpAmbient(float t) {
  if (mState == EState::Lerp) BlendTo(t);
}

void AmbientTransition::ApplyUnTransableProfiles(bool dstAmbient) {
  if (mState == EState::Lerp) Switch(dstAmbient ? mDstProfile : mSrcProfile);
}

void AmbientTransition::EndLerpAmbient(bool dstAmbient) {
  if (mState != EState::Lerp) return;
  BlendTo(dstAmbient ? 1 : 0);
  // CurrentProfile must name the source again, or a later request for the abandoned destination
  // would pass for no change.
  if (!dstAmbient) mDstProfile = mSrcProfile;
  // It began in the middle of dusk, which now goes on.
  if (!dstAmbient && mInterrupted > 0) return SetAmbient(mUser, mDstProfile, mInterrupted, true);
  // On the way back, BlendTo(0) uses the destination's ambient mode for the source's values, so
  // the profile is applied whole to bring its own.
  if (!mTempProfile) ApplyProfilesImmediately(mUser, mDstProfile);
  EndTransition();
}

void AmbientTransition::BlendTo(float t) {
  // Small steps are skipped but not lost, as the factor keeps its last accepted value. At 60
  // frames a second a change of 60 s moves by 0.00028 a frame, so about every fourth frame is
  // shown.
  if (std::abs(t - mLerpFactor) < 0.001f) return;
  mLerpFactor = t;
  ShowBlend();
}

void AmbientTransition::ShowBlend() {
  if (mTempProfile || !mDstProfile || !mUser) return;
  // LerpAmbient passes on the caller's factor unchecked, so it may lie outside 0 to 1.
  const float t = Clamp01(mLerpFactor);
  Look::Between(mSrcLook, Look::Of(*mDstProfile), t).Show(*mDstProfile, mUser->DefaultLight);
  mVolumeBlend.Step(t);
}

void AmbientTransition::Update() {
  if (mState != EState::Transition || !mUser || !mDstProfile) return;
  mTransitionElapsedTime += host::Clock::DeltaTime();
  // SetAmbient starts no transition shorter than 0.01 s, so the divisor is never 0.
  if (mTransitionElapsedTime <= mTransitionDuration) return BlendTo(float(mTransitionElapsedTime / mTransitionDuration));
  // Set directly, because BlendTo would skip the last step if the factor already stood at 0.9995.
  mLerpFactor = 1;
  ShowBlend();
  EndTransition();
}

void AmbientTransition::EndTransition() {
  mState = EState::None;
  Ref<host::Volume> volume = std::exchange(mVolume, nullptr);
  // Held here, because mUser may be released below and its camera is needed after that.
  Ref<CSAmbientProfilesUser> user = mUser;
  // Whoever clears the temporary ambient needs the user to bring this one back.
  if (!mTempProfile) mUser = nullptr;
  if (volume && mDstProfile) Share(*volume, *mDstProfile, user ? user->DefaultCamera.get() : nullptr);
}

void AmbientTransition::Dispose() {
  mState = EState::None;
  // With no destination left, the next SetAmbient finds no source and applies its profile at once,
  // as the first one did.
  mSrcProfile = mDstProfile = mTempProfile = mAppliedUnTransableProfiles = nullptr;
  mUser = nullptr;
  mVolume = nullptr;
}

}  // namespace Velkin::BigSceneFx
