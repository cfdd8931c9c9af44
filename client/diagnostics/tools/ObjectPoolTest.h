#pragma once
#include "host/objects/Component.h"
#include "util/pools/PoolObjectBase.h"

namespace Utils {

// Keeps each kind of object pool busy: every frame one object more from each, given back after 1 to 5 seconds.
class ObjectPoolTest : public host::Component {
  DESCRIBE_AS("Utils.ObjectPoolTest", ObjectPoolTest, host::Component)

 public:
  class Element : public PoolObjectBase {
    DESCRIBE_AS("Utils.ObjectPoolTest.Element", Element, PoolObjectBase)
   public:
    void OnAllocate() override;
    float life = 0;  // seconds left
  };

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Update() override;
  void OnDisable() override;  // gives all back

 private:
  struct Taken {
    Element* element;
    void (*giveBack)(Element*);
  };
  std::vector<Taken> taken_;
};

// How something is taken from each kind of pool, and given back.
struct ObjectPoolExample {
  static void Example();
};

}  // namespace Utils
