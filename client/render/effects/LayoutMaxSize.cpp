/*
 * Shortens a text that wraps into more than maxLine lines to its longest fitting beginning plus
 * "...", which later updates find short enough and leave alone.
 */
#include "render/effects/LayoutMaxSize.h"

#include "engine/core/D.h"
#include "host/base/Text.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/RectTransform.h"
#include "host/objects/GameObject.h"

REGISTER(LayoutMaxSize);

int LayoutMaxSize::LinesOf(std::string_view words) {
  host::Rect rect = _cacheText->rectTransform()->Rect();
  host::TextSettings settings = _cacheText->GenerationSettings({rect.width, rect.height});
  // Lines below the rectangle's bottom must be counted too.
  settings.vertical = host::VerticalWrapMode::Overflow;
  layout_.Populate(words, settings);
  return int(layout_.Lines().size());
}

void LayoutMaxSize::Update() {
  if (!_cacheText) _cacheText = GetComponent<host::Text>();
  if (maxLine <= 0 || !_cacheText || !_cacheText->rectTransform()) return;
  if (_cacheText->text() == "..." || LinesOf(_cacheText->text()) <= maxLine) return;
  if (_cacheText->RichText()) VlkGame::D::Warn("determine rich text support, may mess up xml tag after truncate");

  const std::string whole = _cacheText->text();
  auto cut = [&](size_t length) { return std::string(host::Utf16Left(whole, length)) + "..."; };
  // The start of the first line too many, in UTF-16 units. It is read before the trials below,
  // which fill layout_ anew.
  const auto tooMuch = size_t(layout_.Lines()[size_t(maxLine)].start);
  size_t best = tooMuch;
  while (best > 0 && LinesOf(cut(--best)) > maxLine) continue;
  // The beginning of a word may fit where all of it didn't.
  for (size_t length = tooMuch + 1, all = host::Utf16Length(whole); length <= all; ++length) {
    int lines = LinesOf(cut(length));
    // One line too many may still turn into a fit with more letters, so the search ends only at
    // two.
    if (lines == maxLine) best = length;
    if (lines > maxLine + 1) break;
  }
  _cacheText->text(cut(best));
}

// Climbs only through rect transforms: a plain transform in between ends the search with null.
host::Canvas* UIRectTransformEx::GetCanvas(host::RectTransform* rect) {
  for (host::Transform* at = rect; at && at->rectTransform(); at = at->Parent())
    if (auto* canvas = at->GetComponent<host::Canvas>()) return canvas;
  return nullptr;
}
