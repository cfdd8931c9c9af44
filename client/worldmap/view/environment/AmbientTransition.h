#pragma once
// Puts ambient profiles into effect: on the environment, the sun, the camera's post-processing and the shaders' globals.
// The game asks AmbientMgr.
#include "engine/core/VlkModule.h"
#include "worldmap/view/environment/CSAmbientProfilesUser.h"
#include "worldmap/view/environment/VolumeBlend.h"

namespace Velkin::BigSceneFx {

class AmbientTransition : public VlkGame::VlkModule {
 public:
  enum class EState : int32_t { None, Transition, Lerp };
  static AmbientTransition& Inst();

  AmbientProfiles* CurrentProfile() const { return mDstProfile; }
  EState State() const { return mState; }

  // At once where it is the first, or takes less than 0.01 s. A change that runs is replaced, from what is on the screen.
  void SetAmbient(CSAmbientProfilesUser* user, AmbientProfiles* dstProfile, double transitionTime, bool forceApply);
  // Permanent changes go on unseen meanwhile.
  void SetTempAmbient(CSAmbientProfilesUser* user, AmbientProfiles* dstProfile);
  void ClearTempAmbient();

  void BeginLerpAmbient(CSAmbientProfilesUser* user, AmbientProfiles* dstProfile);
  // These three only while such a blend is on. True stands for its destination, false for its source.
  void LerpAmbient(float t);
  void ApplyUnTransableProfiles(bool dstAmbient);
  void EndLerpAmbient(bool dstAmbient);

  static void ApplyProfilesImmediately(CSAmbientProfilesUser* user, AmbientProfiles* profile);
  static void ApplyUnTransableProfilesImpl(CSAmbientProfilesUser* user, AmbientProfiles* profile);  // what isn't blended
  static void ApplyFog(const AmbientProfiles& profile);

  void Update() override;
  void Dispose() override;
  bool NeedUpdate() const override { return true; }

 private:
  // The values that are blended.
  struct Look {
    Quat sunRotation = host::kNoRotation;
    host::Color sunColor;
    float sunIntensity = 1, shadowStrength = 1, shadowNearPlane = 0;
    host::Color flat, sky, equator, ground;
    Vec4 reflection{0};

    static Look Of(const AmbientProfiles& profile);
    static Look OnScreen(const host::Light* sun);
    static Look Between(const Look& from, const Look& to, float t);
    void Show(const AmbientProfiles& profile, host::Light* sun) const;  // as far as the profile's modes use them
  };

  bool SetDstAmbient(CSAmbientProfilesUser* user, AmbientProfiles* dstProfile, bool forceApply);
  void StartTransition(EState state);
  void Switch(AmbientProfiles* profile);
  void BlendTo(float t);
  void ShowBlend();
  void EndTransition();

  Ref<AmbientProfiles> mSrcProfile, mDstProfile, mTempProfile, mAppliedUnTransableProfiles;
  Ref<CSAmbientProfilesUser> mUser;
  Ref<host::Camera> mCamera, mTempCamera;
  Ref<host::Volume> mVolume;
  VolumeBlend mVolumeBlend;
  EState mState = EState::None;
  Look mSrcLook;
  double mTransitionElapsedTime = 0, mTransitionDuration = 0;
  double mInterrupted = 0;  // seconds that a driven blend took from the transition before it
  float mLerpFactor = 0;
};

}  // namespace Velkin::BigSceneFx
