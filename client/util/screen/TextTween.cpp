/*
 * Shows texts letter by letter. Play adds a tween to one shared list, and Update, called by the
 * loop, works out from the time passed how many letters each text shows. A tween leaves the list
 * when it is complete, when it is killed, when its text element is gone or when somebody else has
 * changed the text. The list has no lock, so all calls belong on the loop's thread.
 */
#include "util/screen/TextTween.h"

#include <algorithm>
#include <vector>

#include "host/base/Clock.h"
#include "host/base/Text.h"
#include "host/canvas/Text.h"
#include "host/objects/Loop.h"

using namespace host;

namespace Utils {
namespace {

struct Tween {
  Ref<TextGraphic> text;
  std::string value;
  double start;
  float duration;
  std::string shown = {};  // another text is somebody else's, and stays

  bool GoesOn() const { return text && text->text() == shown; }
};
std::vector<Tween> tweens;

// A '<' that is never closed isn't a tag and counts as a letter. `at` must lie within the text.
size_t TagEnd(std::string_view value, size_t at) { return value[at] == '<' ? value.find('>', at) : value.npos; }

size_t LetterCount(std::string_view value) {
  size_t count = 0;
  for (size_t at = 0; at < value.size();) {
    if (size_t end = TagEnd(value, at); end != value.npos) {
      at = end + 1;
    } else {
      NextCharacter(value, at);
      ++count;
    }
  }
  return count;
}

// All tags, but only so many letters.
std::string FirstLetters(std::string_view value, size_t count) {
  std::string text;
  for (size_t at = 0; at < value.size();) {
    const size_t from = at, tagEnd = TagEnd(value, at);
    const bool isTag = tagEnd != value.npos;
    if (isTag) at = tagEnd + 1;
    else NextCharacter(value, at);
    // Tags are kept even when the letters are used up, so what was opened is closed again: one
    // letter of "<b>Hi</b>" is "<b>H</b>".
    if (isTag || count > 0) text += value.substr(from, at - from);
    if (!isTag && count > 0) --count;
  }
  return text;
}

void Update() {
  std::erase_if(tweens, [](Tween& tween) {
    if (!tween.GoesOn()) return true;
    float part = float(Clock::Time() - tween.start) / tween.duration;
    // Written this way round to catch NaN too: a duration of 0 gives 0 / 0 when no time has
    // passed, and the text is complete at once.
    if (!(part < 1)) {
      tween.text->text(tween.value);
      return true;
    }
    // Rounded down: of 5 letters, half the time shows 2.
    tween.shown = FirstLetters(tween.value, size_t(part * float(LetterCount(tween.value))));
    tween.text->text(tween.shown);
    return false;
  });
}

}  // namespace

void TextTween::Play(TextGraphic* text, std::string value, float duration) {
  Kill(text, false);
  // Runs on the first call only, so Update is hooked in once.
  static const bool listens = (Loop::Early() += &Update, true);
  (void)listens;
  // Must equal the empty `shown` of the new tween, or the first Update would take the old text for
  // somebody else's and drop the tween.
  text->text("");
  tweens.push_back({text, std::move(value), Clock::Time(), duration});
}

void TextTween::Kill(TextGraphic* text, bool complete) {
  auto found = std::find_if(tweens.begin(), tweens.end(), [&](const Tween& tween) { return tween.text == text; });
  if (found == tweens.end()) return;
  if (complete && found->GoesOn()) text->text(found->value);
  tweens.erase(found);
}

}  // namespace Utils
