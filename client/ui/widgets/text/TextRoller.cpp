/*
 * Drives the rolling as a small state machine that Update steps once a frame. After enabling, one
 * frame passes idle, the next records position and alignment and measures, and later ones watch
 * for a changed width and move the text. ResetPos puts the recorded state back and starts that
 * sequence again; disabling goes through it too.
 */
#include "ui/widgets/text/TextRoller.h"

#include "engine/core/D.h"
#include "host/base/Clock.h"
#include "host/objects/Copies.h"
#include "host/objects/GameObject.h"

using VlkGame::D;

REGISTER(TextRoller);

void TextRoller::OnEnable() {
  UIBehaviour::OnEnable();
  // Without a rect transform the mesh counts as missing, since rolling moves that transform.
  // Update then does nothing.
  textMesh_ = rectTransform() ? GetComponent<host::TextMesh>() : nullptr;
  if (textMesh_ && m_MaskComponent) textSize_ = textMesh_->PreferredWidth();
  else D::Error("[TextRoller] {0}: check its text mesh and its mask in the object's settings", Name());
}

void TextRoller::OnDisable() {
  ResetPos();
  UIBehaviour::OnDisable();
}

float TextRoller::TextSize() {
  // A width of 0 counts as not yet measured.
  if (textSize_ == 0 && textMesh_) {
    textSize_ = textMesh_->PreferredWidth();
    D::Log("[TextRoller] {0}: measured again, {1} wide", Name(), textSize_);
  }
  return textSize_;
}

void TextRoller::PutBack(host::TextMesh& text) const {
  text.rectTransform()->AnchoredPosition(originPos_);
  text.Alignment(originAlign_);
}
// A copy made in mid-roll would start from a shifted place and a changed alignment, and take both
// for its origin.
void TextRoller::OnCopied(const host::Copies& copies) {
  if (initialized_ && textMesh_) PutBack(*copies.Of(textMesh_.get()));
}

void TextRoller::ResetPos() {
  // Has to come before initialized_ is cleared, because the origin is valid only while it is set.
  if (initialized_ && textMesh_ && m_MaskComponent) PutBack(*textMesh_);
  waitTime_ = movedDist_ = 0;
  initialized_ = settled_ = false;
  isWaiting_ = m_WaitBeforeLoop;
}

void TextRoller::Update() {
  if (!textMesh_ || !m_MaskComponent) return;
  if (!settled_) {  // the layout gets one frame
    settled_ = true;
    return;
  }
  if (!initialized_) {
    initialized_ = true;
    Measure();
  } else if (textMesh_->PreferredWidth() != textSize_) {  // another text, or its font has come
    const bool hasToRoll = MeasureText();
    // A new text that still has to roll goes on from where it is. If the answer changes,
    // everything is put back and measured anew.
    if (hasToRoll != m_EnableRolling) return ResetPos();
  }
  if (m_EnableRolling) Roll(host::Clock::DeltaTime());
}

void TextRoller::Measure() {
  originPos_ = rectTransform()->AnchoredPosition();
  originAlign_ = textMesh_->Alignment();
  // The mask's width is read here alone, so a mask resized later needs ResetPos.
  scrollSize_ = m_MaskComponent->Size().x;
  isWaiting_ = m_WaitBeforeLoop;
  m_EnableRolling = MeasureText();
  if (!m_EnableRolling) return;
  // Keeps the row and takes its left column: MiddleCenter, 4, becomes 4 / 3 * 3 = 3, MiddleLeft.
  textMesh_->Alignment(host::TextAnchor(int(originAlign_) / 3 * 3));
  D::Log("[TextRoller] {0}: alignment {1} becomes {2}", Name(), originAlign_, textMesh_->Alignment());
}

bool TextRoller::MeasureText() {
  textSize_ = textMesh_->PreferredWidth();
  return !m_OverflowOnly || textSize_ > scrollSize_;
}

// With a mask of 50 and a text of 200, it leaves to the left for 200 units, jumps to 50 right of
// the origin and comes back over the last 50. At 250 it snaps to the origin, which removes the
// overshoot of the frames. The jump itself is not counted in movedDist_.
void TextRoller::Roll(float seconds) {
  host::Vec2 at = rectTransform()->AnchoredPosition();
  if (at.x < originPos_.x - textSize_) {
    at = {originPos_.x + scrollSize_, originPos_.y};
  } else if (movedDist_ >= scrollSize_ + textSize_) {
    at = originPos_;
    movedDist_ = 0;
    isWaiting_ = true;
  } else if (isWaiting_) {
    waitTime_ += seconds;
    if (waitTime_ >= m_Interval) {
      waitTime_ = 0;
      isWaiting_ = false;
    }
    return;
  } else {
    at.x -= m_Speed * seconds;
    movedDist_ += m_Speed * seconds;
  }
  rectTransform()->AnchoredPosition(at);
}

void TextRoller::Fields(host::FieldList& f) {
  f("m_EnableRolling", m_EnableRolling);
  f("m_MaskComponent", m_MaskComponent);
  f("m_Speed", m_Speed);
  f("m_Interval", m_Interval);
  f("m_WaitBeforeLoop", m_WaitBeforeLoop);
  f("m_OverflowOnly", m_OverflowOnly);
}
