/*
 * Walks the texts on canvases that aren't hidden, strips their formatting and finds those that
 * read wrongly. ForEachText is the common way in: TextFaults runs FaultOf on each text it visits,
 * and the tour searches the same texts for words to tap.
 */
#include "sample/tour/frame/Texts.h"

#include "host/base/Format.h"
#include "host/base/Text.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/RectTransform.h"
#include "host/canvas/Text.h"
#include "host/canvas/TextTags.h"
#include "host/draw/Camera.h"
#include "host/objects/GameObject.h"

using namespace host;

namespace sample {
namespace {

bool IsKey(const std::string& text) {
  // "btn_ok" counts as a key, "btn ok" and "ok" don't.
  return text.find('_') != text.npos && std::ranges::all_of(text, [](char c) { return std::isalnum(c) || c == '_'; });
}

const char* FaultOf(const TextGraphic& text) {
  if (IsKey(text.text())) return "its key stands for the text";
  if (text.text().find("{0}") != std::string::npos) return "nothing fills its placeholder";
  const TextGenerator& made = text.Generator();
  // One character may go unseen: 5 visible of 6 pass, 4 of 6 don't.
  if (made.VisibleCharacters() + 1 < int(made.Characters().size())) return "its end is cut off";
  if (text.HorizontalOverflow() == HorizontalWrapMode::Overflow) return nullptr;  // it may run over its place
  const Rect room = text.rectTransform()->Rect();
  // A room 40 high lets a text be 53 high, while the width has only 1 to spare.
  return made.Extents().width > room.width + 1 || made.Extents().height > room.height * 1.3f + 1 ? "its place is too small"
                                                                                                 : nullptr;
}

}  // namespace

// A canvas without a camera is never hidden.
bool IsHidden(const Canvas& canvas) { return canvas.EventCamera() && canvas.Distance() > canvas.EventCamera()->FarClip(); }

void ForEachText(const std::function<void(TextGraphic&)>& each) {
  // The order matters: the tour's ForemostText keeps the last match.
  for (Canvas* canvas : Canvas::Sorted())
    if (!IsHidden(*canvas))
      for (auto* text : canvas->gameObject()->GetComponentsInChildren<TextGraphic>(false))
        if (text->ActiveAndEnabled()) each(*text);
}

std::string WordsOf(const TextGraphic& text) {
  if (!text.RichText() || text.text().find('<') == std::string::npos) return text.text();
  std::u16string words = ToUtf16(text.text());
  std::vector<TextTag> tags;
  if (!FindTextTags(words, text.GenerationSettings(Vec2(0)).assets != nullptr, tags)) return text.text();
  // From the last tag to the first, since erasing moves whatever follows. In "<b>Go</b>" the tag
  // at 5 goes before the one at 0.
  for (auto tag = tags.rbegin(); tag != tags.rend(); ++tag) words.erase(tag->start, tag->length);
  return ToUtf8(words);
}

std::vector<std::string> TextFaults() {
  std::vector<std::string> faults;
  ForEachText([&](TextGraphic& text) {
    const char* what = FaultOf(text);
    if (!what) return;
    std::string path;
    for (Transform* at = text.transform(); at; at = at->Parent()) path = "/" + at->Name() + path;
    faults.push_back(Format("{0} reads \"{1}\": {2}", path, text.text(), what));
  });
  return faults;
}

}  // namespace sample
