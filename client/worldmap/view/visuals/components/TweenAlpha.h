#pragma once
#include "worldmap/view/visuals/IGameObjectComponent.h"

namespace Velkin::BigSceneFx::View {

// Fades a visual over game time. The last fade that was asked for starts anew with each load.
class TweenAlpha : public IGameObjectComponent {
  DESCRIBE_AS("Velkin.BigSceneFx.View.TweenAlpha", TweenAlpha, IGameObjectComponent)

 public:
  float CurrentAlpha = 1;

  void SetAlpha(float to, float duration, float from);  // below 0: from where it is
  void FadeIn(float duration);
  void Fadeout(float duration, bool setInVisibleAfterFadeout);
  void StartAlpha();

  bool NeedUpdate() const override { return true; }
  void Update() override;
  void OnLoadRes() override;
  void OnDestroy(bool isReload) override;
  void OnExitCacheState() override;

 private:
  void Show(float t);

  IGameObjectRender* _render = nullptr;  // once it is loaded
  float _fromAlpha = 1, _toAlpha = 1, _duration = 0;
  double _startTime = 0;
  bool _alphaSet = false, _setInVisibleAfterFadeout = false;
};

}  // namespace Velkin::BigSceneFx::View
