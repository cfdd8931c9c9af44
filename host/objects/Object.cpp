#include "host/objects/Object.h"

#include <algorithm>
#include <atomic>
#include <vector>

#include "host/base/Clock.h"

namespace host {
namespace {

std::atomic<int> objectCount{0}, lastId{0};

struct Waiting {
  Ref<Object> thing;
  float due;
};
std::vector<Waiting> waiting;
std::vector<Object*> dead;

}  // namespace

Object::Object() : instanceId_(++lastId) { ++objectCount; }
Object::~Object() { --objectCount; }
int Object::Count() { return objectCount; }

void Destroy(Object* thing, float delay) {
  if (thing) waiting.push_back({thing, delay > 0 ? Clock::Time() + delay : 0});
}

void DestroyNow(Object* thing) {
  if (!thing || thing->going_ || !thing->Alive()) return;
  thing->going_ = true;
  thing->OnDestroyed();
  thing->Expire();
  dead.push_back(thing);
}

void RunDestroys() {
  for (size_t i = 0; i < waiting.size(); ++i)
    if (waiting[i].due <= Clock::Time()) DestroyNow(waiting[i].thing.get());
  std::erase_if(waiting, [](const Waiting& entry) { return !entry.thing; });
  while (!dead.empty()) {
    // Destructors may destroy more.
    std::vector<Object*> batch;
    batch.swap(dead);
    for (Object* thing : batch) delete thing;
    if (dead.empty()) {
      batch.clear();
      dead.swap(batch);
    }
  }
}

}  // namespace host
