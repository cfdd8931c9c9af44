/*
 * Shows rich text in three languages and a fourth that the player writes, with listed words
 * replaced in all of them. The word list is loaded first, because Words passes its text through
 * DirtWordService at once. What the player types takes the same way at each change, and then goes
 * through WithEnds, so that his tags work before he has closed them.
 */
#include "host/assets/TextAsset.h"
#include "host/base/Text.h"
#include "host/canvas/TextTags.h"
#include "sample/hotfix/widgets/Gallery.h"
#include "ui/framework/controls/GameInputField.h"
#include "ui/framework/controls/GameLabel.h"
#include "ui/framework/facade/UI.h"
#include "ui/widgets/text/DirtWordService.h"

using namespace VlkGame;
using Externals = VlkGame::Facade::UI::Externals;
using UIUtil::DirtWordService;

namespace SlgGame::Hotfix {
namespace {

// Tags count once they end: those that the player still writes in end here.
std::string WithEnds(const std::string& text) {
  // The open tags form a stack, with the innermost at its back.
  std::vector<host::TextTag> tags, open;
  std::string whole = text;
  host::FindTextTags(host::ToUtf16(text), false, tags);
  for (const host::TextTag& tag : tags) {
    // A closing tag ends the innermost open one, which relies on FindTextTags to report it only
    // after its opening. Quads have no end, so they aren't put on the stack.
    if (tag.closing) open.pop_back();
    else if (tag.kind != host::TextTag::Quad) open.push_back(tag);
  }
  // From the inside out, as tags must nest: "<color=red><b>x" gets "</b></color>".
  for (; !open.empty(); open.pop_back()) whole += Format("</{0}>", host::TextTag::Names[open.back().kind]);
  // The completed text is tested once more. If it still isn't sound, the player sees just what he
  // wrote, without the added ends.
  return host::FindTextTags(host::ToUtf16(whole), false, tags) ? whole : text;
}

class TextPage : public GalleryPage {
 public:
  void OnInit() override {
    GalleryPage::OnInit();
    LoadWordList();
    Words(
        "English",
        "The smith asks 250 [coin] for a [sword]. Come and <a href=market><color=#7fc4ff>see what else the market has today</color></a>, "
        "but mind the scoundrel at the gate: he wants your <b>last</b> [gem].");
    Words("Chinese",
          "铁匠的[sword]要价250[coin]。快来<a href=集市><color=#7fc4ff>看看今天的集市上还有哪些好东西</color></a>，"
          "当心城门口那个笨蛋，他想要你<b>最后</b>的[gem]。");
    Words(
        "Arabic",
        "يطلب الحداد 250 [coin] ثمنا للسيف [sword]. تعال <a href=سوق><color=#7fc4ff>وانظر ماذا يعرض السوق اليوم أيضا</color></a>، "
        "واحذر ذلك الرجل فهو أحمق يريد [gem].");
    // The card must exist before the handler below, which writes into it.
    own_ = Words("Own", "");
    input_->PlainInputField()->OnValueChanged +=
        {this, [this](const std::string& text) { own_->Text(WithEnds(DirtWordService::ReplaceDirtWord(text))); }};
  }

 protected:
  void Controllers(UIControllerList& ui) override { ui("Page:Own:Input", input_); }

 private:
  static void LoadWordList() {
    const std::string name = "DirtWords.txt";
    auto* list = dynamic_cast<host::TextAsset*>(Externals::GetAssetSyncAction(name));
    // Without the file the service gets no list, and the page opens all the same.
    if (!list) return;
    auto lines = host::Split(list->Bytes(), "\n");
    DirtWordService::Initialize({lines.begin(), lines.end()});
    // Last, since the lines are read from the asset until Initialize is through.
    Externals::ReleaseAssetAction(name);
  }

  Ptr<GameRichText> Words(const std::string& card, std::string_view text) {
    auto words = Make<GameRichText>("Page:" + card + ":Words");
    words->Text(DirtWordService::ReplaceDirtWord(text));
    words->OnClickAction([](const std::string& link) { Say("The link leads to: " + link); });
    return words;
  }

  Ptr<GameInputField> input_;
  Ptr<GameRichText> own_;
};
GALLERY_PAGE(3, "Text", TextPage);

}  // namespace
}  // namespace SlgGame::Hotfix
