#pragma once
// What the game names, shares and destroys: scene objects, their components, and assets such as textures.
#include <string>
#include <string_view>

#include "host/base/Ref.h"
#include "host/base/Type.h"

namespace host {

class Object : public Tracked {
  DESCRIBE(Object)

 public:
  Object();
  virtual ~Object();
  Object(const Object&) = delete;
  Object& operator=(const Object&) = delete;

  virtual const std::string& Name() const { return name_; }
  virtual void Name(std::string_view name) { name_ = name; }
  // Never 0, never used twice in a run.
  int InstanceId() const { return instanceId_; }

  // How many there are now.
  static int Count();
  // For the program's end: warns of what was never destroyed and tells its classes. Debug builds only.
  static void ReportLeaks();

 protected:
  // Ends what belongs to the object. Once this returns it reads as none everywhere.
  virtual void OnDestroyed() {}

 private:
  friend void DestroyNow(Object*);
  std::string name_;
  int instanceId_;
  bool going_ = false;
};

// Takes effect at the end of the frame; nothing given, nothing done. With a delay: at the end of the first frame after it.
void Destroy(Object* thing, float delay = 0);
// At once; only its memory stays until the end of the frame, so a component may destroy itself.
void DestroyNow(Object* thing);
// Called by the frame loop.
void RunDestroys();

}  // namespace host
