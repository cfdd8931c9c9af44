// Does a control with many rows show the right ones at every moment, whatever is done to it? One goes through a random history;
// at its end it must look as if freshly opened and scrolled to the same place. fuzz/play starts it.
#include "fuzz/lists/ListWatch.h"
#include "ui/framework/lists/GameScrollPage.h"
#include "ui/widgets/text/TextLocalize.h"

namespace {

using namespace Lists;
using Externals = Facade::UI::Externals;

enum class Step {
  Fill,
  Add,
  Remove,
  Change,
  Fold,
  More,
  Scroll,
  Within,
  Tap,
  Press,
  Move,
  Release,
  Wheel,
  Wait,
  Load,
  Hide,
  Sleep,
  Open,
  Close,
  Other,
  Clean,
  Window,
  Language,
  Unfold,
  Pane,
  Write,
  Refresh,
  Restart,
  Hitch
};
// Steps that may also be taken from inside a callback, when a row is tapped or shows. In Take none
// of them runs frames or sends touches, so the frame under way is not entered a second time.
constexpr Step kData[] = {Step::Fill, Step::Add, Step::Remove, Step::Change, Step::Fold, Step::Scroll, Step::Close, Step::Hide};
// A step that stands here several times is drawn more often: Move has six of the 47 places, so
// that a pressed finger usually travels before it is released.
constexpr Step kSteps[] = {Step::Fill,     Step::More,   Step::Add,     Step::Add,     Step::Add,    Step::Remove, Step::Remove,
                           Step::Change,   Step::Fold,   Step::Scroll,  Step::Within,  Step::Tap,    Step::Press,  Step::Press,
                           Step::Move,     Step::Move,   Step::Move,    Step::Move,    Step::Move,   Step::Move,   Step::Release,
                           Step::Wheel,    Step::Wait,   Step::Wait,    Step::Wait,    Step::Load,   Step::Hide,   Step::Sleep,
                           Step::Open,     Step::Open,   Step::Open,    Step::Close,   Step::Other,  Step::Clean,  Step::Window,
                           Step::Language, Step::Unfold, Step::Hitch,   Step::Hitch,   Step::Pane,   Step::Pane,   Step::Write,
                           Step::Write,    Step::Write,  Step::Restart, Step::Refresh, Step::Refresh};
// The steps of one history, and also the distance between the random seeds of neighbouring ones:
// history 2 draws from 120 to 179, history 3 from 180 on.
constexpr int kLength = 60;
constexpr const char* kOther = "Other.prefab";

// Keeps its own rows as the truth and drives the real screen beside them. Take changes the rows
// first, then tells the list through Command, while the frames in between are checked by Watch.
// Faults gather in wrong_, and the first one ends the course. What a step draws depends on the
// seed and the step's number, so a history can be repeated with some of its steps left out.
class History : public ListWatch {
 public:
  // The seed goes through all screens before it changes the way they open. With ten screens, seed
  // 23 would take screen 3 and opening 2, the one made by Turning.
  explicit History(int seed) : ListWatch(With(kScreens, seed / int(kScreens.size()) % 4)), seed_(seed) {
    // Drops the leading "ui/", as frames are shown by their name without the folder.
    name_ = kScreens[size_t(seed) % kScreens.size()].first.substr(3);
    Tell("{0}", name_);
    tapped = [this](int name) { Tapped(name); };
    linked = [this](int name) { Linked(name); };
    reached = [this](bool atEnd) { Reached(atEnd); };
    pulled = [this](bool atEnd) { Pulled(atEnd); };
    language = "Main";
    // Neither this function nor the next captures the history, so both may stay set when it is
    // gone.
    Externals::GetFontByUsage = [](VkGUI::FontUsage) { return language + ".ttf"; };
    VkGUI::TextLocalize::GetLang = [](std::string_view key) { return Translated(string(key)); };
  }
  ~History() override {
    // These hold a pointer to this history and must not be called after it.
    tapped = linked = nullptr;
    reached = pulled = nullptr;
    whenOneShows = nullptr;
  }

  // What is wrong in its course, or at its end.
  string Play(const std::vector<bool>& steps) {
    // A first opening with many rows, before anything is counted. What it creates once and keeps
    // is then part of the count and does not look like something left behind.
    rows.clear();
    for (int i = 0; i < 60; ++i) rows.push_back(New());
    UI::ShowUI(name_);
    Settle();
    Close();
    rows.clear();

    const auto before = Count();
    UI::ShowUI(name_);
    Settle();
    // The generator is seeded anew for each step, even for one that is left out. Leaving out step
    // 5 therefore does not change the numbers that step 6 draws.
    for (size_t step = 0; step < steps.size() && wrong_.empty(); ++step)
      if (random_.seed(unsigned(seed_ * kLength + int(step))); steps[step]) Take(Any(kSteps));
    // From here on all that could still disturb the picture is taken away: callbacks that change
    // rows, a finger still down, the mouse over a row, and the other screen. Rows must not change
    // any more, or the two pictures would show different data.
    whenOneShows = nullptr;
    more_ = 0;
    if (std::exchange(finger_, false)) Touch(host::TouchPhase::Ended, at_);
    host::Input::SendMouseMove({-1, -1});
    UI::HideUI(kOther);
    Settle();
    if (!UI::IsVisible(name_)) {
      UI::ShowUI(name_);
      Settle();
    }
    // Commands given while the list was hidden may not have reached its view, so it is filled
    // again, as Step::Hide does.
    if (!List()->List().Visible()) {
      List()->List().Visible(true);
      List()->Fill();
    }
    // With both values equal, FoldPane lays the pane out at full size at once instead of over
    // several frames.
    fold_ = folded_ = 0;
    FoldPane();
    unfolds_ = -1;
    unfolded_ = 0;
    EachLetter([](Item& letter) { letter.Unfold(0); });
    unsettled_ = 0;
    Settle();
    Watch(true);
    // Seed 130 with 60 rows goes to row 10. The check for empty rows also guards the division.
    if (List()->Runs() && wrong_.empty() && !rows.empty()) GoBack(seed_ % int(rows.size()));
    const auto seen = Rows();
    // The first row whose end lies beyond the view's start, which may be only partly in view.
    const auto first = std::ranges::find_if(seen, [](const Seen& row) { return row.to > 0; });
    const int place = !List()->Runs() ? List()->Middle() : first == seen.end() ? 0 : IndexOf(*first);
    // The order counts: the used screen is pictured first, then closed, and only then is a fresh
    // one opened and pictured at the same place.
    const Lines shown = Look(place), fresh = (Close(), UI::ShowUI(name_), Settle(), Look(place));
    Close();
    // The count is compared after the last Close, so that the screen's own objects are not taken
    // for leftovers.
    return wrong_ + Left(before, Count()) + Compared(shown, fresh) + log.Take();
  }

 private:
  // The view gets its size from a layout, once the list has been filled.
  static string Late(string text) {
    // These anchors give 0.4 by 0.45 of the parent. On a canvas of 800 by 600 that is 320 by 270,
    // the size which the layout element then asks for instead. A screen without this text stays as
    // it is.
    constexpr std::string_view size = R"("anchorMax": [0.4, 0.45], "size": [0, 0]})";
    const size_t at = text.find(size);
    if (at == text.npos) return text;
    text.replace(at, size.size(),
                 R"("anchorMax": [0, 0], "size": [0, 0]}, "LayoutElement": {"preferredWidth": 320, "preferredHeight": 270})");
    return Opening(
        text,
        R"(, "VerticalLayoutGroup": {"childAlignment": "LowerLeft", "childControlWidth": true, "childControlHeight": true, "childForceExpandWidth": false, "childForceExpandHeight": false})");
  }
  // Opening 0 leaves the screens as they are. The two screens added at the end are needed by each
  // history: one has the picture for the coin in Translated, the other is what Step::Other opens.
  static Files With(Files screens, int opening) {
    for (auto& [name, text] : screens)
      if (opening) text = opening == 1 ? Growing(text) : opening == 2 ? Turning(text) : Late(text);
    screens.emplace_back("ui/Symbols.prefab",
                         R"({"components": {"ImageFont": {"data": [{"sprite": "icon1.png", "value": "[coin]"}]}}})");
    screens.emplace_back("ui/Other.prefab",
                         R"({"components": {"RectTransform": {}, "Canvas": {"renderMode": 1, "sortingOrder": 50}}})");
    return screens;
  }
  std::shared_ptr<Row> New() {
    // Names are never used twice in a history, so a name tells a row apart even after others have
    // left. Lengths go from 20 to 70 in tens. A length of -1 stands for rows that are not given
    // one here, and 0 is drawn only where there is no gap between rows.
    const int kind = Below(2), length = 20 + Below(6) * 10;
    static constexpr const char* kSized[] = {"Few", "Steps", "Mails", "Chat", "Rows", "Fits"};
    const bool nothing =
        !Below(5) && Gap() == 0 && std::ranges::any_of(kSized, [this](const char* list) { return name_.starts_with(list); });
    return std::make_shared<Row>(Row{names_++, kind, Letters() || Shelves() ? -1 : nothing ? 0 : length});
  }
  static string Translated(const string& key) {
    const int name = std::atoi(key.c_str() + key.find_first_of("0123456789"));
    string text = Format("{0} {1}", language, name);
    // The length of a text depends on the language, so a change of language also changes how much
    // room a row needs. Name 12 gets 84 % 13 = 6 repeats in "Main" and 132 % 13 = 2 in the other.
    for (int i = name * (language == "Main" ? 7 : 11) % 13; i > 0; --i) text += " and so on";
    return key[0] == 'n' ? text + Format(" [coin] <a href={0}>{0}</a>", name) : text;
  }
  void Close() {
    frames.RemoveModalNoDestroy(name_);  // it may have opened the other
    UI::HideAllFrames(true);
    Settle();
  }
  Lines Look(int place) {
    // A single jump may land wrong while lengths are still guessed. Each further one starts from
    // the lengths learned before.
    for (int i = 0; i < 5; ++i) {
      List()->Place(place);
      Run(0.2f);  // rows may tell their lengths only in view
    }
    // Selection, page and unfolded letters belong to the history and not to the rows. They are
    // reset so that they cannot make the pictures differ.
    host::EventSystem::Current()->SetSelected(nullptr);
    ToFirstPage();
    EachLetter([](Item& letter) { letter.Rest(); });
    if (Letters()) List()->Scroll().Content()->AnchoredPosition(List()->Scroll().Content()->AnchoredPosition() + Vec2(0, 3));
    Run(0.5f);
    Tell("rows{0}", Listed());
    return Picture(*List()->Canvas());
  }

  template <auto What, class... Args>
  void Command(Args... args) {
    // While the screen is closed there is no list to tell, and only the rows change.
    if (ListUI* list = List()) (list->*What)(args...);
    unsettled_ = std::max(unsettled_, 1);
  }
  // A chat stays where it is while rows come and go above it.
  template <auto What>
  void CommandOf(int place, const Row* next) {
    // This holds when the row at the start is out of view. The old value of unsettled_ is then put
    // back, so the command earns no extra time and the rows in view are expected to keep their
    // places.
    const bool above = place == 0 && List() && !List()->Whole() && !places_.empty() && next && !places_.contains(next->name);
    const int before = unsettled_;
    Command<What>(place);
    if (above) unsettled_ = before;
  }
  void Take(Step step) {
    // May equal count, which is a valid place to insert. Steps that need an existing row use at %
    // count, so with five rows a 5 means row 0; they return first when there are no rows.
    const int count = int(rows.size()), at = Below(count + 1);
    switch (step) {
      case Step::Fill:
        rows.clear();
        for (int i = Below(2) ? Below(60) : Below(5); i > 0; --i) rows.push_back(New());
        Tell("{0} new rows", rows.size());
        return Command<&ListUI::Fill>();
      case Step::Add: {
        const int place = Any({0, at, count});
        rows.insert(rows.begin() + place, New());
        Tell("row {0}, {1} long, at {2}", rows[size_t(place)]->name, rows[size_t(place)]->length, place);
        return CommandOf<&ListUI::Added>(place, count > 0 && place == 0 ? rows[1].get() : nullptr);
      }
      case Step::Remove: {
        if (rows.empty()) return;
        const int place = Any({0, at % count, count - 1});
        const bool slowly = Below(2);
        Tell("without row {0} at {1}{2}", rows[size_t(place)]->name, place, slowly ? ", slowly" : "");
        auto gone = [this, row = rows[size_t(place)]] {
          Tell("- row {0} has left", row->name);
          // Found by the row itself and not by its place, as rows may have come or gone while it
          // was leaving.
          std::erase(rows, row);
          if (!List()->Recycles()) Command<&ListUI::Fill>();
        };
        // If the list declines, or there is none, the row is removed at once below.
        if (slowly && List() && List()->RemoveSlowly(place, gone)) return void(unsettled_ = 25);
        // Keeps the row alive past its removal, since CommandOf still asks for its name.
        const auto row = rows[size_t(place)];
        void(rows.erase(rows.begin() + place));
        return CommandOf<&ListUI::Removed>(place, row.get());
      }
      case Step::Change: {
        if (rows.empty()) return;
        const int before = rows[size_t(at % count)]->name;
        rows[size_t(at % count)] = New();
        if (written_.contains(before)) written_.insert(rows[size_t(at % count)]->name);  // the same row, told anew
        Tell("row {0}, {1} long, instead at {2}", rows[size_t(at % count)]->name, rows[size_t(at % count)]->length, at % count);
        return Command<&ListUI::Changed>(at % count);
      }
      case Step::Fold: {
        if (rows.empty()) return;
        Row& row = *rows[size_t(at % count)];
        row.open = !row.open;
        // Folding twice brings the old length back: 20 becomes 70 and then 20 again. Rows without
        // a length keep -1.
        row.length = row.length < 0 ? -1 : 90 - row.length;
        Tell("row {0} folds or unfolds, {1} long", row.name, row.length);
        return Command<&ListUI::Folded>(at % count);
      }
      case Step::More:
        Tell("more at the ends");
        // Reached takes one from this for each row it adds, so the list cannot grow without end.
        more_ = 10;
        return;
      case Step::Scroll:
        Tell("scroll to {0}", at);
        glides_ = int(kGlide * 32) + 2;
        return Command<&ListUI::ScrollTo>(at);
      case Step::Within: {
        const Step then = Any(kData);
        Tell("when a row shows next, step {0}", int(then));
        // The step is chosen now but taken later, from within the list's own work of showing a
        // row. The list must bear its data changing at that moment.
        return void(whenOneShows = [this, then] {
          Tell("- it shows:");
          Take(then);
          ++unsettled_;
        });
      }
      case Step::Tap: {
        if (finger_ || !Showing()) return;
        const auto seen = Rows();
        if (seen.empty()) return;
        at_ = seen[size_t(Below(int(seen.size())))].middle;
        Tell("tap {0}, {1}", at_.x, at_.y);
        // Set before the tap, because Tapped is called while the tap is under way and reads it.
        then_ = Any(kData);
        Tap(at_);
        return;
      }
      case Step::Press:
        // There is one finger at most; a second press is ignored until the first has been
        // released.
        if (std::exchange(finger_, true)) return;
        strayed_ = false;
        lead_ = nullptr;
        ++press_;
        at_ = Vec2(Below(300), Below(260));
        // One press in four takes the scrollbar, where there is one, up to 80 from its middle.
        if (auto* bar = Showing() && List()->Runs() ? List()->Scroll().VerticalScrollbar() : nullptr; bar && !Below(4)) {
          onBar_ = true;
          at_ = Middle(bar->gameObject()) + Vec2(0, Below(160) - 80);
        }
        Tell("press {0}, {1}", at_.x, at_.y);
        return Move(host::TouchPhase::Began);
      case Step::Move: {
        if (!finger_) return;
        const Vec2 by(Below(200) - 100, Below(200) - 100);
        Tell("move to {0}, {1}", at_.x + by.x, at_.y + by.y);
        return Drag(by);
      }
      case Step::Release:
        if (!std::exchange(finger_, false)) return;
        strayed_ = onBar_ = false;
        Tell("let go");
        return Move(host::TouchPhase::Ended);
      case Step::Wheel: {
        const float notches = Any({-3.0f, -1.0f, 1.0f, 3.0f});
        // The wheel acts on what the mouse is over, so the mouse is first put on the list.
        host::Input::SendMouseMove({100, 100});
        host::Input::SendScroll({0, notches});
        Tell("wheel {0}", notches);
        wheeled_ = true;
        return Frames(1);
      }
      case Step::Wait: {
        const int frames = Below(20);
        Tell("wait {0} frames", frames);
        return Frames(frames);
      }
      case Step::Load: Tell("load"); return Load();
      case Step::Hide: {
        if (!List()) return;
        const bool show = !List()->List().Visible();
        Tell(show ? "show the list" : "hide the list");
        List()->List().Visible(show);
        return show ? Command<&ListUI::Fill>() : void();
      }
      case Step::Sleep: {
        const float seconds = Below(2) ? 17 : 33;  // a closed screen goes to sleep, or for good
        Tell("wait {0} s", seconds);
        return Run(seconds, 0.5f);
      }
      case Step::Open:
        if (UI::IsVisible(name_)) return;
        Tell("open");
        UI::ShowUI(name_);
        unsettled_ = std::max(unsettled_, 1);
        return;
      case Step::Close:
        Tell("close");
        // A finger still down has lost the list it pressed, so its further way says nothing about
        // where rows should be. The places seen before are dropped for the same reason: a reopened
        // list need not return to them.
        strayed_ |= finger_;
        places_.clear();
        return UI::HideUI(name_);
      case Step::Other:
        strayed_ |= finger_;
        places_.clear();
        if (UI::IsVisible(kOther)) {
          Tell("close the other");
          return UI::HideUI(kOther);
        }
        if (List() && Below(2)) {
          Tell("open another in its place");
          return List()->ShowFrameByPanel(kOther);
        }
        Tell("open another");
        UI::ShowUI(kOther);
        return;
      case Step::Clean: Tell("destroy what is closed"); return UI::DestroyAllHiddenFrames();
      case Step::Hitch:
        Tell("a slow frame");
        glides_ += 2;
        Run(0, 0.3f);
        return Watch();
      case Step::Unfold:
        if (!Showing() || !Letters()) return;
        // Later rows overwrite earlier ones, so the last row that starts within the first 200 is
        // chosen.
        for (const Seen& row : Rows())
          if (row.from >= 0 && row.from < 200) {
            unfolds_ = row.name;
            unfolded_ = 20;
          }
        return Tell("row {0} unfolds slowly", unfolds_);
      case Step::Pane:
        // Zero stands twice, which leaves the pane fully open more often.
        fold_ = Any({0.0f, 0.0f, 0.5f, 0.9f, 1.0f});
        Tell("the pane around it folds to {0}", 1 - fold_);
        return Frames(Below(12));
      // Skipped while a finger is down or rows are waiting to be added, since either would spoil
      // the comparison of places before and after.
      case Step::Refresh: return finger_ || !Showing() || whenOneShows || more_ > 0 ? void() : TapRefreshed();
      case Step::Write: return finger_ || !Showing() ? void() : Write();
      case Step::Restart:
        strayed_ |= finger_;
        // The fields go with the frames, and what was typed goes with them.
        written_.clear();
        Tell("restart the game");
        return frames.Dispose();
      case Step::Language:
        language = Below(2) ? "Main" : "Other";
        Tell("language {0}", language);
        unsettled_ = std::max(unsettled_, 1);
        Externals::OnLanguageChanged();
        return frames.OnLanguageChanged();
      case Step::Window:
        TurnWindow();
        strayed_ |= finger_;
        unsettled_ = std::max(unsettled_, 1);
        return;
    }
  }
  void Tapped(int name) {
    tapped_ = name;
    Tell("- row {0} is tapped:", name);
    Take(then_);
  }
  void Linked(int name) {
    if (name < 0) wrong_ += "  another row's link\n";
    Tell("- a link in row {0} is tapped", name);
  }
  // Once for each finger.
  void Pulled(bool atEnd) {
    Tell("- pulled at the {0}", atEnd ? "end" : "start");
    // Remembers for each end which press pulled there last. Presses count from 1, so the initial 0
    // matches none of them.
    if (std::exchange(pulledBy_[atEnd], press_) == press_) wrong_ += "  pulled twice\n";
    ++told_;
    Reached(atEnd);
  }
  void Reached(bool atEnd) {
    if (more_ == 0) return;
    const int place = atEnd ? int(rows.size()) : 0;
    --more_;
    // Added at the end, the row gets the old size as its index, so place is right for both ends
    // after the insertion.
    rows.insert(rows.begin() + place, New());
    Tell("- an end is reached: row {0} at {1}", rows[size_t(place)]->name, place);
    Command<&ListUI::Added>(place);
    ++unsettled_;
  }
  // The list is shown anew under the finger: where the row stays, it is tapped all the same.
  void TapRefreshed() {
    auto row = [this](int name) {
      const auto seen = Rows();
      const auto found = std::ranges::find(seen, name, &Seen::name);
      return found == seen.end() ? Seen{-1, 0, 0, 0, {0, 0}} : *found;
    };
    Settle();
    if (!Showing()) return;
    const auto seen = Rows();
    if (name_ == "Tree.prefab" || !List()->Runs() || seen.empty() || !wrong_.empty()) return;
    if (std::ranges::count(rows, 0, &Row::length)) return;  // until it is shown, it may take another one's node
    const Seen one = seen[size_t(Below(int(seen.size())))];
    std::vector<host::RaycastResult> hits;
    host::EventSystem::RaycastAll(one.middle, hits);
    auto* item = hits.empty() ? nullptr : host::EventSystem::HandlerOf<host::IPointerClickHandler>(hits[0].gameObject.get());
    // Another thing may lie over the row's middle. Only if the text of what would be clicked
    // begins with the row's own name does the tap have a known target.
    if (!item || !item->transform()->Find("Text") ||
        std::atoi(item->transform()->Find("Text")->GetComponent<host::Text>()->text().c_str()) != one.name)
      return;
    Tell("tap row {0} as the list is shown anew", one.name);
    // Load leaves the rows alone, so the tap itself does not change what is being compared.
    then_ = Step::Load;
    tapped_ = -1;
    Touch(host::TouchPhase::Began, one.middle);
    // Filled between press and release: the node that was pressed may now show another row, or the
    // row may have another node.
    List()->Fill();
    Run(0);
    // Within 5 of its old middle the row counts as staying and must get the tap. If it moved
    // further, nothing is demanded.
    const bool stays = glm::distance(row(one.name).middle, one.middle) < 5;
    Touch(host::TouchPhase::Ended, one.middle);
    if (!Showing() || UI::IsVisible(kOther)) return;
    if (stays && tapped_ != one.name) wrong_ += Format("  row {0} was tapped, not {1}\n", tapped_, one.name);
    unsettled_ = std::max(unsettled_, 1);
  }
  // Into a row's field. What is written may never get into another one's.
  void Write() {
    Frames(1);
    std::vector<Item*> letters;  // whose fields can be touched
    EachLetter([&](Item& letter) {
      std::vector<host::RaycastResult> hits;
      host::EventSystem::RaycastAll(Middle(letter.field->gameObject), hits);
      // A field that is covered or out of view does not come first here and is left out.
      if (!hits.empty() && hits[0].gameObject == letter.field->gameObject) letters.push_back(&letter);
    });
    if (letters.empty()) return;
    Item& letter = *letters[size_t(Below(int(letters.size())))];
    Tell("write into row {0}", letter.name);
    written_.insert(letter.name);
    Tap(at_ = Middle(letter.field->gameObject));
    host::Input::SendText("7");
    Frames(1);
    // Sometimes the list is scrolled at once, which can take the row away while its field is still
    // being written into.
    if (Maybe()) Take(Step::Wheel);
  }
  void FoldPane() {
    host::Transform* root = List() ? List()->Root()->transform() : nullptr;
    host::Transform* pane = root ? root->Find("Safe/Book") ? root->Find("Safe/Book") : root->Find("Safe/View") : nullptr;
    if (!pane) return;
    strayed_ |= finger_ && folded_ != fold_;  // it may have pulled further than there is room then
    unsettled_ = std::max(unsettled_, int(folded_ != fold_ && name_ == "Twins.prefab"));  // they keep to their ends
    // At most an eighth for each call, so folding fully takes eight. To 0.9 it goes seven times by
    // 0.125 and once by 0.025.
    folded_ += std::clamp(fold_ - folded_, -0.125f, 0.125f);
    RectTransform* rect = pane->rectTransform();
    // A pane sized by a layout has to ask for its height; half folded it asks for 135.
    if (auto* wish = pane->GetComponent<host::LayoutElement>()) return wish->PreferredHeight(270 * (1 - folded_));
    // Otherwise its lower edge is raised. With a parent 600 high and anchors 0.45 apart, half
    // folded gives 0.5 * 600 * 0.45 = 135, the same as above.
    rect->OffsetMin({0, folded_ * pane->Parent()->rectTransform()->Size().y * (rect->AnchorMax() - rect->AnchorMin()).y});
  }
  // And folds again.
  void Unfold() {
    FoldPane();
    if (unfolded_ == 0) return void(unfolds_ = -1);
    // Rises and falls again: at 20 left it is 0, at 11 and 10 it is 9 * 15 = 135, and at 1 it is
    // back to 0, so the row ends at its own length.
    const int further = std::min(unfolded_ - 1, 20 - unfolded_) * 15;
    --unfolded_;
    EachLetter([&](Item& letter) { letter.name == unfolds_ ? letter.Unfold(further) : void(); });
  }
  void Move(host::TouchPhase phase) {
    // A finger on the bar moves the list by another measure than its own way, so it is noted like
    // the wheel.
    wheeled_ |= onBar_;
    Unfold();
    Touch(phase, at_);
    Watch();
  }
  void Drag(Vec2 by) {
    at_ += by;
    // The finger moves in pixels while the canvas is based on 800 by 600. On a window of 1600 by
    // 1200 the factor is 0.5, and 100 pixels count as 50.
    pushed_ += by * std::max(800.0f / float(host::Screen::Width()), 600.0f / float(host::Screen::Height()));
    Move(host::TouchPhase::Moved);
  }
  void ToFirstPage() {
    if (auto* book = List()->Root()->GetComponentInChildren<ScrollPage>(); book && name_ != "Pages.prefab") book->ResetToStart();
  }
  // A jump to a row ends there, and from there a finger takes the list slowly to others and beyond its start.
  void GoBack(int row) {
    ListUI& list = *List();
    ToFirstPage();
    Tell("to row {0}", row);
    list.Place(row);
    unsettled_ = 5;
    Frames(6);
    const auto seen = Rows();
    const float end = list.Scroll().rectTransform()->Size()[list.Axis()];
    const bool there = std::ranges::any_of(seen, [&](const Seen& one) { return IndexOf(one) == row && std::abs(one.from) < 1.5f; });
    // A jump may rightly stop short where the last row already meets the view's end, or where all
    // rows fit into the view. It is a fault if no row is seen at all, or if the row is not at the
    // start and neither excuse holds.
    if (!list.Steady() && list.Shows(*rows[size_t(row)]) && !there &&
        (seen.empty() || (std::abs(seen.back().to - end) > 4 + Gap() && (seen[0].from < -1.5f || seen.back().to > end))))
      wrong_ += "  the jump ends elsewhere:" + Listed() + "\n";
    DragSlowly(12, 12);
    list.ScrollTo(row);
    unsettled_ = 2;
    glides_ = int(kGlide * 32) + 2;
    Frames(3);
    // After three frames the glide to the row is still under way, so this finger catches it in
    // motion.
    DragSlowly(-12, 25);
    list.Place(0);
    unsettled_ = 5;
    Frames(6);
    told_ = 0;
    DragSlowly(12, 15);
    // The drag goes 15 * 12 = 180 beyond the start with a single press, so a list that tells of
    // pulls must do so exactly once.
    if (wrong_.empty() && list.Tells() && told_ != 1) wrong_ += Format("  the pull was told {0} times\n", told_);
    list.Place(0);
    unsettled_ = 5;
    Frames(6);
    DragSlowly(-20, 15);
    DragSlowly(60, 4, 0.3f);
  }
  // From an area of their own, where rows have one.
  void DragSlowly(float back, int moves, float lastFrame = 0.03f) {
    ListUI& list = *List();
    at_ = {100, 100};
    // The finger is put at the height of an inner scroll area, if one has its middle between 10
    // and 250, so that the drag begins on it. The last such area wins.
    for (auto* area : list.List().gameObject->GetComponentsInChildren<host::ScrollRect>())
      if (const Vec2 middle = Middle(area->gameObject()); middle.y > 10 && middle.y < 250) at_ = {100, middle.y};
    finger_ = true;
    strayed_ = false;
    lead_ = nullptr;
    ++press_;
    Move(host::TouchPhase::Began);
    const Vec2 way = list.Axis() ? Vec2(0, -back) : Vec2(back, 0);
    for (int i = 0; i < moves && wrong_.empty(); ++i) Drag(list.Backwards() ? -way : way);
    glides_ = lastFrame > 0.1f ? 40 : 0;
    caught_ = false;
    finger_ = false;
    // Sent directly and not through Move, so that the frame which sees the release can have a
    // length of its own.
    host::Input::SendTouch(0, host::TouchPhase::Ended, at_);
    Run(0, lastFrame);
    Watch();
    Frames(3);
    Settle();
  }
  void Frames(int count) {
    // Stops at the first fault, so that later ones caused by it are not added.
    while (count-- > 0 && wrong_.empty()) {
      // By keys, or by an input method, which composes it first.
      if (!written_.empty()) Maybe() ? host::Input::SendText("7") : host::Input::SendComposing(Maybe() ? "7" : "");
      Unfold();
      Run(0);
      Watch();
    }
  }

  const int seed_;
  int names_ = 0, more_ = 0;  // rows that come when a chat's end is reached
  Step then_ = Step::Wait;    // what a tap leads to
  bool onBar_ = false;
  int unfolded_ = 0;                  // for how many frames a row goes on to unfold
  float fold_ = 0, folded_ = 0;       // how much of the pane shall be folded, and is
  int tapped_ = -1;                   // the last row
  int press_ = 0, pulledBy_[2] = {};  // which finger
  int told_ = 0;                      // of pulls
  Vec2 at_{0};
};

}  // namespace

// The length given here must be the one in the seeds, or neighbouring histories would share random
// numbers.
int main(int count, char** words) { return PlayHistories<History>(count, words, kLength); }
