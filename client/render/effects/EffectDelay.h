#pragma once
#include "host/objects/GameObject.h"

namespace SlgGame {

// Shows a part of an effect later. Both times count from each enabling, in real seconds.
class EffectDelay : public host::Component {
  DESCRIBE(EffectDelay, host::Component)

 public:
  float DelayTime = 0;
  float TotalTime = 0;  // then it is hidden again; 0: never
  Ref<host::GameObject> DelayShowObj;
  bool DestroyObj = false;  // as it is hidden

  void Fields(host::FieldList& f) override;

 protected:
  void OnEnable() override;
  void OnDestroy() override { Cancel(); }

 private:
  void Show();
  void Hide();
  void Cancel();
};

}  // namespace SlgGame
