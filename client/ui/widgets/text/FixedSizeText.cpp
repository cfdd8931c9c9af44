/*
 * Renders glyphs at font sizes from a stepped series and scales them to the size asked for.
 * Drawing and measuring both start from SettingsFor, which sets the scale and turns off the
 * generator's own best fit; SearchBestFit then finds a size by trial. A change of size has to go
 * through UseSize, or the scale would no longer match it.
 */
#include "ui/widgets/text/FixedSizeText.h"

#include "host/base/Numbers.h"
#include "host/canvas/Font.h"
#include "host/canvas/RectTransform.h"

using host::TextGenerator;
using host::TextSettings;

namespace VkGUI {

REGISTER(FixedSizeText);
REGISTER(FixText);

// Rounds up to the next step: fixed size 20 and step 10 turn 33 into 40, so the scale is 40 / 33.
// Sizes up to 20 use 20, and step 0 keeps 20 for all.
int FixedSizeText::FontFixedSizeForRender(float fontSize) const {
  if (float(fixedSize_) >= fontSize || step_ == 0) return fixedSize_;
  return host::Truncate(fixedSize_ + step_ * std::ceil((double(fontSize) - fixedSize_) / step_));
}

float FixedSizeText::FontScaleFactor(float fontSize) const {
  return fontSize < 1 ? 1 : float(FontFixedSizeForRender(fontSize)) / fontSize;
}

void FixedSizeText::UpdateGenerationSettings(TextSettings& settings) const {
  settings.scaleFactor = FontScaleFactor(settings.fontSize);
  settings.bestFit = false;
}

TextSettings FixedSizeText::SettingsFor(const host::Vec2& extents) const {
  TextSettings settings = GenerationSettings(extents);
  UpdateGenerationSettings(settings);
  return settings;
}

void FixedSizeText::UseSize(TextSettings& settings, float size) const {
  settings.fontSize = size;
  settings.scaleFactor = FontScaleFactor(size);
}

template <class Fits>
void FixedSizeText::SearchBestFit(TextSettings& settings, Fits fits) const {
  int best = std::max(1, host::Truncate(MinSize())), failing = std::max(best, host::Truncate(MaxSize()));
  // Halves the range between a size that fits and one that doesn't, the maximum first. From 10 to
  // 40, with 30 the largest that fits, it tries 40, 25, 32, 28, 30, 31, 30. If nothing fits, the
  // minimum stays.
  for (int size = failing, tried = 0; size != tried; size = std::midpoint(best, failing)) {
    UseSize(settings, float(tried = size));
    (fits() ? best : failing) = size;
  }
  UseSize(settings, float(best));
}

void FixedSizeText::UpdateCacheTextGenerator(TextSettings settings) const {
  TextGenerator& generator = CachedGenerator();
  if (BestFit() && settings.font) {
    SearchBestFit(settings, [&] {
      if (bestFitMode_ == FontBestFitMode::Vertical) {
        generator.Populate(text_, settings);
        // One entry may stay unseen: 10 visible of 11 still fits.
        return generator.VisibleCharacters() + 1 >= int(generator.Characters().size());
      }
      TextSettings unwrapped = settings;
      unwrapped.horizontal = host::HorizontalWrapMode::Overflow;
      return generator.PreferredWidth(text_, unwrapped) <= settings.extents.x &&
             generator.PreferredHeight(text_, unwrapped) <= settings.extents.y;
    });
  }
  // The search leaves the generator at the last size tried, or only measured with, so it is filled
  // again at the best size.
  generator.Populate(text_, settings);
}

const TextGenerator& FixedSizeText::Generator() const {
  UpdateCacheTextGenerator(SettingsFor(rectTransform() ? rectTransform()->Size() : host::Vec2(0)));
  return CachedGenerator();
}

float FixedSizeText::MeasureWidth(TextGenerator& measure) const {
  TextSettings settings = SettingsFor({0, 0});
  // No width limits the text yet, so the largest size is assumed.
  if (BestFit()) UseSize(settings, MaxSize());
  return measure.PreferredWidth(text_, settings);
}

float FixedSizeText::MeasureHeight(TextGenerator& measure, float width) const {
  TextSettings settings = SettingsFor({width, 0});
  if (BestFit() && bestFitMode_ == FontBestFitMode::Vertical) UseSize(settings, MaxSize());
  else if (BestFit()) SearchBestFit(settings, [&] { return measure.PreferredWidth(text_, settings) <= width; });
  return measure.PreferredHeight(text_, settings);
}

void FixedSizeText::Fields(host::FieldList& f) {
  Text::Fields(f);
  f("fontFixedSize", fixedSize_);
  f("fontBestFitMode", bestFitMode_);
  f("fontFixedSizeIncreaseStep", step_);
  fixedSize_ = FontFixedSizeCorrect(fixedSize_);
  step_ = FontFixedSizeIncreaseStepCorrect(step_);
}

}  // namespace VkGUI
