#pragma once
// Looks at a list in every frame: the right rows must show, in order and side by side, and nothing may move by itself.
#include "fuzz/lists/ListUI.h"
#include "host/canvas/Slider.h"

namespace Lists {

class ListWatch : public ScreenHistory {
 protected:
  using ScreenHistory::ScreenHistory;

  // A row that shows, and where it lies in the view: from its start, along the list and across.
  struct Seen {
    int name;
    float from, to, across;
    Vec2 middle;  // on the screen
  };
  ListUI* List() const {
    Frame* frame = UI::GetFrame(name_);
    return frame ? static_cast<ListUI*>(frame->LogicHandler()) : nullptr;
  }
  bool Letters() const { return name_.starts_with("Letters"); }
  float Gap() const { return name_.find("Apart") == string::npos ? 0 : 23; }  // the most that lies between two rows
  bool Shelves() const { return name_.starts_with("Shelves"); }
  template <class Do>
  void EachLetter(const Do& run) {
    if (Letters()) EachItem(run);
  }
  template <class Do>
  void EachItem(const Do& run) {
    if (!List()) return;
    for (auto* text : List()->List().gameObject->GetComponentsInChildren<host::Text>())
      if (auto item =
              std::dynamic_pointer_cast<Item>(VlkGuiExtensions::ToGameUIComponent(text->transform()->Parent()->gameObject())))
        run(*item);
  }
  std::vector<Seen> Rows() {
    std::vector<Seen> seen;
    ListUI& list = *List();
    const int axis = list.Runs() ? list.Axis() : 0;
    const RectTransform& view =
        list.Runs() ? *list.Scroll().rectTransform() : *list.Root()->transform()->Find("Safe/View")->rectTransform();
    for (auto* text : list.List().gameObject->GetComponentsInChildren<host::Text>()) {
      if (text->Name() != "Text") continue;
      const host::Rect box = text->transform()->Parent()->rectTransform()->RectIn(view);
      Vec2 from(box.x - view.Rect().x, view.Rect().yMax() - box.yMax());
      if (list.Backwards()) from[axis] = (axis ? box.y - view.Rect().y : view.Rect().xMax() - box.xMax());
      seen.push_back({std::atoi(text->text().c_str()), from[axis], from[axis] + (axis ? box.height : box.width), from[1 - axis],
                      Middle(text->transform()->Parent()->gameObject())});
    }
    std::ranges::sort(seen, {}, [](const Seen& row) { return std::tuple(std::round(row.from), row.across, row.to); });
    return seen;
  }
  static int IndexOf(const Seen& row) { return int(std::ranges::find(rows, row.name, &Row::name) - rows.begin()); }
  bool Showing() const { return UI::IsVisible(name_) && List() && List()->List().VisibleInHierarchy(); }
  void Watch(bool atRest = false) {
    if (!Showing()) return void((unsettled_ = 0, strayed_ |= finger_, frame_ = 0));
    string wrong = List()->Wrong(atRest) + Unled() + (Letters() ? Misread() + Miswritten() : "") + (Shelves() ? Misstocked() : "") +
                   (atRest ? Barred() : "");
    if (List()->Runs())
      for (const string& one : {Jump(), Misplaced()}) wrong += one;  // both also remember this frame
    if (unsettled_ > 0) return void(--unsettled_);
    if (!wrong.empty()) wrong_ = Format("  {0}:{1}, of {2}\n", wrong, Listed(), rows.size());
  }
  // Of areas that lie in each other the same follows the finger from its first move to its last.
  string Unled() {
    host::ScrollRect* leader = nullptr;
    for (auto* area : List()->Root()->GetComponentsInChildren<host::ScrollRect>())
      if (area->IsDragging() && std::exchange(leader, area)) return "two areas dragged ";
    const bool lost = finger_ && !strayed_ && lead_ && lead_->ActiveAndEnabled() && leader != lead_;
    lead_ = leader;
    return lost ? "the finger is lost " : "";
  }
  // Texts are whole, and in the language that holds.
  string Misread() {
    for (auto* text : List()->List().gameObject->GetComponentsInChildren<host::Text>()) {
      if (text->Name() != "Words" && text->Name() != "Note") continue;
      if (!text->text().starts_with(language)) return "text in another language ";
      const auto& shown = text->Generator();
      if (text->Font() && shown.VisibleCharacters() + 1 < int(shown.Characters().size())) return "text is cut ";
    }
    return "";
  }
  string Miswritten() {
    string wrong;
    EachLetter([&](Item& letter) {
      if (!written_.contains(letter.name) && !letter.field->Text().empty())
        wrong = Format("row {0} holds another one's words ", letter.name);
    });
    return wrong;
  }
  string Misstocked() {
    string wrong;
    EachItem([&](Item& item) { wrong += item.shelf->Wrong(*item.gameObject); });
    return wrong;
  }
  string Barred() {
    host::ScrollRect* area = List()->Runs() && List()->Whole() ? &List()->Scroll() : nullptr;
    host::Scrollbar* bar = area ? area->VerticalScrollbar() : nullptr;
    if (!bar) return "";
    const float view = area->rectTransform()->Size().y, part = std::min(view / area->Content()->Size().y, 1.0f);
    if (std::abs(bar->Size() - part) > 0.001f) return Format("bar of {0} for {1} ", bar->Size(), part);
    return part < 1 && std::abs(bar->Value() - std::clamp(area->VerticalNormalizedPosition(), 0.0f, 1.0f)) > 0.001f
               ? "bar is elsewhere "
               : "";
  }
  // Nothing moves but by the finger, or by its own speed.
  string Jump() {
    ListUI& list = *List();
    const int axis = list.Axis();
    const float sign = (axis == 0) == list.Backwards() ? -1.0f : 1.0f, finger = std::exchange(pushed_, Vec2(0))[axis] * sign,
                speed = list.Scroll().Velocity()[axis] * sign / 32 * 1.5f * !list.Scroll().IsDragging(),
                earlier = std::exchange(speed_, list.Scroll().Velocity()[axis] * sign / 32 * 1.5f) * !list.Scroll().IsDragging();
    const float most = std::exchange(wheeled_, false) ? 800 : 4, least = std::min({0.0f, finger, speed, earlier}) - most,
                furthest = std::max({0.0f, finger, speed, earlier}) + most;
    const auto before = std::exchange(places_, {});
    for (const Seen& row : Rows()) places_[row.name] = row.from;
    const bool next = host::Clock::FrameCount() == std::exchange(frame_, host::Clock::FrameCount() + 1);
    // One that had all its rows out of sight, as it has fewer now, may come back at once.
    const bool wasSeen = std::ranges::any_of(before, [](const auto& row) { return row.second > -90; });
    // What glides to a place lets itself be caught.
    const bool glides = glides_ > 0 && glides_-- && !(std::exchange(caught_, list.Scroll().IsDragging()) && caught_);
    if (!next || !wasSeen || strayed_ || glides || list.Glides()) return "";
    if (list.Scroll().rectTransform()->Size().y < 70) return "";  // folded away, with no room for a row
    if (unfolds_ >= 0) return "";                                 // perhaps one that has left the view by now
    // Where rows tell their lengths only in view, the first one there holds still.
    auto first = [](const auto& one) { return one.second < 0 ? INFINITY : one.second; };
    const auto held = std::ranges::min_element(before, {}, first);
    for (const auto& [name, place] : places_)
      if (auto was = before.find(name); was != before.end() && (place - was->second < least || place - was->second > furthest) &&
                                        ((list.Steady() && !Letters()) || was == held))
        return Format("jump of {0} by {1} ", name, place - was->second);
    return "";
  }
  // The rows in view are there, in order and side by side.
  string Misplaced() {
    ListUI& list = *List();
    const int axis = list.Axis();
    const host::Rect view = list.Scroll().rectTransform()->Rect(),
                     content = list.Scroll().Content()->RectIn(*list.Scroll().rectTransform());
    if (view.height < 10) return "";  // folded away
    const float start = list.Backwards() ? axis ? content.y - view.y : view.xMax() - content.xMax()
                        : axis ? view.yMax() - content.yMax()
                                         : content.x - view.x,
                length = axis ? content.height : content.width, end = axis ? view.height : view.width;
    constexpr float hair = 0.1f;
    const auto seen = Rows();
    std::vector<int> names;
    for (const auto& row : rows)
      if (list.Shows(*row)) names.push_back(row->name);
    auto indexOf = [&](const Seen& row) { return std::ranges::find(names, row.name) - names.begin(); };
    for (size_t i = 1; i < seen.size(); ++i) {
      if (indexOf(seen[i]) != indexOf(seen[i - 1]) + 1) return "order";
      if (const float gap = seen[i].from - seen[i - 1].to; gap < -0.1f || gap > Gap() + 0.1f)
        if (std::abs(seen[i].from - seen[i - 1].from) > 0.1f) return "gap";
    }
    // Some more than are in view may be left of a larger view.
    if (list.Recycles() && start <= 0 && start + length >= end)
      for (const Seen& row : seen)
        if (row.to < -700 - hair || row.from > end + 700 + hair) return "more than needed";
    if (!list.Complete() || names.empty()) return "";
    const float from = list.Whole() ? std::max(0.0f, start) + hair : hair,
                to = list.Whole() ? std::min(end, start + length) - hair : end - hair;
    if (length >= end && (start > end || start + length < 0) && end > 70) return "out of sight";
    if (seen.empty()) return from + Gap() < to ? "nothing" : "";
    if (seen.back().to > start + length + hair) return "beyond the end";
    if (indexOf(seen[0]) > 0 && seen[0].from > from + Gap()) return "start";
    return indexOf(seen.back()) + 1 < int(names.size()) && seen.back().to < to - Gap() ? "end" : "";
  }
  string Listed() {
    string all;
    for (const Seen& row : Rows()) all += Format(" {0} at {1:F1} to {2:F1}", IndexOf(row), row.from, row.to);
    return all;
  }

  string name_, wrong_;
  bool finger_ = false, strayed_ = false;  // the screen was closed or turned under it
  int unsettled_ = 0;                      // frames in which a change may not show yet
  Vec2 pushed_{0};                         // how far the finger has moved since the last frame
  bool wheeled_ = false;
  int glides_ = 0;         // frames in which it may still be on its way to a row
  bool caught_ = false;    // on that way
  int unfolds_ = -1;       // a row
  std::set<int> written_;  // rows with something in their fields
  // Of the last frame.
  float speed_ = 0;              // of the content
  int frame_ = 0;                // its number
  Ref<host::ScrollRect> lead_;   // that follows the finger
  std::map<int, float> places_;  // of the rows
};

}  // namespace Lists
