/*
 * Gives one colour to the particle systems or the skinned meshes below an object; a null object is
 * passed over.
 */
#include "host/animation/SkinnedMeshRenderer.h"
#include "host/objects/GameObject.h"
#include "host/particles/ParticleSystem.h"
#include "render/effects/MaterialAnim.h"
#include "util/CommonUtil.h"

namespace SlgGame {

void CommonUtil::SetParticleSystemColor(host::ParticleSystem* ps, const host::Color& clr) {
  if (ps) ps->Main().startColor = clr;
}

void CommonUtil::SetParticleSystemColors(host::GameObject* go, const host::Color& clr) {
  if (!go) return;
  for (auto* ps : go->GetComponentsInChildren<host::ParticleSystem>(true)) SetParticleSystemColor(ps, clr);
}

void CommonUtil::SetGameObjectColor(host::GameObject* go, const host::Color& clr) {
  if (!go) return;
  for (auto* renderer : go->GetComponentsInChildren<host::SkinnedMeshRenderer>(true))
    for (host::Material* material : renderer->Materials())
      if (material) material->SetColor("_Diffuse_Color", clr);
  // The animation sets the colour itself, so the tint must go into it too. With both ends equal,
  // it blends between two identical colours and the tint holds throughout.
  for (auto* anim : go->GetComponentsInChildren<MaterialAnimColor>(true)) anim->startColor = anim->endColor = clr;
}

}  // namespace SlgGame
