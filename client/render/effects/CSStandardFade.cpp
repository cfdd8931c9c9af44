/*
 * Fades by writing the alpha of the materials' colour from a routine that steps once a frame.
 * Begin gathers the materials, sets the time span and starts Fade, which switches them to the
 * fading mode, runs to the end of the span, makes them opaque and only then calls back. The span
 * lies in fields, so a running routine follows whatever span was set last.
 */
#include "render/effects/CSStandardFade.h"

#include "host/base/Clock.h"
#include "host/draw/Renderer.h"
#include "host/objects/Copies.h"
#include "host/objects/GameObject.h"
#include "util/CommonUtil.h"

using host::Clock;
using host::Material;

namespace SlgGame {

REGISTER(CSStandardFade);

void CSStandardFade::StartFadeIn(float duration, Func<void> onDone) {
  // Has to come first, since Begin does nothing on an inactive object. Under an inactive parent it
  // still does nothing, and `onDone` isn't called.
  gameObject()->SetActive(true);
  Begin(true, duration, std::move(onDone));
}

void CSStandardFade::StartFadeOut(float duration, Func<void> onDone) { Begin(false, duration, std::move(onDone)); }

void CSStandardFade::Begin(bool in, float duration, Func<void> onDone) {
  if (!gameObject()->ActiveInHierarchy()) return;
  // Gathered at the first fade and kept, so renderers added below later are left out.
  if (!_allMaterials) {
    _allMaterials.emplace();
    for (auto* renderer : gameObject()->GetComponentsInChildren<host::Renderer>())
      std::ranges::copy(renderer->Materials(), std::back_inserter(*_allMaterials));
  }
  _startTime = Clock::RealTime();
  _completeTime = _startTime + duration;
  // Turning round stops the running fade, and its `onDone` is never called. In the same direction
  // the earlier routine goes on with the new times, and both call back.
  if (std::exchange(fadesIn_, in) != in) StopAllRoutines();
  StartRoutine(Fade(in, std::move(onDone)));
}

host::Routine CSStandardFade::Fade(bool in, Func<void> onDone) {
  static const host::PropertyId colorId = "_Color";
  fades_ = true;
  for (Material* material : *_allMaterials) CommonUtil::SetMaterialRenderingMode(material, CommonUtil::RenderingMode::Fade);
  for (;;) {
    double now = Clock::RealTime();
    // Half a second into a fade of 2 seconds gives 0.25, which is an alpha of 0.75 when fading
    // out. A duration of 0 gives 1 at once, without a division by zero.
    auto progress = now >= _completeTime ? 1 : float((now - _startTime) / (_completeTime - _startTime));
    for (Material* material : *_allMaterials) {
      if (!material) continue;
      host::Color color = material->GetColor(colorId);
      color.a = in ? progress : 1 - progress;
      material->SetColor(colorId, color);
    }
    if (progress >= 1) break;
    co_await host::NextFrame();
  }
  MakeOpaque();
  if (onDone) onDone();
}

void CSStandardFade::MakeOpaque() {
  fades_ = false;
  for (Material* material : *_allMaterials) CommonUtil::SetMaterialRenderingMode(material, CommonUtil::RenderingMode::Opaque);
}

// A hidden object ends its routines.
void CSStandardFade::OnDisable() {
  if (fades_ && !gameObject()->ActiveInHierarchy()) MakeOpaque();
}

// The copy doesn't fade.
void CSStandardFade::OnCopied(const host::Copies& copies) {
  if (!fades_) return;
  for (auto* renderer : gameObject()->GetComponentsInChildren<host::Renderer>())
    if (host::Renderer* copy = copies.Of(renderer))
      for (Material* material : copy->Materials())
        CommonUtil::SetMaterialRenderingMode(material, CommonUtil::RenderingMode::Opaque);
}

}  // namespace SlgGame
