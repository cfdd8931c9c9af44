/*
 * Places requests when an effect is enabled and takes them back when it is disabled. Mip requests
 * belong to each component, while decals share a single one through a static count. Hidden
 * children are tracked in a static list, so that one effect doesn't show what another still hides.
 */
#include "render/effects/RenderRequests.h"

#include "facade/Game.h"
#include "facade/Quality.h"
#include "host/draw/Shader.h"
#include "render/quality/QualityMod.h"

using SlgGame::Facade::Quality;

namespace Zarn::Effect {

REGISTER(CSCameraTexMipMap);
REGISTER(CSSSDecal);
REGISTER(CSSubSceneHideChild);

void CSCameraTexMipMap::OnEnable() {
  if (Quality::SetOpaqueMipMap) opaque_ = Quality::SetOpaqueMipMap(_MipMap);
  if (Quality::SetTransMipMap) transparent_ = Quality::SetTransMipMap(_MipMap);
}

void CSCameraTexMipMap::OnDisable() {
  // The number from the setter goes back once; after that, or if no setter was there, it is -1.
  Quality::ResetOpaqueMipMap(std::exchange(opaque_, -1));
  Quality::ResetTransMipMap(std::exchange(transparent_, -1));
}

bool CSSSDecal::_PipelineReqCopyTransDepth = false;
int CSSSDecal::_Count = 0, CSSSDecal::_Index = -1;

void CSSSDecal::OnGameQualitySettingChanged() {
  host::Shader::GlobalKeywords().Keyword(_Keyword, SlgGame::QualityMod::Inst().Level() == SlgGame::QualityLevel::Low);
}

void CSSSDecal::OnEnable() {
  // Two decals count 1, 2, 1, 0: the first one subscribes and asks for the depth, and the last one
  // undoes both.
  if (++_Count > 1) return;
  Quality::OnQualitySettingChanged += &OnGameQualitySettingChanged;
  OnGameQualitySettingChanged();  // the tier was applied long before the first decal
  if (Quality::SetCopyTransDepth) _Index = Quality::SetCopyTransDepth(true);
}

void CSSSDecal::OnDisable() {
  if (--_Count > 0) return;
  Quality::OnQualitySettingChanged -= &OnGameQualitySettingChanged;
  Quality::ResetCopyTransDepth(std::exchange(_Index, -1));
}

std::vector<const CSSubSceneHideChild*> CSSubSceneHideChild::hiders_;

void CSSubSceneHideChild::OnEnable() {
  hiders_.push_back(this);
  SlgGame::Facade::Game::SubSceneSetChildActive(_ChildPath, false);
}

void CSSubSceneHideChild::OnDisable() {
  // It must leave the list first, or it would find itself and the child would stay hidden.
  // `_ChildPath` has to stay the same while enabled, since it is read again here.
  std::erase(hiders_, this);
  if (std::ranges::find(hiders_, _ChildPath, &CSSubSceneHideChild::_ChildPath) == hiders_.end())
    SlgGame::Facade::Game::SubSceneSetChildActive(_ChildPath, true);
}

}  // namespace Zarn::Effect
