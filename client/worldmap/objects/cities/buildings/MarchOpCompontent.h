#pragma once
#include <memory>

#include "host/objects/GameObject.h"

namespace SlgGame {

class TargetRing;

// Gives any object with a box collider the rings and the sound that map objects have when a march is aimed at them.
class MarchOpCompontent {
 public:
  static float MarchEnterEffectScaleParam;

  MarchOpCompontent();
  ~MarchOpCompontent();

  host::GameObject* MainGo() const { return _mainGo; }
  void MainGo(host::GameObject* go);
  host::Color RelationColor{0, 0, 0, 0};

  void OnMarchTargetEnter(int32_t startMapObjId, int32_t ring);
  void OnMarchTargetExit(int32_t startMapObjId, bool isRelease);
  void OnRelease();

  void PlayMarchTargetBeginEffect(const host::Color& startColor, bool isSkinningMesh, float volume);
  void PlayMarchTargetEndEffect(const host::Color& startColor, bool isDragEndTarget, bool isSkinningMesh, float volume);
  void HideMarchTargetBeginEffect();
  void HideMarchTargetEndEffect();

 private:
  void Play(std::unique_ptr<TargetRing>& ring, const char* resName, const host::Color& color, bool tintModel, float volume,
            bool passing);

  Ref<host::GameObject> _mainGo;
  float _volume = 0;
  bool _isMarchEnter = false, _isMarchExit = false;
  std::unique_ptr<TargetRing> _EffectTargetBegin, _EffectTargetLoop, _EffectTargetEnd, _EffectTargetYes;
};

}  // namespace SlgGame
