#pragma once
#include "host/canvas/ScrollRect.h"

// A picker: after a drag, a content that scrolls up and down comes to rest with one of its rows on the selection line.
// Give the rows their pivot in the middle.
class ScrollRectCenter : public host::ScrollRect {
  DESCRIBE(ScrollRectCenter, host::ScrollRect)

 public:
  // Units a second: coasting slower than this turns into the snap, which moves so fast.
  static constexpr float AdaptationMinSpeed = 100;

  float UpOffset = 150;      // of the line, below the content's reference point
  float TargetHeight = 100;  // from row to row
  Func<void, host::GameObject*> OnAdaptationPosEnd;

  void CheckAdaptationPos();  // plans a snap from where the content is
  void SendAdaptationPosEnd();
  host::GameObject* GetCurrentSelectGo() const;  // none beyond the last row

  void OnInitializePotentialDrag(host::PointerEventData& data) override;
  void OnEndDrag(host::PointerEventData& data) override;
  void Fields(host::FieldList& f) override;

 protected:
  void Settle(float seconds) override;
  void OnSpringBack() override;
  float CoastingSpeed(float speed) override;
  void OnDisable() override;

 private:
  host::GameObject* FirstRowBelow(float line, bool orOnIt) const;
  void Report(host::GameObject* row);

  bool canCheckAdaptation = false, adaptationPos = false;  // a drag has ended; a snap runs
  host::Vec2 adaptationTargetPos{0};
  float adaptationSpeed = 0;
};
