#pragma once
#include "host/objects/Fields.h"
#include "host/objects/Object.h"
#include "host/objects/Routine.h"

namespace host {

class Copies;
class GameObject;
class Transform;

// Which passes of the frame a component takes part in. What is heard or seen beyond its screen adds kOnlyOnShow: it counts as
// switched off while that screen is closed, though everything else on it stays active for a while.
enum Pass : unsigned { kNoPass = 0, kUpdate = 1, kLateUpdate = 2, kFixedUpdate = 4, kOnlyOnShow = 8 };

// Part of a scene object. Order of calls: Awake (once, when first active in a scene), OnEnable, Start (once, before the
// first update), the passes, OnDisable, OnDestroy (only after Awake). An exception from any of them is logged and goes
// no further. What a component can take before it wakes, because somebody calls it, it gives back in OnDestroyed, which
// always comes.
class Component : public Object {
  DESCRIBE(Component, Object)

 public:
  ~Component() override;

  GameObject* gameObject() const { return owner_; }
  Transform* transform() const;
  const std::string& Name() const override;  // the object's
  void Name(std::string_view name) override;

  bool Enabled() const { return enabled_; }
  void Enabled(bool enabled);
  bool ActiveAndEnabled() const { return running_; }

  // The first step runs at once, then one a frame after Update, while the object is active.
  // Deactivating or destroying the object ends its routines; disabling the component doesn't.
  RoutineHandle StartRoutine(Routine routine);
  void StopRoutine(RoutineHandle handle);
  void StopAllRoutines();

  virtual void Fields(FieldList&) {}

  template <class T>
  T* GetComponent() const;

 protected:
  virtual unsigned Passes() const { return kNoPass; }
  virtual void Awake() {}
  virtual void OnEnable() {}
  virtual void Start() {}
  virtual void Update() {}
  virtual void LateUpdate() {}
  virtual void FixedUpdate() {}
  virtual void OnDisable() {}
  virtual void OnDestroy() {}
  // The object got another parent, or one above it did.
  virtual void OnParentChanged() {}
  virtual void OnChildrenChanged() {}
  // For what stays active while its screen is closed: that has closed, or is back.
  virtual void OnScreenShown(bool) {}
  // The object was copied, with its fields as they are now, and nothing of the copy has woken yet. What this component has
  // changed or made there for itself (a colour, a place, child objects), it puts right in the copy.
  virtual void OnCopied(const Copies&) {}
  void OnDestroyed() override;

 private:
  friend class GameObject;
  friend class Transform;
  friend class Behaviours;

  void Refresh();  // brings Awake, OnEnable and OnDisable up to date with the flags

  GameObject* owner_ = nullptr;
  bool enabled_ = true, awake_ = false, running_ = false, started_ = false;
  int listed_ = -1;  // place in the frame loop's list
  unsigned passes_ = 0;
};

}  // namespace host
