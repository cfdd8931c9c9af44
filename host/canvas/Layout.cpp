/*
 * Keeps a queue of rectangles whose layout is out of date and works it off in Update. Mark climbs
 * from a changed rectangle to the outermost group around it and queues that root once, by a flag
 * on the rectangle. A rebuild goes through the tree twice for each axis: Ask gathers the wishes
 * from the children upwards, then Give hands out sizes from the parent downwards. Controllers read
 * those wishes through Min, Preferred and Flexible, and what they mark meanwhile waits for the
 * next round.
 */
#include "host/canvas/Layout.h"

#include "host/base/Log.h"
#include "host/canvas/RectTransform.h"
#include "host/canvas/UIBehaviour.h"
#include "host/objects/GameObject.h"

namespace host {

// While this is set, Mark passes over the root that is being rebuilt.
bool Layout::resizing_ = false;

namespace {

// Two lists, so that marking during a round never changes the one being walked through.
std::vector<Ref<RectTransform>> marked, now;
// The root of the innermost running rebuild, null outside of one.
RectTransform* rebuilding = nullptr;

}  // namespace

// Reads the tree for the rebuild, which goes by the running components of each rectangle. Where all is hidden these are the
// ones that will run once it shows.
struct LayoutTree {
  static UIBehaviour* First(RectTransform* rect) {
    return rect->gameObject()->ActiveInHierarchy() ? rect->behaviours_ : NextHidden(rect, nullptr);
  }
  static UIBehaviour* Next(UIBehaviour* one) {
    return one->gameObject()->ActiveInHierarchy() ? one->next_ : NextHidden(one->rectTransform(), one);
  }
  static UIBehaviour* NextHidden(RectTransform* rect, UIBehaviour* last) {
    // A child that is itself switched off takes no part, but the root that was asked for does.
    if (!rect->gameObject()->ActiveSelf() && rect != rebuilding) return nullptr;
    bool isPast = !last;  // never where the last one has destroyed the object
    for (Component* each : rect->gameObject()->Components()) {
      if (auto* one = isPast && each->Enabled() ? dynamic_cast<UIBehaviour*>(each) : nullptr) return one;
      // Set after the test, so that the search goes on behind the last one and doesn't return it
      // again.
      isPast |= each == last;
    }
    return nullptr;
  }

  static bool HasGroup(RectTransform* rect) {
    for (UIBehaviour* one = First(rect); one; one = Next(one))
      if (one->LayoutRoles().group) return true;
    return false;
  }
  static bool HasController(RectTransform* rect) {
    for (UIBehaviour* one = First(rect); one; one = Next(one))
      if (one->LayoutRoles().controller) return true;
    return false;
  }

  // Groups that lie one in another share a root: what one holds changes what the next one asks for.
  static RectTransform* Root(RectTransform* rect) {
    // A text in a row in a column leads to the column if both are groups. A lone controller is its
    // own root, and where there is neither there is nothing to lay out.
    RectTransform* root = rect;
    while (root->above_ && HasGroup(root->above_)) root = root->above_;
    return root != rect || HasController(rect) ? root : nullptr;
  }

  template <class Call>
  static void Children(RectTransform* rect, Call call) {
    // The size is read anew at each step, as the call may change the list.
    for (size_t i = 0; i < rect->Children().size(); ++i)
      if (RectTransform* child = rect->Children()[i]->rectTransform()) call(child);
  }

  static void Ask(RectTransform* rect, int axis) {
    bool any = false;
    for (UIBehaviour* one = First(rect); one && !any; one = Next(one)) any = one->LayoutRoles().element || one->LayoutRoles().group;
    if (!any) return;  // controllers further down are roots of their own
    // Children come first, as a group may add up its own wish from theirs.
    Children(rect, [&](RectTransform* child) { Ask(child, axis); });
    for (UIBehaviour* one = First(rect); one; one = Next(one)) {
      ILayoutElement* element = one->LayoutRoles().element;
      if (!element) continue;
      if (axis == 0) element->CalculateLayoutInputHorizontal();
      else element->CalculateLayoutInputVertical();
    }
  }

  static void Give(RectTransform* rect, int axis) {
    bool any = false;
    // Controllers with the self role come first, so that the others can go by the size these have
    // set.
    for (bool self : {true, false}) {
      for (UIBehaviour *one = First(rect), *next; one; one = next) {
        // Fetched before the call, which may disable or destroy this one.
        next = Next(one);
        ILayoutController* controller = one->LayoutRoles().controller;
        if (!controller || one->LayoutRoles().self != self) continue;
        any = true;
        if (axis == 0) controller->SetLayoutHorizontal();
        else controller->SetLayoutVertical();
      }
    }
    if (any) Children(rect, [&](RectTransform* child) { Give(child, axis); });
  }

  // The highest priority wins, and among equals the larger wish. A negative value is no wish and
  // leaves the field to lower ones: -1 at priority 1 and 40 at priority 0 give 40, but 30 at
  // priority 1 gives 30.
  template <class Value>
  static float Property(RectTransform* rect, Value value) {
    float best = 0;
    int priority = std::numeric_limits<int>::min();
    for (UIBehaviour* one = rect ? First(rect) : nullptr; one; one = Next(one)) {
      ILayoutElement* element = one->LayoutRoles().element;
      if (!element || element->LayoutPriority() < priority) continue;
      float wish = value(*element);
      if (wish < 0) continue;
      best = element->LayoutPriority() > priority ? wish : std::max(best, wish);
      priority = element->LayoutPriority();
    }
    return best;
  }

  static bool Ignored(RectTransform* rect) {
    for (UIBehaviour* one = First(rect); one; one = Next(one))
      if (ILayoutIgnorer* ignorer = one->LayoutRoles().ignorer; ignorer && ignorer->IgnoreLayout()) return true;
    return false;
  }

  static bool& Marked(RectTransform* rect) { return rect->layoutMarked_; }
  static RectTransform* Above(RectTransform* rect) { return rect->above_; }
};

namespace {

void Rebuild(RectTransform* rect) {
  // Kept and put back, as a controller may ask for a rebuild within a rebuild.
  RectTransform* outer = std::exchange(rebuilding, rect);
  try {
    // Widths are settled through the whole tree before heights are asked for, because the height
    // of wrapped text depends on its width.
    for (int axis : {0, 1}) {
      LayoutTree::Ask(rect, axis);
      LayoutTree::Give(rect, axis);
    }
  } catch (...) {
    // Ends this rebuild only: rebuilding is still restored, and Update goes on with the others.
    Console::WriteException(std::current_exception());
  }
  rebuilding = outer;
}

}  // namespace

void Layout::Mark(RectTransform* rect) {
  if (!rect || !rect->gameObject() || !rect->gameObject()->ActiveInHierarchy()) return;  // all is marked when it shows
  RectTransform* root = LayoutTree::Root(rect);
  if (!root) return;
  // A size that the running rebuild has just given needs no second one: what is below has its turn yet.
  if (LayoutTree::Marked(root) || (resizing_ && root == rebuilding)) return;
  LayoutTree::Marked(root) = true;
  marked.push_back(root);
}

void Layout::ChildSwitched(RectTransform* rect) {
  RectTransform* above = LayoutTree::Above(rect);
  // Marks the parent, as Mark would turn away a child that has just been hidden.
  if (above && above->gameObject()->ActiveInHierarchy() && LayoutTree::HasGroup(above)) Mark(above);
}

void Layout::RebuildNow(RectTransform* rect) {
  // Works at once and on hidden rectangles too. A mark that is already set stays, so Update
  // rebuilds it again.
  if (rect) Rebuild(rect);
}

bool Layout::IsRebuilding() { return rebuilding != nullptr; }

void Layout::Update() {
  // Controllers that never agree go on in the next frame.
  for (int round = 0; round < 8 && !marked.empty(); ++round) {
    now.swap(marked);
    for (const auto& rect : now) {
      if (!rect) continue;
      // Cleared before the rebuild, so that the rectangle can be marked again during it. Hidden
      // ones lose the mark as well and are not rebuilt here.
      LayoutTree::Marked(rect) = false;
      if (rect->gameObject()->ActiveInHierarchy()) Rebuild(rect);
    }
    now.clear();
  }
}

float Layout::Min(RectTransform* rect, int axis) {
  return LayoutTree::Property(rect, [&](ILayoutElement& e) { return axis == 0 ? e.MinWidth() : e.MinHeight(); });
}
float Layout::Preferred(RectTransform* rect, int axis) {
  float wish = LayoutTree::Property(rect, [&](ILayoutElement& e) { return axis == 0 ? e.PreferredWidth() : e.PreferredHeight(); });
  // Never below the minimum: a minimum of 50 and a wish of 30 give 50.
  return std::max(Min(rect, axis), wish);
}
float Layout::Flexible(RectTransform* rect, int axis) {
  return LayoutTree::Property(rect, [&](ILayoutElement& e) { return axis == 0 ? e.FlexibleWidth() : e.FlexibleHeight(); });
}
bool Layout::Ignored(RectTransform* rect) { return LayoutTree::Ignored(rect); }

}  // namespace host
