#pragma once
#include "host/canvas/Text.h"

namespace VkGUI {

// What a best fit goes by: the unwrapped text's extents, or that no character is cut off.
enum class FontBestFitMode { Horizontal, Vertical };

// A text whose glyphs are drawn in a few sizes only and scaled to the one that is wanted, which keeps the font texture small.
class FixedSizeText : public host::Text {
  DESCRIBE(FixedSizeText, host::Text)

 public:
  int fontFixedSize() const { return fixedSize_; }
  void fontFixedSize(int size) { Set(fixedSize_, FontFixedSizeCorrect(size)); }
  FontBestFitMode fontBestFitMode() const { return bestFitMode_; }
  void fontBestFitMode(FontBestFitMode mode) { Set(bestFitMode_, mode); }
  // For larger texts the size of the glyphs grows in such steps; with 0 it stays.
  int fontFixedSizeIncreaseStep() const { return step_; }
  void fontFixedSizeIncreaseStep(int step) { Set(step_, FontFixedSizeIncreaseStepCorrect(step)); }
  static int FontFixedSizeCorrect(int size) { return std::max(size, 1); }
  static int FontFixedSizeIncreaseStepCorrect(int step) { return std::max(step, 0); }

  virtual int FontFixedSizeForRender(float fontSize) const;
  virtual float FontScaleFactor(float fontSize) const;
  virtual void UpdateGenerationSettings(host::TextSettings& settings) const;
  virtual void UpdateCacheTextGenerator(host::TextSettings settings) const;

  const host::TextGenerator& Generator() const override;
  void Fields(host::FieldList& f) override;

 protected:
  float MeasureWidth(host::TextGenerator& measure) const override;
  float MeasureHeight(host::TextGenerator& measure, float width) const override;

 private:
  host::TextSettings SettingsFor(const host::Vec2& extents) const;
  void UseSize(host::TextSettings& settings, float size) const;
  // Gives the settings the largest size at which `fits` holds for them.
  template <class Fits>
  void SearchBestFit(host::TextSettings& settings, Fits fits) const;

  int fixedSize_ = 40, step_ = 10;
  FontBestFitMode bestFitMode_ = FontBestFitMode::Horizontal;
};

// Marks a text for the hot-update half.
class FixText : public host::Component {
  DESCRIBE(FixText, host::Component)

 public:
  std::string Key;
  void Fields(host::FieldList& f) override { f("Key", Key); }
};

}  // namespace VkGUI
