/*
 * Creates, clones, switches, finds and takes down trees of objects. Place puts a new or cloned
 * tree into a scene or below a parent, and only then may its components wake. A clone is first
 * built whole by CopyTree, then gets its field values from FieldCopier, and lets the originals
 * correct it where they are in a scene. RefreshTree works out the effective state of an object
 * from its own flags and its parent's, passes it to the components and goes on to the children.
 */
#include "host/objects/GameObject.h"

#include <algorithm>

#include "host/base/Guarded.h"
#include "host/base/Log.h"
#include "host/objects/Behaviours.h"
#include "host/objects/ChildBorrower.h"
#include "host/objects/Copies.h"
#include "host/objects/Scene.h"

namespace host {
namespace {

// Two runs over the same fields: the first notes where the original's values are, the second writes them into the
// copy, with references into the copied tree turned to the copy.
class FieldCopier : public FieldList {
 public:
  explicit FieldCopier(const Copies& copies) : copies_(copies) {}

  // Both runs must visit the same fields in the same order, since values are matched by position
  // alone. Counts, presence and classes are noted too, so the second run takes the same branches
  // as the first. A vector of three floats fills four places: the count 3, then its items.
  void Copy(Component* from, Component* to) {
    values_.clear();
    texts_.clear();
    reading_ = true;
    from->Fields(*this);
    reading_ = false;
    value_ = text_ = 0;
    to->Fields(*this);
  }

 protected:
  void Bool(const char*, bool& value) override { Value(value); }
  void Whole(const char*, int64_t& value, size_t) override { Value(value); }
  void Double(const char*, double& value) override { Value(value); }
  void Presence(const char*, bool& present) override { Value(present); }
  void Floats(const char*, float* values, size_t count) override {
    for (size_t i = 0; i < count; ++i) Value(values[i]);
  }
  void Text(const char*, std::string& value) override {
    if (reading_) texts_.push_back(value);
    else value = texts_.at(text_++);
  }
  // A reference to something outside the copied tree has no entry in copies_ and stays shared with
  // the original.
  void Thing(const char*, Object*& value, const Type&) override {
    Value(value);
    if (reading_ || !value) return;
    if (Object* copy = copies_.Of(value)) value = copy;
  }
  bool Enter(const char*) override { return true; }
  bool EnterList(const char*, size_t& count) override {
    Value(count);
    return true;
  }
  // The first run notes the class, so both runs get the same answer: one that can't be created is
  // skipped in both, and the places still match.
  bool EnterClass(const char*, const Type*& type, const Type&) override {
    Value(type);
    return type->CanCreate();
  }
  void Leave() override {}

 private:
  template <class T>
  void Value(T& value) {
    static_assert(sizeof(T) <= 8);
    if (reading_) {
      // Zeroed first, because a bool or float fills only part of the eight bytes.
      uint64_t bits = 0;
      std::memcpy(&bits, &value, sizeof value);
      values_.push_back(bits);
    } else {
      std::memcpy(&value, &values_.at(value_++), sizeof value);
    }
  }

  const Copies& copies_;
  std::vector<uint64_t> values_;
  std::vector<std::string> texts_;
  size_t value_ = 0, text_ = 0;
  bool reading_ = true;
};

}  // namespace

// The transform is the first component. OnDestroyed relies on that when it starts its search for
// borrowers at index 1, and when it ends the components from the back.
GameObject::GameObject(std::string_view name, Transform* transform) : transform_(transform) {
  Object::Name(name);
  transform->owner_ = this;
  components_.push_back(transform);
}

GameObject::~GameObject() = default;

GameObject* GameObject::Create(std::string_view name, Transform* parent) { return CreateWith<Transform>(name, parent); }

GameObject* GameObject::CreateTemplate(std::string_view name, Transform* transform) {
  return new GameObject(name, transform ? transform : new Transform);
}

// Parent and scene are set before RefreshTree, so Awake already finds the object in its place. A
// parent that is null or no longer alive puts it at the top of the active scene; below a template
// it gets no scene and stays asleep.
GameObject* GameObject::Place(GameObject* object, Transform* parent) {
  Transform* transform = object->transform_;
  if (parent && parent->Alive()) {
    transform->parent_ = parent;
    parent->children_.push_back(transform);
    if (Scene* scene = parent->gameObject()->scene_) object->SetScene(scene);
  } else {
    object->SetScene(Scene::Active());
    object->scene_->roots_.push_back(transform);
  }
  transform->OnPlaced(false);
  object->RefreshTree();
  // Asked again, as a component that has just woken may have destroyed the parent.
  if (parent && parent->Alive())
    for (Component* component : parent->gameObject()->Components()) component->OnChildrenChanged();
  return object;
}

void GameObject::SetScene(Scene* scene) {
  scene_ = scene;
  for (Transform* child : transform_->Children()) child->gameObject()->SetScene(scene);
}

GameObject* GameObject::CopyTree(Copies& copies) const {
  auto make = [&](const Component* original) {
    // A class without a description of its own reports that of its base, and New would make a mere
    // base object. Comparing the real classes catches this; the component is then left out, or
    // replaced by a plain Transform if it was the transform.
    auto* copy = original->GetType().New<Component>();
    if (!copy || typeid(*copy) != typeid(*original)) {
      Console::Write(LogType::Error, "Component " + std::string(typeid(*original).name()) + " of \"" + Name() +
                                         "\" has no description of its own and is not cloned");
      delete copy;
      return static_cast<Component*>(nullptr);
    }
    copies.Add(original, copy);
    copy->enabled_ = original->enabled_;
    return copy;
  };
  auto* transform = static_cast<Transform*>(make(transform_));
  auto* copy = new GameObject(Name(), transform ? transform : new Transform);
  copies.Add(this, copy);
  copy->active_ = active_;
  copy->layer_ = layer_;
  copy->tag_ = tag_;
  copy->components_.reserve(components_.size());
  copy->transform_->children_.reserve(transform_->children_.size());
  for (Component* component : components_) {
    if (component == transform_) continue;
    if (Component* made = make(component)) {
      made->owner_ = copy;
      copy->components_.push_back(made);
    }
  }
  // The recursion shares one Copies, so references between any two branches can be resolved later.
  for (Transform* child : transform_->Children()) {
    Transform* made = child->gameObject()->CopyTree(copies)->transform_;
    made->parent_ = copy->transform_;
    copy->transform_->children_.push_back(made);
  }
  return copy;
}

GameObject* GameObject::Instantiate(const GameObject* source, Transform* parent) {
  return source ? Place(source->Copy(), parent) : nullptr;
}

GameObject* GameObject::Instantiate(const GameObject* source, const Vec3& position, const Quat& rotation) {
  if (!source) return nullptr;
  GameObject* copy = source->Copy();
  copy->transform()->LocalPosition(position);
  copy->transform()->LocalRotation(rotation);
  return Place(copy, nullptr);
}

// Fields are copied only after the whole tree exists and the pairs are sorted, because a field may
// point to a part made later and Of searches by halving. Cloning a clone of "Box" gives
// "Box(Clone)(Clone)".
GameObject* GameObject::Copy() const {
  Copies copies;
  GameObject* copy = CopyTree(copies);
  copies.Sort();
  FieldCopier copier(copies);
  for (auto& [from, to] : copies.pairs_)
    if (auto* component = dynamic_cast<Component*>(to))
      copier.Copy(const_cast<Component*>(static_cast<const Component*>(from)), component);
  // Components of a template haven't woken, so only an original in a scene is asked to put its
  // copy right.
  if (scene_) SettleCopies(copies);
  copy->Object::Name(Name() + "(Clone)");
  return copy;
}

// Goes from the top down, and asks for each copy just before its turn, since an earlier OnCopied
// may have destroyed it.
void GameObject::SettleCopies(const Copies& copies) const {
  if (!copies.Of(this)) return;  // a component above had made this for itself
  for (Component* component : components_)
    if (copies.Of(component)) Guarded([&] { component->OnCopied(copies); });
  for (Transform* child : transform_->Children()) child->gameObject()->SettleCopies(copies);
}

// On an active object, Awake and OnEnable run in here, before AddComponent returns the component
// to its caller.
void GameObject::Add(Component* component) {
  component->owner_ = this;
  components_.push_back(component);
  component->Refresh();
}

Component* GameObject::AddComponent(const Type& type) {
  auto* component = type.Is(TypeOf<Component>()) ? type.New<Component>() : nullptr;
  if (component) Add(component);
  return component;
}

void GameObject::SetActive(bool active) {
  if (active_ == active) return;
  // What switches itself whenever it is switched would never come to rest.
  static std::vector<const GameObject*> switching;
  // Counts the calls for this object that are still under way. If OnEnable hides it and OnDisable
  // shows it, starting from hidden, the calls go show, hide, show, hide; the fifth is refused and
  // the object stays hidden.
  constexpr int kMost = 4;
  if (std::ranges::count(switching, this) == kMost)
    return Console::Write(LogType::Error, "\"" + Name() + "\" shows and hides itself without end");
  struct Turn {
    explicit Turn(const GameObject* object) { switching.push_back(object); }
    ~Turn() { switching.pop_back(); }
  } turn(this);
  active_ = active;
  RefreshTree();
}

void GameObject::RefreshTree() {
  const GameObject* above = transform_->parent_ ? transform_->parent_->gameObject() : nullptr;
  const bool active = scene_ && active_ && (!above || above->activeInTree_), onShow = shown_ && (!above || above->onShow_);
  const bool ends = activeInTree_ && !active, turns = onShow != onShow_;
  // Children depend on nothing above them but these two values, so when both are unchanged the
  // whole branch can be skipped.
  if (active == activeInTree_ && !turns) return;
  activeInTree_ = active;
  onShow_ = onShow;
  // Routines end before any component hears OnDisable.
  if (ends) Behaviours::StopAll(this);
  // Callbacks may add, destroy and switch; what is switched back meanwhile has been told already.
  auto holds = [&] { return activeInTree_ == active && onShow_ == onShow; };
  // Goes by index and reads the size anew each time, since a callback may add components and move
  // the list. It stops once a nested call has changed the state, as that call has done its own
  // walk.
  for (size_t i = 0; i < components_.size() && holds(); ++i) {
    Component* component = components_[i];
    component->Refresh();
    // Those with kOnlyOnShow have had OnEnable or OnDisable from Refresh instead.
    const bool stays = component->ActiveAndEnabled() && !(component->Passes() & kOnlyOnShow);
    if (turns && stays && holds()) Guarded([&] { component->OnScreenShown(onShow); });
  }
  for (size_t i = 0; i < transform_->children_.size() && holds(); ++i) transform_->children_[i]->gameObject()->RefreshTree();
}

void GameObject::TellScreenShown(bool shown) {
  // Set before SetActive, so that one RefreshTree covers both changes.
  shown_ = shown;
  shown && !active_ ? SetActive(true) : RefreshTree();  // one that was switched off meanwhile wakes on show
}

void GameObject::SetLayerRecursively(int layer) {
  layer_ = layer;
  for (Transform* child : transform_->Children()) child->gameObject()->SetLayerRecursively(layer);
}

void GameObject::OnDestroyed() {
  for (size_t i = 1; i < components_.size() && !transform_->children_.empty(); ++i)
    if (auto* borrower = dynamic_cast<IChildBorrower*>(components_[i])) borrower->OnChildrenDoomed();
  std::vector<Transform*>& children = transform_->children_;
  // Children go first, and again after each component, until both lists are empty. Both are taken
  // from the back, which leaves the transform for last.
  while (!children.empty() || !components_.empty()) {
    if (!children.empty()) {  // also one that a component placed below it as it ended
      Transform* child = children.back();
      DestroyNow(child->gameObject());
      // The child normally takes itself off the list as it ends. Should it still be there, it is
      // dropped here, or the loop would not advance.
      if (!children.empty() && children.back() == child) children.pop_back();
      continue;
    }
    Component* last = components_.back();
    DestroyNow(last);
    if (!components_.empty() && components_.back() == last) components_.pop_back();
  }
  Transform* parent = transform_->parent_;
  std::erase(transform_->Siblings(), transform_);
  activeInTree_ = false;
  if (parent && parent->gameObject()->Alive())
    for (Component* component : parent->gameObject()->Components()) component->OnChildrenChanged();
}

// "/Menu/Top/Close" gives "Menu" and "Top/Close". Plain "Menu" has no slash, so the rest starts at
// 4, the end of the text; without the second min it would start at 5 and substr would throw.
GameObject* GameObject::Find(std::string_view path) {
  bool fromRoot = !path.empty() && path[0] == '/';
  if (fromRoot) path.remove_prefix(1);
  size_t slash = std::min(path.find('/'), path.size());
  std::string_view first = path.substr(0, slash), rest = path.substr(std::min(slash + 1, path.size()));
  auto search = [&](auto& self, Transform* at) -> GameObject* {
    GameObject* object = at->gameObject();
    // An inactive object hides its whole branch from the search.
    if (!object->activeInTree_) return nullptr;
    if (object->Name() == first) {
      Transform* found = at->Find(rest);
      if (found && found->gameObject()->activeInTree_) return found->gameObject();
    }
    // Also reached when the name fitted but the rest of the path didn't, so a deeper object of the
    // same name can still match.
    if (!fromRoot)
      for (Transform* child : at->Children())
        if (GameObject* found = self(self, child)) return found;
    return nullptr;
  };
  for (Scene* scene : Scene::All())
    for (Transform* root : scene->Roots())
      if (GameObject* found = search(search, root)) return found;
  return nullptr;
}

}  // namespace host
