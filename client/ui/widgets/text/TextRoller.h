#pragma once
#include "host/canvas/RectTransform.h"
#include "host/canvas/TextMesh.h"

// Rolls a line that is too long for its mask: it waits, goes out to the left, comes in from the right and waits again.
class TextRoller : public host::UIBehaviour {
  DESCRIBE(TextRoller, host::UIBehaviour)

 public:
  bool m_EnableRolling = true;  // decided anew when the text has been measured
  Ref<host::RectTransform> m_MaskComponent;
  float m_Speed = 100, m_Interval = 1;  // units a second; seconds before each pass
  bool m_WaitBeforeLoop = true;         // also before the first
  bool m_OverflowOnly = true;

  float TextSize();
  void ResetPos();  // and measures again
  void Fields(host::FieldList& f) override;

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void OnEnable() override;
  void OnDisable() override;
  void Update() override;
  void OnCopied(const host::Copies& copies) override;

 private:
  void PutBack(host::TextMesh& text) const;  // as it was before it rolled
  void Measure();
  bool MeasureText();  // whether it has to roll
  void Roll(float seconds);

  Ref<host::TextMesh> textMesh_;
  host::Vec2 originPos_{0};
  host::TextAnchor originAlign_ = host::TextAnchor::UpperLeft;
  float scrollSize_ = 0, textSize_ = 0, waitTime_ = 0, movedDist_ = 0;
  bool isWaiting_ = true, initialized_ = false, settled_ = false;
};
