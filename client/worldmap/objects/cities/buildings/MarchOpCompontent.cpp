/*
 * Plays target rings and a sound on one object while a march is aimed at it. MainGo must be set
 * first, since its collider gives the ring size and Play does nothing without an object. Enter
 * starts the begin and loop rings, exit swaps them for the end ring, and a pair of flags keeps
 * repeated calls from replaying either. The rings are made on first use and destroyed when hidden.
 */
#include "worldmap/objects/cities/buildings/MarchOpCompontent.h"

#include "engine/core/D.h"
#include "facade/Audio.h"
#include "host/physics/Collider.h"
#include "worldmap/objects/constants/MapConst.h"
#include "worldmap/objects/constants/ResDef.h"
#include "worldmap/objects/display/proxies/TargetRing.h"

namespace SlgGame {

namespace {

void Sound() {
  // The hook may be unset, in which case there is no sound.
  if (Facade::Audio::AddSound) Facade::Audio::AddSound(ResDef::AUDIO_MARCHTARGET, false);
}

}  // namespace

float MarchOpCompontent::MarchEnterEffectScaleParam = 2;

// Constructor and destructor are defined here because the header only forward-declares TargetRing,
// and unique_ptr needs the full type to delete it.
MarchOpCompontent::MarchOpCompontent() = default;
MarchOpCompontent::~MarchOpCompontent() = default;

void MarchOpCompontent::MainGo(host::GameObject* go) {
  if (go == _mainGo) return;
  _mainGo = go;
  if (!go) return;
  // The longest side of the box sets the size: a box of 2 by 5 by 3 gives 5, which Play turns into
  // a scale of 10 while MarchEnterEffectScaleParam is 2.
  if (auto* box = go->GetComponent<host::BoxCollider>()) _volume = std::max({box->Size().x, box->Size().y, box->Size().z});
  else VlkGame::D::Error("MarchOpCompontent::MarchOpCompontent gameObject不包含BoxCollider");
}

void MarchOpCompontent::OnMarchTargetEnter(int32_t, int32_t) {
  // A second enter without an exit between them stops here; clearing _isMarchExit below arms the
  // next exit.
  if (std::exchange(_isMarchEnter, true)) return;
  _isMarchExit = false;
  Sound();  // and again with the effect, as at every target
  PlayMarchTargetBeginEffect(RelationColor, false, _volume);
}

void MarchOpCompontent::OnMarchTargetExit(int32_t, bool isRelease) {
  if (std::exchange(_isMarchExit, true)) return;
  _isMarchEnter = false;
  HideMarchTargetBeginEffect();
  PlayMarchTargetEndEffect(RelationColor, isRelease, true, _volume);
}

void MarchOpCompontent::OnRelease() {
  // With both flags down, the next enter or exit plays again, whichever came last before the
  // release.
  _isMarchEnter = _isMarchExit = false;
  HideMarchTargetBeginEffect();
  HideMarchTargetEndEffect();
}

void MarchOpCompontent::Play(std::unique_ptr<TargetRing>& ring, const char* resName, const host::Color& color, bool tintModel,
                             float volume, bool passing) {
  if (!_mainGo) return;
  if (!ring) ring = std::make_unique<TargetRing>(resName);
  ring->Play(_mainGo->transform(), MapConst::ColliderRing_LocalPos, MarchEnterEffectScaleParam * volume, color, tintModel, passing);
}

void MarchOpCompontent::PlayMarchTargetBeginEffect(const host::Color& startColor, bool isSkinningMesh, float volume) {
  Sound();
  Play(_EffectTargetBegin, TargetRing::kBegin, startColor, false, volume, true);
  Play(_EffectTargetLoop, TargetRing::kLoop, startColor, isSkinningMesh, volume, false);
}

void MarchOpCompontent::PlayMarchTargetEndEffect(const host::Color& startColor, bool isDragEndTarget, bool isSkinningMesh,
                                                 float volume) {
  Play(_EffectTargetEnd, TargetRing::kEnd, startColor, false, volume, true);
  // The extra ring is for a march released on this target, not for one that merely moved off it.
  if (isDragEndTarget) Play(_EffectTargetYes, TargetRing::kYes, startColor, isSkinningMesh, volume, true);
}

void MarchOpCompontent::HideMarchTargetBeginEffect() {
  _EffectTargetBegin.reset();
  _EffectTargetLoop.reset();
}
void MarchOpCompontent::HideMarchTargetEndEffect() {
  _EffectTargetEnd.reset();
  _EffectTargetYes.reset();
}

}  // namespace SlgGame
